/*
 * Checks the two windows that lead to the store, the rating prompt and the update popup, and above
 * all that whoever waits behind them is released at the right time. For the prompt that is a
 * callback, counted in dismissed. For the popup it is the state of Hestrum, which stays at
 * Initializing while the player is held. The last test runs the whole start to show that the map
 * waits as well.
 */
#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/Faldren.hpp"
#include "game/features/appstore/Hestrum.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/features/appstore/UpdateRequiredPopup.hpp"
#include "game/features/appstore/Vossel.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/network/Reachability.hpp"
#include "services/review/ReviewManager.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace PellucorGames;
using Core::Managers::RateManager;
using HestrumModule::Hestrum;
using Jorbitt::GlobalEventsManager;
using Jorbitt::InitializationResult;
using VosselModule::Vossel;

namespace {

void GoOnline() {
  Network::forcedReachability = Reachability::LocalNetwork;
  Jorbitt::InternetConnectionManager::Inject();
}

struct RatingPrompt : ScreenTest {
  void Ask() {
    // Counting starts again with each request, so a 1 afterwards belongs to this request unless an
    // earlier one is still open.
    dismissed = 0;
    RateManager::CallNativePopup([this] { ++dismissed; });
    Engine::Run(0.5f);
  }
  void Tap(const std::string& object, float seconds = 0.4f) {
    finger.Tap("RatingPrompt/" + object), Engine::Run(seconds);
  }
  // Whole-number division: a review that was requested but not launched leaves one call and counts
  // as none.
  int Reviews() { return ReviewManager::Instance().Calls().Count() / 2; }  // requested and launched
  int dismissed = 0;
};

TEST_F(RatingPrompt, EnoughStarsLeadToTheStoreOnce) {
  Ask();
  LookAt("rating");
  Tap("Root/Panel/RateButton");  // not before a star is chosen
  EXPECT_TRUE(IsInSight("RatingPrompt"));
  Tap("Root/Panel/Stars/Star5");
  // The last star tapped is the one that counts, so the choice goes down from five to four.
  Tap("Root/Panel/Stars/Star4");
  LookAt("rating-four");
  EXPECT_FALSE(IsInSight("RatingPrompt/Root/Panel/Stars/Star5/Fill"));
  EXPECT_EQ(dismissed, 0);
  Tap("Root/Panel/RateButton");
  // The counter is reset while the first request is still open. The second is answered without a
  // prompt, which gives 1; the first follows when the store is done, which makes 2, with one
  // review in total.
  Ask();  // while the store still thinks
  EXPECT_EQ(dismissed, 1);
  EXPECT_FALSE(IsInSight("RatingPrompt"));
  Engine::Run(1);
  EXPECT_EQ(dismissed, 2);
  EXPECT_EQ(Reviews(), 1);
  EXPECT_TRUE(HomeIsFree());
  EXPECT_FALSE(Vossel::DontAskAgain()) << "the player has not said so";
}

TEST_F(RatingPrompt, FewStarsAreNeverAskedAgain) {
  Ask();
  Tap("Root/Panel/Stars/Star5");
  Tap("Root/Panel/Stars/Star3");
  Tap("Root/Panel/RateButton", 2);
  EXPECT_EQ(dismissed, 1);
  EXPECT_EQ(Reviews(), 0);
  EXPECT_EQ(Preferences::GetInt("DontAskAgain"), 1);
  // The counter was reset, so the 1 below is a new callback: with the choice stored, the request
  // ends at once without showing the prompt.
  Ask();
  EXPECT_EQ(dismissed, 1);
}

TEST_F(RatingPrompt, LaterMeansLater) {
  auto former = GlobalEventsManager::ActiveUI();
  Ask();
  Tap("Root/Panel/AskLater");
  EXPECT_EQ(dismissed, 1);
  Ask();
  Touch::BackPressed.Raise();
  Engine::Run(0.5f);
  EXPECT_EQ(dismissed, 1);
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), former);
  Ask();
  // Removing the object presses no button, yet the callback still has to come exactly once. It is
  // noticed within the next frames.
  Destroy(Find("RatingPrompt"));  // somebody takes it away
  Engine::Step(2);
  EXPECT_EQ(dismissed, 1);
  EXPECT_EQ(Reviews(), 0);
  Ask();
  Tap("Root/Panel/DontAskAgain");
  EXPECT_TRUE(Vossel::DontAskAgain());
}

// Somebody always waits for the end.
TEST_F(RatingPrompt, WithoutPromptOrStoreTheGameGoesOn) {
  // Without a prompt the request goes straight to the store's review. The callback waits for that
  // to end, so it is missing after half a second and there one second later.
  Vossel::Config()->promptPrefab = nullptr;
  Ask();
  EXPECT_EQ(dismissed, 0);
  Engine::Run(1);
  EXPECT_EQ(dismissed, 1);
  EXPECT_EQ(Reviews(), 1);
  ExpectLog("StoreNotFound"), ExpectLog("Review cannot be called");
  for (auto mode : {ServiceMode::Failing, ServiceMode::Throwing}) {
    ReviewManager::Instance().mode = mode;
    Ask();
    Engine::Run(1);
    EXPECT_EQ(dismissed, 1);
  }
  // A request without a callback is allowed and must run to its end all the same.
  RateManager::CallNativePopup(nullptr);
  Engine::Run(2);
  ExpectLog("PromptPrefab is not set!");
  ExpectLog("reason: InvalidConfig");
  GoOnline();
  Vossel::Instance().Initialize();
}

struct UpdateGate : ScreenTest {
  InitializationResult Begin(const std::string& minimum, bool isForced = false) {
    AllowLog("Faldren");
    AllowLog("reason: NoService");
    GoOnline();
    FaldrenModule::Faldren::Instance().Initialize();
    // The config has to be filled before Initialize(), which compares the versions. Initializing
    // as the result means that the popup is holding the start.
    Hestrum::Config()->minimumVersion = minimum;
    Hestrum::Config()->forceUpdate = isForced;
    Hestrum::Instance().Initialize();
    Engine::Run(0.5f);
    return Hestrum::Instance().State().Value();
  }
};

TEST_F(UpdateGate, OnlyOldVersionsSeeIt) {
  struct Case {
    const char *minimum, *present;
    bool isOld;
  };
  // Parts are compared as numbers, so 1.10 is newer than 1.9.9, and a missing part is older than a
  // 0: 1.2 does not satisfy 1.2.0. A minimum of 2 or 2.0-beta is not taken as a version and holds
  // nobody, even at 1.0.
  for (auto& one : {Case{"1.2", "1.2", false}, Case{"1.2.0", "1.2", true}, Case{"1.10", "1.9.9", true},
                    Case{"", "1.0", false}, Case{"2", "1.0", false}, Case{"2.0-beta", "1.0", false}})
    EXPECT_TRUE(Game::Run([&] {
      AppInfo::facts.version = one.present;
      EXPECT_EQ(Begin(one.minimum), one.isOld ? InitializationResult::Initializing : InitializationResult::Initialized);
      EXPECT_EQ(IsInSight("UpdateRequiredPopup"), one.isOld) << one.minimum;
    }));
}

TEST_F(UpdateGate, ASoftOneCanBePutOff) {
  auto former = GlobalEventsManager::ActiveUI();
  EXPECT_EQ(Begin("9.0"), InitializationResult::Initializing);
  LookAt("update");
  finger.Tap("UpdateRequiredPopup/Root/Panel/UpdateSoftButton");
  EXPECT_TRUE(IsInSight("UpdateRequiredPopup"));
  // Going back puts a soft update off. The start is released in the same moment and does not wait
  // for the popup to finish closing.
  Touch::BackPressed.Raise();
  EXPECT_TRUE(Hestrum::Instance().Ready());  // while it still closes
  EXPECT_GT(Hestrum::Instance().UserResponseDuration(), 0.5);
  Engine::Run(0.3f);
  EXPECT_FALSE(IsInSight("UpdateRequiredPopup"));
  EXPECT_EQ(GlobalEventsManager::ActiveUI(), former);
  EXPECT_TRUE(HomeIsFree());
  RateManager::NavigateToStore();
  auto opened = LinkOpener::Instance().Calls();
  ASSERT_EQ(opened.Count(), 2);
  EXPECT_EQ(opened[0].arguments, opened[1].arguments);  // the game has one page
}

TEST_F(UpdateGate, AForcedOneHasNoWayAround) {
  EXPECT_EQ(Begin("9.0", true), InitializationResult::Initializing);
  LookAt("update-forced");
  Touch::BackPressed.Raise();
  Engine::Run(1);
  EXPECT_FALSE(IsInSight("UpdateRequiredPopup/Root/Panel/SkipVersionButton"));
  finger.Tap("UpdateRequiredPopup/Root/Panel/UpdateButton");
  EXPECT_EQ(LinkOpener::Instance().Calls().Count(), 1);
  // Showing another scene must not take the popup away, or a forced update could be passed by.
  Scenes::ShowFirst(1);
  Engine::Run(0.5f);
  EXPECT_TRUE(IsInSight("UpdateRequiredPopup"));
  EXPECT_EQ(Hestrum::Instance().State().Value(), InitializationResult::Initializing);
}

// As on a phone, where all of the start waits behind it.
TEST(Start, WaitsForTheUpdate) {
  for (bool isForced : {true, false})
    EXPECT_TRUE(Game::Run([&] {
      Game::Begin();
      // The minimum is set once Faldren is ready, and Hestrum has to read it after that. Set
      // during the start itself, it reaches the check as it would in a real run.
      FaldrenModule::Faldren::Instance().WhenReady([&](InitializationResult) {
        Hestrum::Config()->minimumVersion = "99.0";
        Hestrum::Config()->forceUpdate = isForced;
      });
      EXPECT_TRUE(Game::PlayUntil([] { return Game::AnswerQuestions(), IsInSight("UpdateRequiredPopup"); }));
      Engine::Run(0.5f);
      if (!isForced) finger.Tap("UpdateRequiredPopup/Root/Panel/SkipVersionButton");
      // ReachMap() gives a negative number if the map is not reached. That is the right outcome
      // for a forced update, while a soft one lets the start go on after it is skipped.
      EXPECT_EQ(Game::ReachMap(30) >= 0, !isForced);
    }));
}

}  // namespace
