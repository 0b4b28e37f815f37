/*
 * Plays single levels with scripted touches and checks how they judge right, wrong, early and
 * repeated input. Play opens a level by its id and ties the success and failure events to two
 * counters; a test then touches things, lets game time pass with Engine::Run and reads the
 * counters, stepSize or the scene. The waits belong to the checks, since flights, sounds and
 * changes of question need time to end. The nightmare tests share this fixture and find their
 * answers by the text shown.
 */
#include "engine/sound/SoundSource.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/Device.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/NightmareLevelCellManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// One level alone, in the state in which the game opens it.
struct KindsTest : testing::Test {
  int successes = 0, failures = 0;

  // The handlers are added before the level is shown, so that an event raised while it opens
  // counts too. Every call adds them again: a second Play in one test would count each event
  // twice.
  Ref<BaseCellManager> Play(const std::string& id) {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
    auto level = ShowLevel(id);
    Engine::Run(0.5f);
    return level->Get<BaseCellManager>();
  }
  static bool IsSounding() {
    auto sources = FindAll<SoundSource>();
    return std::any_of(sources.begin(), sources.end(), [](auto& source) { return source->IsPlaying(); });
  }
  static int TicksSeen() {
    auto pictures = FindAll<Image>();
    return static_cast<int>(std::count_if(pictures.begin(), pictures.end(),
                                          [](auto& picture) { return picture->object->name == "FoundClue"; }));
  }
};

TEST_F(KindsTest, ThingsReachTheirReceiver) {
  auto level = Play("DragTarget");
  auto home = MiddleOf("Apple1");
  finger.Drag("Apple1", "Backpack");
  Engine::Run(1);
  EXPECT_LT((MiddleOf("Apple1") - home).Length(), 1);
  EXPECT_EQ(level->stepSize, 0);
  ScriptedFinger other;
  // Both fingers are down before either moves, so the two drags overlap. stepSize must then go
  // from 0 to 2, and the third apple ends the level.
  finger.Press(MiddleOf("Apple1")), other.Press(MiddleOf("Apple2"));
  finger.MoveTo(MiddleOf("Hedgehog")), other.MoveTo(MiddleOf("Hedgehog"));
  finger.Release(), other.Lift();
  EXPECT_EQ(level->stepSize, 2) << "given with both hands";
  EXPECT_EQ(successes, 0);
  finger.Drag("Apple3", "Hedgehog");
  EXPECT_EQ(successes, 1);
  LookAt("DragTarget");
}

TEST_F(KindsTest, ANumberIsTyped) {
  Play("NumberInput");
  finger.Tap("Submit");
  EXPECT_EQ(failures, 1);
  // Eight up and one down leave the number 7 above its start, so both buttons have to work.
  for (int i = 0; i < 8; ++i) finger.Tap("Increase");
  finger.Tap("Decrease");
  finger.Tap("Submit");
  EXPECT_EQ(successes, 1);
}

TEST_F(KindsTest, AnotherStrokeMayBeginBeforeTheCross) {
  Play("DrawComplete");
  finger.Press(MiddleOf("Dot1"));
  finger.Lift();
  // The new stroke begins 0.3 seconds after the first touch and is still under way 0.5 seconds
  // later. A late verdict on the first touch alone would show in failures.
  Engine::Run(0.3f);
  finger.Press(MiddleOf("Dot1"));
  finger.MoveTo(MiddleOf("Dot2"));
  Engine::Run(0.5f);
  finger.MoveTo(MiddleOf("Dot3"));
  finger.Lift();
  Engine::Run(1);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 0);
}

TEST_F(KindsTest, ProofsComeBeforeTheAccusation) {
  Play("WhoIsLying");
  finger.Tap("Clock");
  finger.Tap("Suspect2/Sleeper");
  EXPECT_EQ(successes, 0);
  // Whatever the first taps set sounding has to end here, or the check after Shoes could hear the
  // old sound.
  Engine::Run(1);
  EXPECT_FALSE(IsSounding());
  finger.Tap("Shoes");
  EXPECT_TRUE(IsSounding());
  finger.Tap("Suspect1");
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(TicksSeen(), 2);
  finger.Tap("Suspect2/Sleeper");
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(TicksSeen(), 0) << "the ending has no use for them";
}

TEST_F(KindsTest, AThingIsPutOn) {
  Play("Collision");
  finger.Drag("Shirt", "Man");
  Engine::Run(2);
  EXPECT_EQ(successes, 0);
  finger.Drag("Shirt", "Fridge");
  EXPECT_EQ(successes, 1);
  Engine::Run(1.5f);
  LookAt("Collision");
}

TEST_F(KindsTest, WhatComesBackLiesOnItsShadow) {
  Play("285");
  auto shadow = Find("1Shadow");
  finger.Drag("1", "Cactus");
  EXPECT_EQ(failures, 1);
  EXPECT_FALSE(shadow->IsActive());
  Engine::Run(1);
  EXPECT_TRUE(shadow->IsActive());
}

TEST_F(KindsTest, WhatIsTakenBesideItsPlaceStaysThere) {
  Play("330");
  auto plate = MiddleOf("Cake");
  finger.DragTo(plate, plate + Vector2{-95, 0});
  Engine::Run(0.6f);
  // The finger moves it only 95 to the left, so passing 200 means that the level itself carried it
  // at least 105 further.
  EXPECT_LT(MiddleOf("Cake").x, plate.x - 200) << "it flew home again";
}

TEST_F(KindsTest, PiecesFitTheirSlots) {
  auto level = Play("Puzzle");
  finger.Drag("Square", "SlotTriangle");
  Engine::Run(3);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(level->stepSize, 0);
  // Let go 100 from the slot's middle, the piece may raise failures from 1 to 2 but not to 3: the
  // release and the arrival are one mistake.
  finger.DragTo(MiddleOf("Square"), MiddleOf("SlotTriangle") + Vector2{0, -100});
  Engine::Run(3);
  EXPECT_EQ(failures, 2) << "let go beside the slot, it is carried there: one mistake";
  for (std::string shape : {"Circle", "Square", "Triangle"}) finger.Drag(shape, "Slot" + shape), Engine::Run(2.5f);
  EXPECT_EQ(successes, 1);
  LookAt("Puzzle");
}

TEST_F(KindsTest, WhatIsHiddenCountsToo) {
  Play("Illusion");
  for (int i = 0; i < 6; ++i) finger.Tap("Increase");
  finger.Tap("Submit");
  EXPECT_EQ(successes, 0);
  // The number isn't touched again: the same six steps are refused before the bushes are moved and
  // accepted afterwards.
  finger.Drag("Bush1", "Cart");
  finger.Drag("Bush2", "Cart");
  Engine::Run(1);
  finger.Tap("Submit");
  EXPECT_EQ(successes, 1);
  LookAt("Illusion");
}

TEST_F(KindsTest, ThingsAreTappedInOrder) {
  Play("OrderedInput");
  finger.Tap("Elephant");
  EXPECT_EQ(failures, 1);
  Engine::Run(1.5f);
  for (auto animal : {"Fly", "Mouse", "Sheep"}) finger.Tap(animal);
  LookAt("OrderedInput");
  finger.Tap("Elephant");
  EXPECT_EQ(successes, 1);
  Engine::Run(1.5f);
  LookAt("OrderedInputEnd");
}

TEST_F(KindsTest, ShakingBringsSomethingOut) {
  Play("ShakeInput");
  for (int shake = 0; shake < 3; ++shake) Device::Shake(), Engine::Run(1);
  EXPECT_EQ(successes, 1);
  LookAt("ShakeInput");
}

TEST_F(KindsTest, TheChaserComesFirst) {
  Play("MatchCouple");
  auto home = MiddleOf("2");
  // 2 before 3 is a mistake and must send 2 home; below, 3 before 1 is the order that wins.
  for (auto item : {"2", "3"}) finger.Tap(item), Engine::Run(0.3f);
  Engine::Run(1);
  EXPECT_EQ(failures, 1);
  EXPECT_LT((MiddleOf("2") - home).Length(), 1);
  finger.Tap("3"), Engine::Run(0.3f);
  finger.Tap("1"), Engine::Run(1);
  EXPECT_EQ(successes, 1);
  LookAt("MatchCouple");
}

TEST_F(KindsTest, APairIsPickedInAnyOrder) {
  Play("MatchPairs");
  for (auto sock : {"Sock0", "Sock4"}) finger.Tap(sock);
  EXPECT_EQ(failures, 1);
  Engine::Run(1.5f);
  for (auto sock : {"Sock5", "Sock2"}) finger.Tap(sock);
  Engine::Run(1);
  EXPECT_EQ(successes, 1);
  LookAt("MatchPairs");
}

// The questions 51 to 60, with two lives.
struct NightmareTest : KindsTest {
  Ref<BaseCellManager> level;
  void Begin() { level = Play("175"); }
  void Answer(bool isRight) {
    // stepSize counts the questions left behind: at 2, the key is Answer1NM53 for the right answer
    // and Answer2NM53 for a wrong one.
    int question = 51 + level->stepSize;
    auto key = (isRight ? "Answer1NM" : "Answer2NM") + std::to_string(question);
    auto text = Core::Managers::LocalizationManager::Get(key, "");
    // Either button may hold the right answer, so the text shown decides which one is tapped. The
    // three seconds let the next question appear, on which the next call relies.
    for (auto name : {"Answer1", "Answer2"})
      if (Find(name)->GetDown<TextGraphic>()->text == text) return finger.Tap(name), Engine::Run(3);
    ADD_FAILURE() << "nowhere stands " << text;
  }
  int Lives() {
    int lives = 0;
    for (auto life : Find("Lives")->Children()) lives += life->Child("Heart")->IsActive();
    return lives;
  }
};

TEST_F(NightmareTest, ASecondChanceGoesOnWithTheLostQuestion) {
  Begin();
  auto audio = Core::Managers::AudioManager::Instance();
  audio->SetMusicBlock("Ad"), audio->RemoveMusicBlock("Ad");
  EXPECT_TRUE(IsSounding()) << "it brings its own music";
  int progress = LevelManager::LevelProgressionIndex();
  // Both answers move stepSize, from 0 to 2; the wrong one costs a life, and the progression index
  // rises by just 1.
  Answer(true), Answer(false);
  EXPECT_EQ(level->stepSize, 2);
  EXPECT_EQ(Lives(), 1);
  EXPECT_EQ(LevelManager::LevelProgressionIndex(), progress + 1);
  // The last life goes here, and stepSize stays at 2 until a second chance has been granted.
  Answer(false);
  EXPECT_EQ(failures, 1);
  // Whoever has lost answers and skips nothing any more.
  Core::UI::GameScreenController::OnCustomSkip.Raise();
  Answer(true);
  EXPECT_EQ(level->stepSize, 2);
  Core::UI::BonusSecondChanceController::OnSecondChanceGranted.Raise();
  // The second chance gives back one life, not two, and the same question. Only the skip after it
  // moves on to 3.
  EXPECT_EQ(level->stepSize, 2);
  EXPECT_EQ(Lives(), 1);
  Core::UI::GameScreenController::OnCustomSkip.Raise();
  Engine::Run(3);
  EXPECT_EQ(level->stepSize, 3);
  level->ResetGame();
  EXPECT_EQ(level->stepSize, 0);
  EXPECT_EQ(Lives(), 2);
}

TEST_F(NightmareTest, TheLastQuestionMayBeWrong) {
  Begin();
  // Questions 51 to 59 are answered right, so the tenth is missed with a life to spare and still
  // ends the level.
  for (int i = 0; i < 9; ++i) Answer(true);
  EXPECT_EQ(successes, 0);
  Answer(false);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 0);
}

TEST_F(NightmareTest, TestersSeeTheRightAnswer) {
  Core::Managers::RemoteConfigManager::NightmareLevelConfig()->nmQuestionSize = 0;
  PellucorGames::ZandorModule::Zandor::IsTesterDevice = true;
  Begin();
  EXPECT_EQ(level->questionStepSize, 1) << "one question there must be";
  // With one question a level, this level asks number 6 instead of 51: 5 * 1 + 1 rather than 5 *
  // 10 + 1.
  auto right = Core::Managers::LocalizationManager::Get("Answer1NM6", "");
  for (auto name : {"Answer1", "Answer2"}) {
    bool isRight = Find(name)->GetDown<TextGraphic>()->text == right;
    // The default colour must belong to the wrong answer alone, so both buttons are checked, one
    // each way.
    EXPECT_EQ(Find(name)->Get<Image>()->color == Color(), !isRight);
  }
}

TEST_F(NightmareTest, RemoteValuesHaveLimits) {
  auto config = Core::Managers::RemoteConfigManager::NightmareLevelConfig();
  // 7 mistakes are cut to 5 and 12 questions to 10. The values and the expected messages have to
  // stand before Begin, which sets both off.
  config->nmMistakeCount = 7, config->nmQuestionSize = 12;
  ExpectLog("nmMistakeCount cannot be more than 5");
  ExpectLog("nmQuestionSize cannot be more than 10");
  Begin();
  EXPECT_EQ(level->questionStepSize, 10);
  EXPECT_EQ(Lives(), 5);
  ExpectLog("Max index cannot be more than 110");
  NightmareLevelQuestion question;
  // One past the highest index, 111 falls back to question 1.
  question.SetQuestion(111);
  EXPECT_EQ(question.QuestionKey, "QuestionNM1");
}

}  // namespace
