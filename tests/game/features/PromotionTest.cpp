#include "engine/ui/Canvas.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/features/FakeAdController.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "services/links/LinkOpener.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using namespace PellucorGames::Jorbitt;
using Configs::PromoGameType;
using Managers::RemoteConfigManager;

namespace {

struct OfflineAd : ScreenTest {
  Ref<Canvas> canvas = nullptr;
  int returns = 0;

  Ref<FakeAdController> Show(PromoGameType game = PromoGameType::Kelvora3, int index = 0) {
    canvas = Find("AdCanvas")->Get<Canvas>();
    auto ad = Copy(Assets::LoadTemplate("Wexmoor/FakeAdController"), canvas->object)->Get<FakeAdController>();
    ad->SetAd(canvas, game, index, [this] { ++returns; });
    return ad;
  }
  static bool HasExit() { return IsInSight("OfflineAd/ExitButton"); }
  static Configs::FakeAdInfo& Data(PromoGameType game) {
    return const_cast<Configs::FakeAdInfo&>(*RemoteConfigManager::OfflineAdConfig()->GetAd(game));
  }
  static std::string LastLink() {
    auto& calls = LinkOpener::Instance().Calls();
    return calls.empty() ? "" : calls.back().arguments[0].ToText();
  }
};

TEST_F(OfflineAd, ShowsItsFilmThenItsEndCard) {
  auto ad = Show();
  Engine::Run(1);
  LookAt("film");
  Engine::Run(3.5f);
  EXPECT_FALSE(HasExit());
  Touch::Back();
  EXPECT_TRUE(ad) << "the back key waits for the exit, too";
  Engine::Run(1);
  EXPECT_TRUE(HasExit());
  LookAt("film-with-exit");
  Engine::Run(5);
  LookAt("end-card");
  EXPECT_TRUE(IsInSight("MoonBakery/EndCard"));
  EXPECT_FALSE(HasExit());
  Engine::Run(3);
  EXPECT_EQ(returns, 0);
  finger.Tap("OfflineAd/ExitButton");
  Engine::Run(0.1f);
  EXPECT_EQ(returns, 1);
  EXPECT_FALSE(ad);
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), "MainScreenController");
  EXPECT_TRUE(HomeIsFree());
}

// What the film had planned must not come any more.
TEST_F(OfflineAd, SkippingTheFilmBringsTheEndCardOnce) {
  RemoteConfigManager::OfflineAdConfig()->OfflineAdExitButtonDelay = "1,2";
  Show();
  Engine::Run(1.5f);
  finger.Tap("OfflineAd/ExitButton");
  EXPECT_FALSE(HasExit());
  Engine::Run(2.2f);
  EXPECT_TRUE(HasExit());
  for (int i = 0; i < 10; ++i) {
    Engine::Run(1);
    EXPECT_TRUE(HasExit());
  }
  Touch::Back();
  Engine::Run(0.1f);
  EXPECT_EQ(returns, 1);
}

TEST_F(OfflineAd, TheExitComesAsItsSettingSays) {
  struct {
    const char* setting;
    float film, card;
  } cases[] = {{"2,1", 2, 1}, {"x,3", 0, 3}, {"2", 5, 3}, {"2,1,1", 5, 3}, {"99,0", 10, 0}};
  for (auto& [setting, film, card] : cases) {
    RemoteConfigManager::OfflineAdConfig()->OfflineAdExitButtonDelay = setting;
    Show();
    auto wait = [&](float seconds) {
      if (seconds > 0.5f) {
        Engine::Run(seconds - 0.4f);
        EXPECT_FALSE(HasExit()) << setting;
      }
      Engine::Run(0.8f);
    };
    wait(film);
    if (film < 10) {
      EXPECT_TRUE(HasExit()) << setting;
      finger.Tap("OfflineAd/ExitButton");
    }
    wait(film < 10 ? card : 0);
    EXPECT_TRUE(HasExit()) << setting;
    finger.Tap("OfflineAd/ExitButton");
    Engine::Run(0.1f);
  }
  EXPECT_EQ(returns, 5);
}

// Nothing to see: then at least a way out.
TEST_F(OfflineAd, WhoGetsNoFilmCanLeaveAtOnce) {
  AllowLog("is not defined");
  ExpectLog("There is no ad of Bellweft");
  ExpectLog("Couldn't load the ad at path: NoSuchAd");
  for (auto game : {PromoGameType::Bellweft, PromoGameType::Kelvora3}) {
    Show(game);
    Engine::Run(0.2f);
    EXPECT_TRUE(HasExit());
    finger.Tap("OfflineAd/ExitButton");
    Engine::Run(3.2f);
    finger.Tap("OfflineAd/ExitButton");
    Engine::Run(0.1f);
    Data(PromoGameType::Kelvora3).OfflineAdPaths = {"NoSuchAd"};
  }
  EXPECT_EQ(returns, 2);
}

TEST_F(OfflineAd, ALateFilmFindsNobodyAndStaysNot) {
  auto ad = Show();
  Destroy(ad->object);
  Engine::Run(1);
  EXPECT_EQ(canvas->object->ChildCount(), 0);
}

TEST_F(OfflineAd, LeadsToTheStore) {
  Show();
  Engine::Run(0.5f);
  InternetConnectionManager::NetworkReachability.SetValue(Reachability::NotReachable);
  finger.Tap("OfflineAd/StoreButton");
  Engine::Run(0.2f);
  EXPECT_EQ(LastLink(), "market://details?id=com.example.moonbakery");
  InternetConnectionManager::NetworkReachability.SetValue(Reachability::LocalNetwork);
  finger.Tap("OfflineAd/StoreButton");
  Engine::Run(1);
  EXPECT_EQ(LastLink(), "https://tracker.example.com/moonbakery?label=fakead-K3");
  EXPECT_EQ(returns, 0);
}

}  // namespace
