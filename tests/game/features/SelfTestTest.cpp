/*
 * Plays the self-test from the home screen to its result in both forms, split into five parts and
 * as one row of 25 questions. OnMap() puts the player at a level and runs the steps given to it;
 * answers from one run are still there in the next run of the same test, and later checks build on
 * them. Settings are changed in the remote config first, then ReturnToMap() brings up the home
 * screen with them. The other tests cover languages, the invitation, start levels and stored
 * answers.
 */
#include "engine/data/Preferences.hpp"
#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/selftest/TraumaRatePanel.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/LevelGame.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LocalizationManager;
using Managers::RemoteConfigManager;

namespace {

std::string TextOf(const char* path) { return Find(path)->Get<TextGraphic>()->text; }

// The half second after a tap is needed: a second tap that follows at once is ignored, and fewer
// answers than count would be given.
void Answer(int count, const char* face) {
  for (int i = 0; i < count; ++i) finger.Tap(face), Engine::Run(0.5f);
}
void TapAndWait(const char* object) { finger.Tap(object), Engine::Run(1); }

TEST(SelfTest, IsPlayedPartByPartToItsResult) {
  OnMap(60, [] {
    LookAt("home");
    EXPECT_EQ(TextOf("Trails/Count/Finished"), "0/5");
    EXPECT_NEAR(Find("FillRoom/Fill")->anchorMax.y, 0.47f, 0.001f) << "half the way from 50 to 70";
    TapAndWait("SelfTest");
    ASSERT_TRUE(IsOpen(GuiState::PartialTraumaTest));
    LookAt("menu");
    TapAndWait("ShowInfo");
    LookAt("menu-info");
    TapAndWait("InfoClose");
    // At level 60 the first two parts are open and the third is not. The tap goes to a position on
    // the screen, and nothing may react to it.
    finger.TapAt(MiddleOf("Part3"));
    Engine::Run(1);
    EXPECT_FALSE(IsInSight("QuestionPicture")) << "this part opens later";
    TapAndWait("Part1");
    LookAt("how-to");
    TapAndWait("InfoClose");
    LookAt("question");
    EXPECT_EQ(TextOf("Progress/Count"), "1/5");
    Answer(3, "Rate4");
    EXPECT_EQ(TextOf("Progress/Count"), "4/5");
    LookAt("question4");
    TapAndWait("Back");
    LookAt("menu-begun");
    EXPECT_EQ(TextOf("Part1/State"), "Playing...");
    EXPECT_EQ(TextOf("Part2/State"), "Not started yet");
    EXPECT_TRUE(IsInSight("Part1/Ticks/Dot3/GreenTick"));
    EXPECT_FALSE(IsInSight("Part1/Ticks/Dot4/GreenTick"));
    TapAndWait("Part2");
    EXPECT_FALSE(IsInSight("InfoClose")) << "this has been explained";
    Answer(1, "Rate4");
  });  // called away in the middle of the second part
  OnMap(130, [] {
    // Three answers in the first part and one in the second, at 4 points each, make 16. Even the
    // answer given just before the run ended was kept.
    EXPECT_EQ(TraumaTestData::TraumaTestTotalPoint(), 16);
    TapAndWait("TestBar");
    TapAndWait("Part1");
    EXPECT_EQ(TextOf("Progress/Count"), "4/5");
    Answer(2, "Rate4");
    EXPECT_TRUE(IsInSight("Part1/CompletedTick"));
    finger.TapAt(MiddleOf("Part1"));
    Engine::Run(1);
    EXPECT_FALSE(IsInSight("QuestionPicture")) << "a finished part stays finished";
    TapAndWait("Part2");
    // Each part remembers its own place. One answer was given here before, so it goes on with the
    // second question, and four more finish it.
    EXPECT_EQ(TextOf("Progress/Count"), "2/5");
    Answer(4, "Rate4");
    Touch::Back();
    Await([] { return Game::IsOnMap() && IsOpen(GuiState::None); });
    Engine::Run(1);
    LookAt("home-two-parts");
    EXPECT_EQ(TextOf("Trails/Count/Finished"), "2/5");
    TapAndWait("SelfTest");
    // The last three parts are played without a break. All 25 answers are then worth 4 points,
    // which gives the 100 checked below.
    for (auto part : {"Part3", "Part4", "Part5"}) TapAndWait(part), Answer(5, "Rate4");
    ASSERT_TRUE(IsOpen(GuiState::TraumaTestComplete));
    LookAt("complete");
    TapAndWait("FreeButton");
    ASSERT_TRUE(IsOpen(GuiState::TraumaTestResult));
    LookAt("result");
    EXPECT_TRUE(IsInSight("Band3/Marker/Pin")) << "100 points";
    TapAndWait("Close");
    EXPECT_TRUE(IsOpen(GuiState::None));
    LookAt("home-over");
    EXPECT_FALSE(IsInSight("TestBar"));
    TapAndWait("SelfTest");
    EXPECT_TRUE(IsOpen(GuiState::TraumaTestResult)) << "it can be looked at again";
  });
  // The finished test can still be opened during one more run and is gone in the one after, so the
  // order of these two runs matters.
  OnMap(130, [] { EXPECT_TRUE(IsInSight("SelfTest")); });
  OnMap(130, [] { EXPECT_FALSE(IsInSight("SelfTest")) << "nobody needs it any more"; });
}

TEST(SelfTest, IsPlayedInARow) {
  // Runs at the start of both runs below, because each needs the config set again. ReturnToMap()
  // has to follow the change; after that the same button opens TraumaTest instead of the menu with
  // parts.
  auto begin = [] {
    auto config = RemoteConfigManager::TraumaTestConfig();
    config->traumaTestVariant = 1, config->traumaSubjectVariant = 0, config->traumaTestResultVariant = 1;
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    EXPECT_FALSE(IsInSight("TestBar"));
    TapAndWait("SelfTest");
    ASSERT_TRUE(IsOpen(GuiState::TraumaTest));
  };
  OnMap(30, [=] {
    begin();
    TapAndWait("InfoClose");
    // No time passes between the two taps, so the second must not count as an answer to the next
    // question.
    finger.Tap("Rate1"), finger.Tap("Rate1");
    EXPECT_EQ(TextOf("Progress/Count"), "2/25") << "a hasty finger answers once";
    Engine::Run(0.5f);
    Answer(9, "Rate1");
    TapAndWait("Back");
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
  OnMap(30, [=] {
    begin();
    // One answer and then nine were given in the first run, so this one resumes at question 11.
    // The 15 answers below finish the row.
    EXPECT_EQ(TextOf("Progress/Count"), "11/25");
    LookAt("in-a-row");
    Answer(15, "Rate1");
    ASSERT_TRUE(IsOpen(GuiState::TraumaTestComplete));
    LookAt("complete-for-video");
    TapAndWait("WatchAdButton");
    // A video that was not watched must leave the window open, so that the button can be tapped
    // again. The result opens after the second, completed one.
    Watch(false);
    Engine::Run(2);
    TapAndWait("AdFailMessageBox/Root/Paper/Sheet/OK");
    EXPECT_TRUE(IsOpen(GuiState::TraumaTestComplete)) << "the video was not watched";
    TapAndWait("WatchAdButton");
    Watch(true);
    Await([] { return IsOpen(GuiState::TraumaTestResult); });
    Engine::Run(1);
    LookAt("result-melancholic");
    EXPECT_TRUE(IsInSight("Band1/Marker/Pin")) << "25 points";
    Touch::Back();
    Await([] { return IsOpen(GuiState::None); });
  });
}

TEST(SelfTest, SpeaksSixLanguages) {
  OnMap(130, [] {
    for (auto language : {"en", "tr", "fr", "de", "es", "ar"}) {
      SCOPED_TRACE(language);
      ASSERT_TRUE(LocalizationManager::Instance()->TrySetLanguage(language));
      for (auto subject : {0, 1}) {
        // Has to be set before SubjectName() is called, which picks the list of questions. Both
        // subjects are checked in each language, down to the text and picture of a question; the
        // screens afterwards show subject 1, the last one set.
        RemoteConfigManager::TraumaTestConfig()->traumaSubjectVariant = subject;
        auto questions = Assets::Load<TraumaRatingTestData>("Shared/Statements/" + TraumaTestData::SubjectName());
        ASSERT_EQ(questions->QuestionData.Count(), TraumaTestData::TRAUMA_QUESTION_COUNT);
        for (auto& question : questions->QuestionData) {
          std::string text;
          EXPECT_TRUE(LocalizationManager::TryGet(question._ratingQuestionLocalizationKey, text));
          EXPECT_TRUE(Assets::Load<SceneObject>(question.QuestionAsset())) << question._ratingQuestionLocalizationKey;
        }
      }
      UIManager::Instance()->ReturnToMap();
      Engine::Run(0.5f);
      LookAt(std::string("home-") + language);
      TapAndWait("SelfTest");
      LookAt(std::string("menu-") + language);
      TapAndWait("Part2");
      LookAt(std::string("question-") + language);
      TapAndWait("Back");
    }
  });
}

// The invitation comes alone: the next level waits until it has been answered.
TEST(SelfTest, InvitesAtItsLevels) {
  OnMap(29, [] {
    EXPECT_FALSE(IsInSight("TestBar"));
    LookAt("home-locked");
    finger.TapAt(MiddleOf("SelfTest"));
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None)) << "one level short";
    // Winning level 29 brings the player to the level at which the test opens. The invitation must
    // then come before the window of the next level, which follows once it is closed.
    Managers::LevelManager::PlayLevel(29);
    AwaitLevel(29);
    Managers::LevelManager::Success(0);
    Await([] { return IsOpen(GuiState::Win); });
    UIManager::Instance()->ReturnToMap();
    Await([] { return IsOpen(GuiState::TraumaTestIntro); });
    Engine::Run(1);
    LookAt("intro");
    TapAndWait("Close");
    EXPECT_TRUE(IsOpen(GuiState::LevelStart));
    // Closing used the invitation up, so it is opened directly to try its other button.
    UIManager::Instance()->SetGuiState(GuiState::TraumaTestIntro);
    Engine::Run(1);
    TapAndWait("BeginButton");
    EXPECT_TRUE(IsOpen(GuiState::PartialTraumaTest));
    TapAndWait("Close");
    EXPECT_TRUE(IsInSight("TestBar"));
  });
}

TEST(SelfTest, LivesWithAnyStartLevels) {
  OnMap(130, [] {
    auto config = RemoteConfigManager::TraumaTestConfig();
    auto setLevels = [config](const char* levels) {
      config->traumaTestStartLevels = levels;
      UIManager::Instance()->ReturnToMap();
      Engine::Run(1);
      TapAndWait("SelfTest");
    };
    // Entries that are no numbers are skipped without taking a part's place: 25 and 60 remain,
    // which gives two parts and no third. Level 130 is beyond both.
    setLevels("25,soon,,60");
    EXPECT_TRUE(IsInSight("Part2"));
    EXPECT_FALSE(IsInSight("Part3"));
    TapAndWait("Close");
    setLevels("0");
    EXPECT_TRUE(IsInSight("Part1")) << "open from the beginning";
    TapAndWait("Close");
    setLevels("");
    EXPECT_TRUE(IsOpen(GuiState::None)) << "nothing ever opens";
  });
}

TEST(SelfTest, StoredAnswersAreTakenAsTheyAre) {
  // Whatever is stored, the list has 25 ratings, so callers can index it by question. A short list
  // is filled up and a longer one cut. A broken text counts for nothing, even though its first
  // number could be read.
  auto lengthAndFirst = [](const char* stored) {
    Preferences::SetText("TraumaTestRatings", stored);
    auto ratings = TraumaTestData::GetRatings();
    return std::pair(ratings.Count(), ratings[0]);
  };
  EXPECT_EQ(lengthAndFirst(""), std::pair(25, 0));
  EXPECT_EQ(lengthAndFirst("[3,4]"), std::pair(25, 3));
  EXPECT_EQ(lengthAndFirst("[5,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1]"), std::pair(25, 5));
  ExpectLog("cannot be read");
  EXPECT_EQ(lengthAndFirst("[3,\"x"), std::pair(25, 0));
}

}  // namespace
