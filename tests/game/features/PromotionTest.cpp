/*
 * Checks how other games are promoted: the catalogue that picks the pieces, the tile on the main
 * screen, the popup after the last level and the offline ad with its film and end card. Tests
 * change the remote settings in place, mostly before the screen concerned is shown, and then let
 * time run and tap. Opened pages are found in the list of calls kept by LinkOpener. For the
 * offline ad time is the main matter: when the exit may be seen, what follows it, and that its
 * callback comes once.
 */
#include "engine/ui/Canvas.hpp"
#include "game/ads/core/OfflineAds.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/features/promotion/FakeAdController.hpp"
#include "game/features/promotion/MiniCrossPromoController.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "services/http/Http.hpp"
#include "services/links/LinkOpener.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using namespace PellucorGames::Jorbitt;
using namespace Core::Models;
using Configs::PromoGameType;
using Managers::CrossPromoManager;
using Managers::RemoteConfigManager;

namespace {

// The address is the first argument of the latest call; an empty text means that nothing has been
// opened yet.
std::string LastLink() {
  auto& calls = LinkOpener::Instance().Calls();
  return calls.empty() ? "" : calls.back().arguments[0].ToText();
}

struct Promotion : ScreenTest {
  CrossPromoManager::Record& Remote() {
    // The manager hands out its record as const; the cast lets a test change the very data that
    // the screens read.
    return const_cast<CrossPromoManager::Record&>(CrossPromoManager::Instance()->CrossPromo());
  }
};

TEST(Catalogue, GivesDifferentPiecesAsFarAsThereAre) {
  CrossPromoGameConfig game;
  auto piece = NewObject("Piece", nullptr);
  // b2 has a medium and a mini piece, a1 only a medium one and c3 neither. Five medium pieces
  // asked for therefore give two, and their keys are sorted before joining because the draw is
  // random.
  game.DataSet = {{"b2", nullptr, nullptr, piece, piece},
                  {"a1", nullptr, nullptr, piece, nullptr},
                  {"c3", nullptr, nullptr, nullptr, nullptr}};
  EXPECT_EQ(CrossPromoInfo::SortKeysAndConcat(game.GetRandomPromo(PromoSize::Medium, 5)), "a1-b2");
  EXPECT_EQ(game.GetRandomPromo(PromoSize::Mini, 1)[0].Key, "b2");
  // The empty entries around the commas are ignored, and only a1 stays allowed where there is a
  // choice.
  game.AvailablePromoCodesConfig(",a1,");
  EXPECT_EQ(CrossPromoInfo::SortKeysAndConcat(game.GetRandomPromo(PromoSize::Medium, 5)), "a1");
  EXPECT_EQ(game.GetRandomPromo(PromoSize::Mini, 1)[0].Key, "b2") << "not among those, but the only one";
  EXPECT_EQ(CrossPromoInfo::SortKeysAndConcat({}), "");

  // An empty list lifts the restriction, so two medium pieces are available again for the three
  // roots.
  game.AvailablePromoCodesConfig("");
  List<Ref<SceneObject>> roots, shown;
  for (int i = 0; i < 3; ++i) roots.push_back(NewObject("Root", nullptr));
  List<CrossPromoInfo> infos;
  // The second time must replace the pieces and not add to them. The step in between lets the
  // removed ones go before the children are counted: two, not four.
  for (int time = 0; time < 2; ++time) {
    EXPECT_TRUE(game.TryInstantiateMedium(roots, shown, infos));
    Engine::Step();
    EXPECT_EQ(roots[0]->ChildCount() + roots[1]->ChildCount() + roots[2]->ChildCount(), 2);
  }
  ExpectLog("No Large Promo Whatsoever");
  EXPECT_FALSE(game.TryInstantiate(PromoSize::Large, roots, shown, infos));
  EXPECT_EQ(roots[0]->ChildCount(), 1) << "what was there stays";

  auto catalogue = CrossPromoConfig::Instance();
  // Codes distinguish capitals: k2 is no valid code, and asking for it gives another game instead
  // of failing.
  EXPECT_EQ(catalogue->GetGame("K2").Name, "Tiny Harbour");
  EXPECT_EQ(catalogue->GetGame("k2").Name, "Line Garden");
  EXPECT_FALSE(catalogue->ValidateGameCode("k2"));
}

TEST_F(Promotion, TheTileChangesEveryFewSecondsAtMost) {
  auto tile = ui()->MainScreen()->object->GetDown<MiniCrossPromoController>(WithInactive);
  // Compares the objects and not their pictures, since a new draw may bring the same piece again.
  auto piece = [&] { return tile->object->GetDown<CrossPromoController>(SkipSelf).Serial(); };
  tile->Initialize();
  Engine::Step();
  auto first = piece();
  tile->RefreshPromoImage();
  Engine::Step();
  // A refresh right after the first piece changes nothing; four seconds later it does.
  EXPECT_EQ(piece(), first);
  Engine::Run(4);
  tile->RefreshPromoImage();
  Engine::Step();
  EXPECT_NE(piece(), first);
  // The service gives no answer, and the eleven seconds cover the wait for it. The page has to
  // open all the same.
  Http::Instance().mode = ServiceMode::Silent;
  for (int tap = 0; tap < 2; ++tap) finger.Tap(tile->object->name);
  Engine::Run(11);
  EXPECT_TRUE(LastLink().starts_with("https://example.com/")) << LastLink();
  EXPECT_EQ(LinkOpener::Instance().Calls().Count(), 1) << "an impatient finger opens the page once";
  LookAt("nowhere");
  EXPECT_TRUE(IsInSight("MessageBox"));
  Http::Instance().mode = ServiceMode::Throwing;
  // Counting starts at 2 because the call from the tap above is still in the list.
  for (int time = 2; time <= 3; ++time) {
    CrossPromoManager::OpenUrl("https://example.com/garden", "https://example.com/seen");
    Engine::Run(0.1f);
    EXPECT_EQ(LinkOpener::Instance().Calls().Count(), time) << "uncounted, but open";
  }
  RemoteConfigManager::FirebaseConfig()->IsCrossPromoEnabled = false;
  tile->Initialize();
  EXPECT_FALSE(tile->object->IsActive());
}

// Whatever the remote data promotes, there is a way back.
TEST_F(Promotion, TheEndOfAllLevelsIsFriendly) {
  for (bool hasGames : {true, false}) {
    // An empty record leaves no game to promote, so the popup has to do without its button but
    // must still open and close.
    if (!hasGames) Remote() = {};
    auto popup = ui()->SetGuiState(GuiState::EndGameCrossPromo);
    ASSERT_TRUE(popup);
    Engine::Run(0.5f);
    LookAt(hasGames ? "end" : "end-without-games");
    EXPECT_EQ(IsInSight("Panel/OtherGame"), hasGames);
    if (hasGames) {
      finger.Tap("Panel/OtherGame");
      Engine::Run(1);
      EXPECT_NE(LastLink().find("?label=endgame-"), std::string::npos) << LastLink();
      Engine::Run(4);
      // With games the popup is left by the back key, without them by its own button, so both ways
      // out are tried.
      Touch::Back();
    } else {
      finger.Tap("Root/Close");
    }
    Engine::Run(0.5f);
    EXPECT_TRUE(popup.WasDestroyed());
  }
  EXPECT_TRUE(HomeIsFree());
}

struct OfflineAd : ScreenTest {
  Ref<Canvas> canvas = nullptr;
  // Counts how often an ad has reported its end; one ad may do so once.
  int returns = 0;

  // Puts a copy of the ad under the canvas and starts it. The callback raises returns in the
  // fixture, so the count runs on over several ads of one test.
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
};

TEST_F(OfflineAd, ShowsItsFilmThenItsEndCard) {
  auto ad = Show();
  Engine::Run(1);
  LookAt("film");
  Engine::Run(3.5f);
  EXPECT_FALSE(HasExit());
  Touch::Back();
  // The reference turns false once the ad is destroyed, so this proves that the key has not closed
  // it.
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
  // The first number is the delay in the film, the second the one on the end card, both in
  // seconds.
  RemoteConfigManager::OfflineAdConfig()->OfflineAdExitButtonDelay = "1,2";
  Show();
  Engine::Run(1.5f);
  finger.Tap("OfflineAd/ExitButton");
  EXPECT_FALSE(HasExit());
  Engine::Run(2.2f);
  EXPECT_TRUE(HasExit());
  // The skipped film would have ended by itself after ten seconds, within this loop. A change to
  // the end card still waiting from it would hide the exit again, so the exit is checked every
  // second.
  for (int i = 0; i < 10; ++i) {
    Engine::Run(1);
    EXPECT_TRUE(HasExit());
  }
  Touch::Back();
  Engine::Run(0.1f);
  EXPECT_EQ(returns, 1);
}

TEST_F(OfflineAd, TheExitComesAsItsSettingSays) {
  // An unreadable part counts as 0, and a setting without exactly two parts gives way to 5 and 3.
  // With 99 the film of ten seconds ends before its exit is due, and the end card follows by
  // itself.
  struct {
    const char* setting;
    float film, card;
  } cases[] = {{"2,1", 2, 1}, {"x,3", 0, 3}, {"2", 5, 3}, {"2,1,1", 5, 3}, {"99,0", 10, 0}};
  for (auto& [setting, film, card] : cases) {
    RemoteConfigManager::OfflineAdConfig()->OfflineAdExitButtonDelay = setting;
    Show();
    // Looks 0.4 seconds before the time and leaves the check after it to the caller: for 2 the
    // exit is missing at 1.6 and expected at 2.4. Short delays have no moment before.
    auto wait = [&](float seconds) {
      if (seconds > 0.5f) {
        Engine::Run(seconds - 0.4f);
        EXPECT_FALSE(HasExit()) << setting;
      }
      Engine::Run(0.8f);
    };
    wait(film);
    // A 10 stands for a film that was not skipped: there is no exit to tap, and the end card is
    // already there.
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

TEST_F(OfflineAd, AnUnknownGameGivesWayToAnother) {
  ExpectLog("Ad for Bellweft is not defined");
  Show(PromoGameType::Bellweft, 7);
  // Five rounds of two seconds bring the film to its end, so the card must be the one of the game
  // that stepped in.
  for (int second = 1; second <= 9; second += 2) {
    LookAt("harbour-" + std::to_string(second));
    Engine::Run(2);
  }
  EXPECT_TRUE(IsInSight("TinyHarbour/EndCard"));
  LookAt("harbour-card");
}

// Nothing to see: then at least a way out.
TEST_F(OfflineAd, WhoGetsNoFilmCanLeaveAtOnce) {
  ExpectLog("Couldn't load the ad at path: NoSuchAd");
  ExpectLog("There is no ad of Kelvora3");
  // First a path under which nothing can be loaded, then no path at all. In both cases the first
  // exit leads to the end card and the second, after its three seconds, out of the ad.
  for (auto& paths : {List<std::string>{"NoSuchAd"}, List<std::string>{}}) {
    Data(PromoGameType::Kelvora3).OfflineAdPaths = paths;
    Show();
    Engine::Run(0.2f);
    EXPECT_TRUE(HasExit());
    finger.Tap("OfflineAd/ExitButton");
    Engine::Run(3.2f);
    finger.Tap("OfflineAd/ExitButton");
    Engine::Run(0.1f);
  }
  EXPECT_EQ(returns, 2);
}

TEST_F(OfflineAd, ALateFilmFindsNobodyAndStaysNot) {
  auto ad = Show();
  // The ad is destroyed before any frame has run, so whatever is loaded for it arrives without an
  // owner and must not stay on the canvas.
  Destroy(ad->object);
  Engine::Run(1);
  EXPECT_EQ(canvas->object->ChildCount(), 0);
}

TEST_F(OfflineAd, LeadsToTheStore) {
  Show();
  Engine::Run(0.5f);
  // Without a network the store's own address is opened directly; with one the way goes through
  // the tracking link, which names the place and the game in its label.
  InternetConnectionManager::NetworkReachability.SetValue(Reachability::NotReachable);
  finger.Tap("OfflineAd/StoreButton");
  Engine::Run(0.2f);
  EXPECT_EQ(LastLink(), "market://details?id=com.example.moonbakery");
  InternetConnectionManager::NetworkReachability.SetValue(Reachability::LocalNetwork);
  finger.Tap("OfflineAd/StoreButton");
  Engine::Run(1);
  EXPECT_EQ(LastLink(), "https://tracker.example.com/moonbakery?label=fakead-K3");
  // A visit to the store does not end the ad.
  EXPECT_EQ(returns, 0);
}

// All screens sleep below it.
TEST_F(OfflineAd, SaysItselfThatTheStoreHasNoSuchGameYet) {
  // Goes through OfflineAds, which sets up its own ad, and not through Show of the fixture.
  auto ads = New<Managers::OfflineAds>();
  ads->Show();
  Engine::Run(5.5f);
  finger.Tap("OfflineAd/StoreButton");
  Engine::Run(0.5f);
  LookAt("ad-nowhere");
  EXPECT_TRUE(IsInSight("MessageBox"));
  // The 3.5 seconds after each key outlast the three for which an end card holds back its exit.
  // After two keys both the ad and the message have to be gone.
  for (int key = 0; key < 2; ++key) {
    Touch::Back();
    Engine::Run(3.5f);
  }
  EXPECT_FALSE(ads->IsShowing());
  EXPECT_FALSE(IsInSight("MessageBox"));
  EXPECT_TRUE(HomeIsFree());
}

}  // namespace
