#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using Core::Managers::AdsManager;
using Core::Managers::LevelManager;
using PellucorGames::ZandorModule::Zandor;
using PellucorGames::ZandorModule::ZandorConfig;
using UI::UIManager;
using namespace LevelGame;

namespace {

constexpr auto NoVideo = "AdFailMessageBox/Root/Paper/Sheet/OK";

int Wealth() { return Owned("Coin") + Owned("Hint") + Owned("Skip") + Owned("LuckyWheel"); }

// A screen that offers a video for something to own.
struct Place {
  const char* name;
  GuiState state;
  const char* button;
};
void PrintTo(const Place& place, std::ostream* out) { *out << place.name; }

struct VideoPlaces : testing::TestWithParam<Place> {
  static void Offer() {
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    EXPECT_TRUE(UIManager::Instance()->SetGuiState(GetParam().state));
    Engine::Run(10);
  }
};

// However the network behaves, the reward comes once or not at all, and the player can go on.
TEST_P(VideoPlaces, PayOnceOrNotAtAll) {
  Play([] {
    auto& sdk = MaxSdk::Instance();
    for (auto mode :
         {ServiceMode::Normal, ServiceMode::Slow, ServiceMode::Failing, ServiceMode::Offline, ServiceMode::Silent})
      for (bool toTheEnd : {true, false}) {
        SCOPED_TRACE(EnumName(mode) + (toTheEnd ? " watched" : " left"));
        sdk.mode = ServiceMode::Normal;
        EXPECT_TRUE(Game::PlayUntil([] { return AdsManager::IsAdReady("REWARDED"); }, 100));
        Own(0, 0, 0);
        Offer();
        int before = Wealth();
        sdk.mode = mode;
        finger.Tap(GetParam().button);
        Engine::Step(5);
        bool isPaid = Ads::AreShowing() && toTheEnd;
        if (Ads::AreShowing()) Ads::Watch(toTheEnd);
        Engine::Run(12);
        EXPECT_EQ(Wealth() > before, isPaid);
        int after = Wealth();
        EXPECT_EQ(IsInSight(NoVideo), !isPaid);
        if (IsInSight(NoVideo)) finger.Tap(NoVideo);
        Engine::Run(3);
        EXPECT_EQ(Wealth(), after);
      }
    sdk.mode = ServiceMode::Normal;
    UIManager::Instance()->ReturnToMap();
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
  });
}

INSTANTIATE_TEST_SUITE_P(Ads, VideoPlaces,
                         testing::Values(Place{"Shop", GuiState::Shop, "Panel/FreeCoins"},
                                         Place{"LuckyWheel", GuiState::LuckyWheel, "SpinVideoButton"},
                                         Place{"ThreeGifts", GuiState::MultiGiftBox, "Gift1"}),
                         [](auto& info) { return std::string(info.param.name); });

// Who closes the game behind the ad finds it as it was.
TEST(Videos, OfAGameThatIsKilledPayNothing) {
  Play([] {
    Own(7, 0, 0);
    UIManager::Instance()->SetGuiState(GuiState::Shop);
    Engine::Run(1);
    finger.Tap("Panel/FreeCoins");
    EXPECT_TRUE(Game::PlayUntil(Ads::AreShowing));
  });
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Owned("Coin"), 7);
  }));
}

// The game starts and plays whatever the settings are.
TEST(AdSettings, MayBeAnything) {
  for (int number : {0, -1000000, std::numeric_limits<int>::max()})
    EXPECT_TRUE(Game::Run([number] {
      SetOrder();
      auto& settings = Zandor::Settings();
      for (auto& field : Fields(settings)) {
        if (field.type->kind == Kind::Int32) Write(settings, field, Value(number));
        if (field.type->kind == Kind::Bool) Write(settings, field, Value(number != 0));
        if (*field.type->info == typeid(List<int>)) Write(settings, field, Value(List<int>{number, number}));
      }
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
      LevelManager::PlayLevel(1);
      AwaitLevel(1);
      UIManager::Instance()->SetGuiState(GuiState::Shop);
      Engine::Run(4);
      finger.Tap("Panel/FreeCoins");
      Engine::Run(1);
      if (Ads::AreShowing()) Ads::Watch();
      Engine::Run(5);
      for (auto& line : Log::Lines())
        EXPECT_FALSE(line.isFault && line.text.find("vibrator") == std::string::npos) << line.text;
    })) << number;
}

}  // namespace
