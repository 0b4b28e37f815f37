/*
 * Plays the special chapters, quizzes, nightmares and challenges, from the home screen to their
 * end, and checks coins, skips, saved progress and the screens in between. Most tests run inside
 * OnMap; Enter goes through a tab to a chapter's card, AwaitQuiz waits for a level, and the
 * answers are then found by their text. What one OnMap leaves behind is there for the next in the
 * same test, so their order counts. Many waits are chosen to fall just before or after the moment
 * when a new screen begins to take taps. The Chapters fixture opens the intro screens directly.
 */
#include <set>

#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/features/chapters/RazovuJourneyIntroController.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

// The whole text has to match, not a part of it.
bool IsShown(const std::string& text) {
  auto texts = FindAll<TextGraphic>();
  return std::any_of(texts.begin(), texts.end(), [&](auto& shown) { return shown->text == text; });
}

void OnMap(std::function<void()> play) { LevelGame::OnMap(420, std::move(play)); }

// From the home screen.
void Enter(const char* button, const std::string& chapter, const char* way = "Ways/EnterButton") {
  finger.Tap(button);
  Await([] { return IsOpen(GuiState::SpecialLevelMain); });
  Engine::Run(1);
  auto play = chapter + "/Card/" + way;
  auto middle = MiddleOf("List");
  auto distance = [&] { return middle.y - MiddleOf(play).y; };
  // Ends when the button is within a third of middle.y, or after 40 drags. With middle.y at 600, a
  // button 900 away is dragged by 300 and one 1200 away also by 300, since 400 is cut to half of
  // middle.y. This keeps the finger between 300 and 900.
  for (int i = 0; i < 40 && std::abs(distance()) > middle.y / 3; ++i) {
    float way = distance() / 3;  // the list rolls on for the rest
    finger.DragTo(middle, middle + Vector2{0, Clamp(way, -middle.y / 2, middle.y / 2)}, 0.3f), Engine::Run(2);
  }
  LookAt("hub-" + chapter);
  finger.Tap(play);
}

// The key is made from the current question, so this may be called only when the level is there.
// Question 960 and number 1 give "Question960P1". Number 1 is the right answer, wherever it stands
// on the screen.
std::string Answer(int number) {
  return LocalizationManager::Get(Format("Question{0}P{1}", LevelManager::CurrentQuestionId, number), "");
}

// One chapter of each family, by each way into it.
struct QuizChapter {
  const char* name;
  int entrance;
  const char* way;
};
// googletest finds this by its name and prints the chapter in its messages instead of the raw
// bytes.
void PrintTo(const QuizChapter& chapter, std::ostream* out) { *out << chapter.name; }
struct QuizChapters : testing::TestWithParam<QuizChapter> {};
INSTANTIATE_TEST_SUITE_P(Families, QuizChapters,
                         testing::Values(QuizChapter{"Movie", 0, "Ways/EnterButton"},
                                         QuizChapter{"Logo", 2, "ForVideo/WatchButton"},
                                         QuizChapter{"FillInTheBlanks", 1, "ForCoins/CoinButton"}),
                         [](auto& info) { return std::string(info.param.name); });

// The first game fails level 1, goes on after a video, solves 1 to 4, fails 5 and leaves. The
// second game takes up the saved progress and solves 5 to 10.
TEST_P(QuizChapters, AreFailedSavedLeftAndEnded) {
  auto& chapter = GetParam();
  OnMap([&] {
    RemoteConfigManager::LevelConfig()->specLevelEntrance = chapter.entrance;
    // Just one entry fee, so paying with coins leaves 0, while the other two ways leave all 100.
    Own(100, 0, 0);
    Enter("Tabs/SpecialTab", chapter.name, chapter.way);
    if (chapter.entrance == 2) Watch(true);
    EXPECT_EQ(Owned("Coin"), chapter.entrance == 1 ? 0 : 100);
    AwaitQuiz(1);
    LookAt("quiz");
    // The colour of an untouched answer, kept to see later whether a tap was taken.
    auto color = Find("Answer2")->Get<Image>()->color;
    TapText(Answer(2));
    EXPECT_NE(Find("Answer2")->Get<Image>()->color, color) << "it tells that it was touched";
    LookAt("quiz-answered");
    Await([] { return IsOpen(GuiState::SpecialLevelSecondChance); });
    Engine::Run(1);
    Touch::Back();
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::SpecialLevelSecondChance)) << "there is no way out yet";
    Engine::Run(2.5f);
    LookAt("second-chance");
    finger.Tap("WatchButton");
    Watch(true);
    Await([] { return IsOpen(GuiState::None); });
    Engine::Run(0.3f);
    TapText(Answer(3));
    EXPECT_EQ(Find("Answer3")->Get<Image>()->color, color) << "it was meant for the page that has just gone";
    EXPECT_TRUE(Game::IsInLevel());
    Engine::Run(1);
    LookAt("going-on");
    for (int level = 1; level <= 4; ++level) AwaitQuiz(level), TapText(Answer(1));
    AwaitQuiz(5);
    TapText(Answer(3));
    Await([] { return IsOpen(GuiState::SpecialLevelSecondChance); });
    // By now the button has only just appeared and the first tap is in vain; half a second later
    // the same tap leads to the map.
    Engine::Run(3.3f);
    finger.Tap("NoThanks/Root/NoThanks");
    EXPECT_TRUE(Game::IsInLevel()) << "it has only just come below the finger";
    Engine::Run(0.5f);
    finger.Tap("NoThanks/Root/NoThanks");
    Await(Game::IsOnMap);
  });
  OnMap([&] {
    RemoteConfigManager::LevelConfig()->specLevelEntrance = chapter.entrance;
    // A chapter that has been begun is entered by the plain button, even where the first entry
    // cost coins or a video.
    Enter("Tabs/SpecialTab", chapter.name);
    Await([] { return IsOpen(GuiState::SpecialLevelFetchProgress); });
    Engine::Run(4);
    LookAt("fetch-progress");
    finger.Tap("WatchButton");
    Watch(true);
    // The video keeps the progress, so it starts with the level that was failed in the first game.
    for (int level = 5; level <= 10; ++level) AwaitQuiz(level), TapText(Answer(1));
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(0.3f);
    finger.TapAt(MiddleOf("ContinueButton"));  // in vain: it was meant for the last question
    Engine::Run(1);
    LookAt("chapter-complete");
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    finger.Tap("Tabs/SpecialTab");
    Engine::Run(1.5f);
    EXPECT_TRUE(IsShown("10/10"));
  });
}

// Answers the nightmare's question, whose right answer may stand on either side.
void AnswerNightmare(bool isRight) {
  // stepSize counts from 0 and the texts from 1, so at step 0 the right answer is "Answer1NM1". It
  // is found by text because its side changes.
  auto level = UIManager::Instance()->GameScreen()->LevelRoot()->GetDown<BaseCellManager>();
  TapText(LocalizationManager::Get(Format(isRight ? "Answer1NM{0}" : "Answer2NM{0}", level->stepSize + 1), ""));
  Engine::Run(3);
}

TEST(ChapterPlay, ANightmareGoesOnAfterAVideo) {
  OnMap([] {
    Enter("NightmareTab/Button", "NMWalls");
    AwaitQuiz(1);
    // One wrong answer is forgiven and the second one loses the nightmare. After the video eight
    // right answers bring it to its end.
    AnswerNightmare(true), AnswerNightmare(false), AnswerNightmare(false);
    Await([] { return IsOpen(GuiState::SpecialLevelSecondChance); });
    Engine::Run(1);
    finger.Tap("WatchButton");
    Watch(true);
    AwaitQuiz(1);
    LookAt("nightmare");
    for (int i = 0; i < 8; ++i) AnswerNightmare(true);
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    // The whole nightmare counts as one step of progress.
    EXPECT_EQ(ProfileManager::Instance()->GetBonusProgress("NMWalls"), 1);
  });
}

TEST(ChapterPlay, ASkipThatComesToALostNightmareIsKept) {
  OnMap([] {
    RemoteConfigManager::AdmostConfig()->skipButtonVersion = 1;
    Own(0, 0, 0);
    Enter("NightmareTab/Button", "NMWalls");
    AwaitQuiz(1);
    AnswerNightmare(false);
    // Without a skip of one's own the button asks for a video. This has to be set before the tap,
    // so that the video is watched only after the second wrong answer has lost the nightmare. The
    // skip it brings can't be used any more and is added to the player's own, from 0 to 1.
    MaxSdk::Instance().mode = ServiceMode::Slow;
    finger.Tap("Root/Skip");
    Engine::Run(9);
    AnswerNightmare(false);
    Watch(true);
    Await([] { return IsOpen(GuiState::SpecialLevelSecondChance); });
    EXPECT_EQ(Owned("Skip"), 1);
  });
}

// A challenge is lost when its time runs out, and goes on after a video.
TEST(ChapterPlay, AChallengeHasASecondChance) {
  OnMap([] {
    Enter("ChallengeTab/Button", "ChallengeConnectTwoDots");
    AwaitQuiz(1);
    auto isOver = [] { return IsOpen(GuiState::ChallengeSecondChance); };
    // The time is left to run out, with 50 as the limit of the wait instead of the usual one.
    Await(isOver, 50);
    Engine::Run(0.3f);
    finger.TapAt(MiddleOf("WatchButton"));
    Engine::Run(1);
    EXPECT_FALSE(Ads::AreShowing()) << "it was meant for the board";
    LookAt("time-up");
    finger.Tap("WatchButton");
    Watch(true);
    AwaitQuiz(1);
    // Had the clock gone on with what was left, the challenge would be over long before these 40
    // seconds have passed.
    Engine::Run(40);
    EXPECT_FALSE(isOver()) << "the whole time is there again";
    Await(isOver);
    Engine::Run(1);
    Touch::Back();
    Await(Game::IsOnMap);
  });
}

// What was still falling when the bell rang solves the level all the same.
TEST(ChapterPlay, AChallengeMayEndAfterTheBell) {
  OnMap([] {
    Enter("ChallengeTab/Button", "ChallengeConnectTwoDots");
    AwaitQuiz(1);
    Await([] { return IsOpen(GuiState::ChallengeSecondChance); }, 50);
    // Failure and Success are called directly, as a board would that comes to rest after the time
    // is up. The late failure changes nothing, while the late success closes the screen and leads
    // to level 2.
    LevelManager::Failure(0);
    Engine::Run(2);
    EXPECT_TRUE(IsOpen(GuiState::ChallengeSecondChance)) << "one video is enough";
    LevelManager::Success(0);
    AwaitQuiz(2);
  });
}

// Plays the levels from first to last with the stored solution of each question. If last is below
// 3 it stops as soon as the next level is there, which is then the one to go on with; otherwise it
// waits for the success screen and returns to the map.
void PlayChallenge(const std::string& chapter, int first = 1, int last = 3) {
  SCOPED_TRACE(chapter);
  Enter("ChallengeTab/Button", chapter);
  for (int level = first; level <= last; ++level) {
    AwaitQuiz(level);
    LookAt(chapter + std::to_string(level));
    // Each level has a root of its own, so this is set anew every time, and cleared before the
    // next level takes its place.
    playground = UIManager::Instance()->GameScreen()->LevelRoot();
    PlaySolution(LevelManager::CurrentQuestionId);
    playground = nullptr;
  }
  if (last < 3) return AwaitQuiz(last + 1);
  Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
  Engine::Run(1);
  finger.Tap("ContinueButton");
  Await(Game::IsOnMap);
}

TEST(ChapterPlay, ChallengesArePlayedToTheirEnd) {
  for (auto chapter : {"ChallengeRoomSort", "ChallengeSwingingSort"}) OnMap([chapter] { PlayChallenge(chapter); });
}

TEST(ChapterPlay, AChallengeGoesOnWhereItWasLeft) {
  // The first game solves level 1 and ends when level 2 is there; the second one enters the
  // chapter again and must find itself in level 2.
  OnMap([] { PlayChallenge("ChallengeScrewPinPuzzle", 1, 1); });
  OnMap([] { PlayChallenge("ChallengeScrewPinPuzzle", 2); });
}

// Riddles with a script go on in the level that is there when the question about the progress is answered.
TEST(ChapterPlay, StartedOverCanBeWon) {
  OnMap([] {
    Own(0, 0, 3);
    // Saved before the chapter is entered, so that the question about the progress comes up.
    ProfileManager::Instance()->SaveBonusProgress(BonusCategory::Emoji, 2);
    Enter("Tabs/SpecialTab", "Emoji");
    Await(Game::IsInLevel);
    for (int i = 0; i < 5; ++i) finger.TapAt(MiddleOf("Root/Skip"));
    EXPECT_EQ(Owned("Skip"), 3) << "there is nothing to be seen yet";
    Await([] { return IsOpen(GuiState::SpecialLevelFetchProgress); });
    Engine::Run(4);
    // Going back from the question means starting over, hence level 1 although 2 was saved.
    Touch::Back();
    AwaitQuiz(1);
    playground = UIManager::Instance()->GameScreen()->LevelRoot();
    PlaySteps("140", "drag Left1 Right3\n drag Left2 Right1\n drag Left3 Right4\n drag Left4 Right2\n expect solved");
    playground = nullptr;
    AwaitQuiz(2);
  });
}

TEST(ChapterPlay, ANightmareTakesOneAnswerAndOneSkipForAQuestion) {
  OnMap([] {
    Own(0, 0, 5);
    Enter("NightmareTab/Button", "NMWalls");
    AwaitQuiz(1);
    auto level = UIManager::Instance()->GameScreen()->LevelRoot()->GetDown<BaseCellManager>();
    // Eight quick taps on the same answer may move the nightmare by a single step, from 0 to 1.
    for (int tap = 0; tap < 8; ++tap) finger.TapAt(MiddleOf("Answer1")), Engine::Run(0.1f);
    EXPECT_EQ(level->stepSize, 1);
    Engine::Run(1);
    // Four taps cost one skip, 5 to 4. After three seconds the next question is there and a skip
    // is taken again, 4 to 3.
    for (int i = 0; i < 4; ++i) finger.TapAt(MiddleOf("Root/Skip"));
    EXPECT_EQ(Owned("Skip"), 4);
    Engine::Run(3);
    finger.Tap("Root/Skip");
    EXPECT_EQ(Owned("Skip"), 3);
    finger.Tap("Root/Home");
    Await(Game::IsOnMap);
    Engine::Run(2);
    // Whatever held back the taps in the nightmare must not last into an ordinary level.
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
    GameScreenController::SetIsHintUsedInThisLevel(true);
    finger.Tap("Root/Skip");
    EXPECT_EQ(Owned("Skip"), 2) << "the next level can be skipped as ever";
  });
}

// What comes by itself takes no tap that was meant for what was there.
TEST(ChapterPlay, AHastyFingerSpoilsNoQuestion) {
  OnMap([] {
    Own(0, 0, 3);
    LevelManager::PlaySpecialChapter(BonusCategory::Movie, 1);
    AwaitQuiz(1);
    // Taps 0.15 seconds apart: the first one skips the level and the other two must cost nothing,
    // so 2 of 3 are left.
    for (int tap = 0; tap < 3; ++tap) finger.TapAt(MiddleOf("Root/Skip")), Engine::Run(0.15f);
    EXPECT_EQ(Owned("Skip"), 2);
    AwaitQuiz(2);
    TapText(Answer(1));
    // Taps a wrong answer over and over while level 2 is on its way out, and once more when level
    // 3 has come. Had that last tap been taken, the second chance would open and the state would
    // no longer be None.
    auto hurry = [] { finger.TapAt(MiddleOf("Answer2")), Engine::Run(0.15f); };
    while (LevelManager::CurrentLevelNo == 2) hurry();
    hurry();
    Engine::Run(2);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

TEST(ChapterPlay, AnswersStandInAnyOrder) {
  OnMap([] {
    std::set<int> places;
    for (int i = 0; i < 8; ++i) {
      LevelManager::PlaySpecialChapter(BonusCategory::Movie, 1);
      AwaitQuiz(1);
      places.insert(Find("Answer1")->SiblingIndex());
      finger.Tap("Root/Home");
    }
    // Were all places alike in eight starts, the order would hardly be random: with an even draw
    // among three places that happens once in 2187 times.
    EXPECT_GT(places.size(), 1u);
  });
}

// Each way into a chapter, by what the remote values and the player have.
TEST(ChapterPlay, IsEnteredForCoinsOnce) {
  OnMap([] {
    auto ui = UIManager::Instance();
    // Goes by way of the map, so it also works from inside a level, and opens the hub anew with
    // the given level.
    auto openHub = [ui](int openedLevel) {
      ProfileManager::Instance()->Set("OpenedLevel", openedLevel);
      ui->ReturnToMap();
      ui->SetSpecialLevelsMain(BonusMainCategory::Default);
      Engine::Run(0.5f);
    };
    RemoteConfigManager::LevelConfig()->specLevelEntrance = 1;
    openHub(10);
    // One coin short of the fee, so nothing may be taken.
    Own(99, 0, 0);
    LookAt("hub-for-coins");
    finger.Tap("Movie/Card/ForCoins/CoinButton");
    EXPECT_TRUE(IsShown(LocalizationManager::Get("NotEnoughCoinSpecialLevel", "")));
    EXPECT_EQ(Owned("Coin"), 99);
    Engine::Run(4);
    Own(250, 0, 0);
    auto pay = Find("Movie/Card/ForCoins/CoinButton")->Get<Button>();
    // No frame passes between the two clicks. The fee may be taken only once, 250 to 150; a second
    // charge would leave 50.
    pay->click.Raise(), pay->click.Raise();  // two fingers at once
    EXPECT_EQ(Owned("Coin"), 150);
    AwaitQuiz(1);
    finger.Tap("Root/Home");
    openHub(19);
    EXPECT_TRUE(IsInSight("Movie/Card/Ways/EnterButton")) << "whoever has paid comes and goes";
    EXPECT_TRUE(IsInSight("Logo/Card/Ways/LockInfo")) << "one level short";
    // The Logo chapter opens with level 20 exactly; at 19 its card still shows the lock.
    openHub(20);
    EXPECT_TRUE(IsInSight("Logo/Card/ForCoins/CoinButton"));
  });
}

TEST(ChapterPlay, AnIntroChargesWhatItShows) {
  OnMap([] {
    RemoteConfigManager::LevelConfig()->specLevelEntrance = 1;
    // The cost set here is 0, yet the intro shows 100 and takes 100, 250 to 150. What matters is
    // that the label and the charge agree, also when the button is clicked twice.
    RemoteConfigManager::AdmostConfig()->specLevelEntryCost = 0;
    Own(250, 0, 0);
    LevelManager::SetPromotedChapter("Logo");
    UIManager::Instance()->SetSpecialLevelsIntro(BonusCategory::Logo);
    Engine::Run(1);
    LookAt("intro-for-coins");
    EXPECT_EQ(Find("CoinButton/Fee")->Get<TextGraphic>()->text, "100");
    auto pay = Find("CoinButton")->Get<Button>();
    pay->click.Raise(), pay->click.Raise();
    EXPECT_EQ(Owned("Coin"), 150);
    AwaitQuiz(1);
    EXPECT_EQ(LevelManager::CurrentQuestionId, "960");
  });
}

// The tabs lead away while the cursor is still on its way to the level where a chapter begins.
TEST(ChapterPlay, IsAnnouncedAlsoAfterAnotherOne) {
  OnMap([] {
    // No time passes before the Movie chapter is started, so the announcement for level 20 is
    // still to come. It must appear after the return home and lead to question 960, where the Logo
    // chapter begins.
    LevelManager::CheckBonusAtLevel(20);
    LevelManager::PlaySpecialChapter(BonusCategory::Movie, 1);
    AwaitQuiz(1);
    finger.Tap("Root/Home");
    Await([] { return IsOpen(GuiState::SpecialLevelIntro); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    AwaitQuiz(1);
    EXPECT_EQ(LevelManager::CurrentQuestionId, "960");
  });
}

// A chapter without levels must not be announced.
TEST(ChapterPlay, IsAnnouncedWhenItsLevelIsReached) {
  OnMap([] {
    auto announcedAt = [](int level) {
      // Starts as None, so a level without an announcement gives "None".
      auto category = BonusCategory::None;
      LevelManager::PeekForBonusAtLevel(level, category);
      return EnumName(category);
    };
    EXPECT_EQ(announcedAt(9), "None");
    EXPECT_EQ(announcedAt(10), "Movie");
    EXPECT_EQ(announcedAt(15), "NMWalls");
    EXPECT_EQ(announcedAt(60), "City");
    EXPECT_EQ(announcedAt(75), "ChallengeKnifeHit");
    // Each switch silences its own family only: level 15 still announces its nightmare until the
    // second one is turned off, and Movie at level 10 depends on neither.
    RemoteConfigManager::ChallengeLevelConfig()->challengeLevelsIntroForced = false;
    EXPECT_EQ(announcedAt(75), "None") << "challenges wait to be found";
    RemoteConfigManager::NightmareLevelConfig()->nightmareLevelsIntroForced = false;
    EXPECT_EQ(announcedAt(15), "None");
    ProfileManager::Instance()->SaveBonusProgress(BonusCategory::Movie, 2);
    EXPECT_EQ(announcedAt(10), "None") << "it is known";
  });
}

struct Chapters : ScreenTest {
  void Introduce(BonusCategory category) {
    // The promoted chapter is set first, so that it is known when the intro opens.
    LevelManager::SetPromotedChapter(EnumName(category));
    ui()->SetSpecialLevelsIntro(category);
    Engine::Run(1);
  }
};

// It can be played, but wins and loses nothing.
TEST_F(Chapters, TheSampleOfANightmareCountsNothing) {
  // Starts as true, so only an event can have turned it off, and leaving the intro has to turn it
  // on again.
  bool hasMusic = true;
  Managers::AudioManager::BgFxEvent.Add(NoOwner, [&](bool on) { hasMusic = on; });
  Introduce(BonusCategory::NMWalls);
  EXPECT_FALSE(hasMusic) << "a nightmare has its own sounds";
  int progress = LevelManager::LevelProgressionIndex(), reports = 0;
  LevelManager::OnLevelFailStart.Add(NoOwner, [&] { ++reports; });
  LevelManager::OnLevelSuccessStart.Add(NoOwner, [&](bool) { ++reports; });
  auto level = Find("SampleRoot")->GetDown<BaseCellManager>();
  ASSERT_TRUE(level);
  LookAt("nightmare-intro");
  // The steps and the failure go straight to the sample's level. Neither may reach the events of
  // LevelManager or move the player's progress.
  for (int i = 0; i < 10; ++i) level->NextStep();
  level->Failure();
  Engine::Run(3);
  EXPECT_EQ(reports, 0);
  EXPECT_EQ(LevelManager::LevelProgressionIndex(), progress);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::SpecialLevelIntro);
  Touch::Back();
  Engine::Run(0.5f);
  EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  EXPECT_TRUE(hasMusic);
  // It comes when nobody waits any more.
  LevelManager::SetPromotedChapter("NMRope");
  ui()->SetSpecialLevelsIntro(BonusCategory::NMRope);
  // The intro is left in the same frame in which it was asked for, so what arrives later must not
  // cover the home screen.
  ui()->ReturnToMap();
  Engine::Run(1);
  EXPECT_TRUE(HomeIsFree());
}

TEST_F(Chapters, AJourneyBeginsWithItsEpisode) {
  auto card = ui()->SetGuiState(GuiState::RazovuJourney).As<RazovuJourneyIntroController>();
  // 7 is the level that starts when the card is left, and 5 is the episode named in the text.
  card->Initialize(7, "505", 5);
  Engine::Run(0.4f);
  // The text is still invisible after 0.4 seconds and fully there after 1.1.
  EXPECT_EQ(card->View()->IntroText->color.a, 0);
  Engine::Run(0.7f);
  EXPECT_EQ(card->View()->IntroText->color.a, 1);
  LookAt("journey");
  EXPECT_TRUE(IsShown("WEMBO'S JOURNEY\nEPISODE 5"));
  Touch::Back();
  Engine::Run(0.5f);
  EXPECT_EQ(LevelManager::CurrentLevelNo, 7);
  EXPECT_TRUE(Game::IsInLevel());
}

}  // namespace
