#include "engine/app/App.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "services/applovin/FullscreenAds.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using Core::Managers::AdsManager;

namespace {

struct AdsTest : ScreenTest {
  int rewards = 0, refusals = 0;

  void Watch() {
    AdsManager::Instance()->WatchRewarded([this] { ++rewards; }, [this] { ++refusals; }, RwType::Hint);
  }
  void ExpectAnswer(int wantedRewards, int wantedRefusals) {
    Engine::Run(0.5f);
    EXPECT_EQ(rewards, wantedRewards);
    EXPECT_EQ(refusals, wantedRefusals);
  }
};

TEST_F(AdsTest, PaysOnlyForAnAdWatchedToItsEnd) {
  Watch();
  Engine::Step(2);
  EXPECT_TRUE(App::IsPaused());
  finger.Tap("AdCard/Card/Reward");
  EXPECT_FALSE(App::IsPaused());
  ExpectAnswer(1, 0);
  Watch();
  Engine::Step(2);
  Watch();  // a second one meanwhile
  finger.Tap("AdCard/Card/Close");
  ExpectAnswer(1, 2);
}

TEST_F(AdsTest, AnswersWhenThereIsNoAd) {
  for (auto mode : {ServiceMode::Offline, ServiceMode::Failing, ServiceMode::Silent}) {
    FullscreenAds::Instance().mode = mode;
    refusals = 0;
    Watch();
    Engine::Run(1);
    ExpectAnswer(0, 1);
    EXPECT_FALSE(App::IsPaused());
  }
}

}  // namespace
