/*
 * Plays the game from the map onwards and checks that progress, music and the way back to the map
 * hold under repeated reports, sudden ends, missing content and popups. OnMap sets the order of
 * the levels, starts the game through Game::Run and calls the test's steps once the map is
 * reached; these open levels with LevelManager::PlayLevel and wait in Opens until one can be
 * touched. A run may end in _exit or SIGKILL without ending the test, so what it did is judged by
 * its result and by the profile that the next run finds.
 */
#include <csignal>

#include "engine/data/Files.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::Managers;
using LevelGame::Order;
using UI::UIManager;

namespace {

// Asks the profile at each call, so inside an event handler it gives the value of that very
// moment.
int Progress(const char* key) { return ProfileManager::Instance()->Get<int>(key); }

// Waits until the level of this question can be touched.
bool Opens(const std::string& question) {
  // An awake root alone does not tell which level is there: one of its children must be active and
  // the current question the wanted one.
  return Game::PlayUntil([&] {
    auto root = UIManager::Instance()->GameScreen()->LevelRoot();
    if (root->IsAsleep()) return false;
    for (auto level : root->Children())
      if (level->IsActive() && LevelManager::CurrentQuestionId == question) return true;
    return false;
  });
}

void OnMap(std::function<void()> play, const List<std::string>& order = {"DragTarget", "WhoIsLying", "NumberInput"}) {
  EXPECT_TRUE(Game::Run([&] {
    // The order has to stand before Game::Begin. If the map is not reached, ASSERT_GE leaves this
    // function at once and play is never called.
    Order() = order;
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    play();
  }));
}

void SolveFirst() {
  Engine::Run(1);
  for (auto apple : {"Apple1", "Apple2", "Apple3"}) finger.Drag(apple, "Hedgehog"), Engine::Run(0.5f);
}

TEST(LevelManager, ASolvedLevelOpensTheNextOneForEver) {
  OnMap([] {
    std::string told;
    // Notes the level and what is open at that moment: 1/2 means that level 2 was already recorded
    // when level 1 was reported complete. A second report would make the text longer.
    LevelManager::OnLevelComplete.Add(
        NoOwner, [&](int level) { told += std::to_string(level) + "/" + std::to_string(Progress("OpenedLevel")); });
    LevelManager::PlayLevel(1);
    // Level 1 is still opening, so this call must change nothing.
    LevelManager::PlayLevel(2);
    EXPECT_EQ(LevelManager::CurrentLevelNo, 1) << "one level at a time";
    ASSERT_TRUE(Opens("DragTarget"));
    SolveFirst();
    ASSERT_TRUE(Game::PlayUntil([&] { return LevelManager::IsLevelFinalized; }));
    LevelManager::Success(0);  // told twice, it counts once
    ASSERT_TRUE(Game::PlayUntil([&] { return !told.empty(); }));
    EXPECT_EQ(told, "1/2");
    EXPECT_EQ(LevelManager::LevelProgressionIndex(), 1);
    Engine::Step(2);
    Log::printed = static_cast<Severity>(3);
    // _exit runs no destructors or exit handlers, so nothing can be saved on the way out. Its
    // status still carries the verdict: 0 without failures, 1 with any.
    _exit(testing::Test::HasFailure());  // as if the phone had ended it
  });
  OnMap([] {
    EXPECT_EQ(Progress("OpenedLevel"), 2);
    EXPECT_EQ(LevelManager::LastOpenedLevelNo, 2);
    EXPECT_EQ(LevelManager::LevelProgressionIndex(), 1);
    LevelManager::PlayLevel(2);
    EXPECT_TRUE(Opens("WhoIsLying"));
  });
}

// Whenever the phone ends the game, what was finished stays finished, and the next level is the next to play.
TEST(LevelManager, ProgressOutlivesTheGame) {
  auto isOpen = [](GuiState state) { return [state] { return UIManager::CurrentState() == state; }; };
  auto leaveWinPanel = [=] {
    Game::PlayUntil(isOpen(GuiState::Win));
    Engine::Run(0.5f);
    UIManager::Instance()->ReturnToMap();
  };
  // play is how far the game still gets before it is killed; isSolved tells whether a success is
  // reported before that, and so whether the next level must be open afterwards.
  struct {
    const char* when;
    bool isSolved;
    std::function<void()> play;
  } moments[] = {{"in a level", false, [] { Engine::Run(1); }},
                 {"as the level is solved", true, [] { Engine::Step(2); }},
                 {"while it is praised", true, [] { Engine::Run(1); }},
                 {"on the win panel", true, [=] { Game::PlayUntil(isOpen(GuiState::Win)), Engine::Run(0.5f); }},
                 {"while the cursor moves on", true, [=] { leaveWinPanel(), Engine::Run(0.3f); }},
                 {"before the next level", true, [=] { leaveWinPanel(), Engine::Run(4); }}};
  // Counted outside the runs, because a run is a process of its own and its changes to variables
  // are lost with it. The first moment leaves this at 1, the five solved ones bring it to 6.
  int opened = 1;
  for (auto& [when, isSolved, play] : moments) {
    SCOPED_TRACE(when);
    auto begin = [] {
      auto& order = Order();
      order.clear();
      // Both runs of a moment need the same list. Odd i gives WhoIsLying, so level 1 is
      // DragTarget, level 2 is WhoIsLying, and neighbours always differ.
      for (int i = 0; i < 20; ++i) order.push_back(i % 2 ? "WhoIsLying" : "DragTarget");
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
    };
    EXPECT_FALSE(Game::Run([&] {
      begin();
      // Goes on where the previous moment stopped, since the profile outlasts the runs.
      LevelManager::PlayLevel(Progress("LevelIndex"));
      Game::PlayUntil([] { return !UIManager::Instance()->GameScreen()->LevelRoot()->IsAsleep(); });
      Engine::Run(1);
      if (isSolved) LevelManager::Success(0);
      play();
      // SIGKILL cannot be caught, so only what is already stored survives. It is also why this run
      // is expected not to succeed.
      raise(SIGKILL);
    }));
    opened += isSolved;
    EXPECT_TRUE(Game::Run([&] {
      begin();
      EXPECT_EQ(Progress("OpenedLevel"), opened);
      EXPECT_EQ(Progress("LevelIndex"), opened);
      // Level 1 is open without being earned, hence one passed level fewer: with 3 open, 2 are
      // passed.
      EXPECT_EQ(ProfileManager::Instance()->CurrentUser().PassedLevels.Count(), opened - 1);
    }));
  }
}

TEST(LevelManager, EachKindOfLevelHasItsOwnMusic) {
  const List<std::string> order{"CatNap", "Screw1", "Percent94", "WaterSort1", "505"};
  const List<std::string> music{"MusicLevel", "MusicMiniGame", "MusicLevel", "MusicMiniGame2", "MusicJourney"};
  OnMap(
      [&] {
        for (int i = 0; i < order.Count(); ++i) {
          LevelManager::PlayLevel(i + 1);
          ASSERT_TRUE(Opens(order[i]));
          Engine::Run(3);
          // The names of all looping sources are strung together, so silence and two tunes at once
          // both fail the comparison.
          std::string heard;
          for (auto& source : FindAll<SoundSource>())
            if (source->IsPlaying() && source->loop) heard += source->clip->name;
          EXPECT_EQ(heard, music[i]) << order[i];
          UIManager::Instance()->ReturnToMap();
          Engine::Run(1);
        }
      },
      order);
}

// Hears what comes out of the loudspeakers.
class Ear : public Component {
 public:
  // The peak since the component was made. It never falls, so a single loud frame is enough to be
  // noticed.
  float loudest = 0;
  void OnFrame() override {
    // One frame's share at 60 frames a second; a Rate of 48000 would give 2 * 48000 / 60 = 1600
    // values.
    std::vector<float> heard(2 * SoundClip::Rate / 60);
    Sounds::Render(heard);
    for (float value : heard) loudest = std::max(loudest, std::abs(value));
  }
  COMPONENT(Ear, Component)
};
FIELDS(Ear)

TEST(LevelManager, IsSilentWhenSoundsAreOff) {
  const OrderedMap<std::string, std::string> noises{
      {"803", "swipe Lawn 300 0\nwait 1"},
      {"189", "drag MilkBox Kid\nwait 2\ntap JumpButton\nwait 2"},
      {"Rollers1", "tap RollerMower\nwait 0.8\nswipe Road -260 0\nwait 1"},
      {"WaterSort1", "tap Glass1\ntap Glass3\nwait 1"}};
  List<std::string> order;
  // Taken from the map itself, so that order[i] and noises.At(i) speak of the same level.
  for (auto& [question, steps] : noises) order.push_back(question);
  OnMap(
      [&] {
        AudioManager::Instance()->SetIsBgMusicOn(false);
        AudioManager::Instance()->SetIsSfxOn(false);
        Engine::Run(1);
        for (int i = 0; i < order.Count(); ++i) {
          LevelManager::PlayLevel(i + 1);
          ASSERT_TRUE(Opens(order[i]));
          // Each level gets a new ear, which starts at 0 and hears only the steps played while the
          // level is open.
          auto ear = NewObject("Ear", nullptr)->Add<Ear>();
          PlaySteps(order[i], noises.At(i).second);
          EXPECT_EQ(ear->loudest, 0) << order[i];
          Destroy(ear->object);
          UIManager::Instance()->ReturnToMap();
          Engine::Run(1);
        }
      },
      order);
}

TEST(LevelManager, WhatIsLeftEndsNothingElse) {
  OnMap([] {
    LevelManager::PlayLevel(1);
    ASSERT_TRUE(Opens("DragTarget"));
    // Both are reported with 2 and the level is left at once. The 4 seconds in the next level give
    // whatever is still pending the time to strike there.
    LevelManager::Success(2);
    LevelManager::Failure(2);
    UIManager::Instance()->ReturnToMap();
    LevelManager::PlayLevel(2);
    ASSERT_TRUE(Opens("WhoIsLying"));
    Engine::Run(4);
    EXPECT_TRUE(LevelManager::IsGamePlayActive);
    EXPECT_EQ(Progress("OpenedLevel"), 1);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  });
}

TEST(LevelManager, ASkippedLevelOpensTheNextOneOnce) {
  OnMap([] {
    LevelManager::PlayLevel(1);
    ASSERT_TRUE(Opens("DragTarget"));
    LevelManager::SkipLevel();
    // The second skip comes before the map is back. It must neither open level 3 nor enter the
    // list twice.
    LevelManager::SkipLevel();
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap));
    EXPECT_EQ(Progress("OpenedLevel"), 2);
    EXPECT_EQ(ProfileManager::Instance()->CurrentUser().SkippedLevels.Count(), 1);
    // Solved later, it is no longer among the skipped ones, and opens nothing.
    LevelManager::PlayLevel(1);
    ASSERT_TRUE(Opens("DragTarget"));
    SolveFirst();
    EXPECT_TRUE(Game::PlayUntil([] { return ProfileManager::Instance()->CurrentUser().SkippedLevels.empty(); }));
    EXPECT_EQ(Progress("OpenedLevel"), 2);
  });
}

// Whatever is wrong with the content, the player is soon on the map, can play on, and has won and lost nothing.
TEST(LevelManager, MissingLevelsAreNoProgress) {
  OnMap([] {
    auto& order = Order();
    // Slots 2 to 7 lead to no level. Started at 2, the game must give up and return to the map
    // instead of walking on to 8, and progress stays at 1.
    order = {"DragTarget", "gone2", "gone3", "../Config/GameConfig", "gone5", "gone6", "gone7", "DragTarget"};
    LevelManager::PlayLevel(2);
    EXPECT_FALSE(Game::IsOnMap());
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap, 5));
    Engine::Run(3);
    EXPECT_EQ(Progress("OpenedLevel"), 1);
    EXPECT_EQ(Progress("LevelIndex"), 1);
    // A single one is passed over.
    LevelManager::PlayLevel(7);
    // From 7 there is just one gap before 8, so level 8 opens and both values become 8.
    EXPECT_TRUE(Opens("DragTarget"));
    EXPECT_EQ(Progress("OpenedLevel"), 8);
    EXPECT_EQ(Progress("LevelIndex"), 8);
    UIManager::Instance()->ReturnToMap();
    // Now the gap is at the end: nothing follows 9, so the map returns and level 8 stays the last
    // one open.
    order.push_back("gone9");
    LevelManager::PlayLevel(9);
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap, 5));
    EXPECT_EQ(Progress("OpenedLevel"), 8);
  });
}

// Where the order is chosen on the way, every slot would ask for it again.
TEST(LevelManager, AMissingLevelBarsNoOther) {
  OnMap(
      [] {
        RemoteConfigManager::AdmostConfig()->dynamicLevelOrder = true;
        // With DragTarget used for level 1, gone2 and WhoIsLying are left for level 2. The missing
        // one must be given up for the other, not chosen again and again.
        ProfileManager::Instance()->SaveLevelProgress(1, "DragTarget", true);
        LevelManager::PlayLevel(2);
        EXPECT_TRUE(Opens("WhoIsLying"));
      },
      {"DragTarget", "gone2", "WhoIsLying"});
}

TEST(LevelManager, WhatNeverComesReturnsToTheMap) {
  OnMap([] {
    // While this is set, the level does not come, and the player has to be back on the map with
    // progress untouched. Once it is cleared, the same level must open: the vain attempt bars
    // nothing.
    Assets::isSilent = true;
    LevelManager::PlayLevel(2);
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap, 10));
    EXPECT_EQ(Progress("LevelIndex"), 1);
    Assets::isSilent = false;
    LevelManager::PlayLevel(2);
    EXPECT_TRUE(Opens("WhoIsLying"));
    // Screens over a level close without starting it again.
    auto level = Find("WhoIsLying");
    UIManager::Instance()->SetGuiState(GuiState::QuitGame);
    Engine::Run(1);
    finger.Tap("Panel/Stay");
    EXPECT_TRUE(Opens("WhoIsLying"));
    // Opens would accept a rebuilt level too, so the object itself is compared.
    EXPECT_EQ(Find("WhoIsLying"), level);
  });
}

// A chapter of three levels: each solved once, with one second chance, and resumed where it was left.
TEST(LevelManager, BonusChaptersCountEachLevelOnce) {
  OnMap([] {
    Assets::AddRoot(TemporaryFolder());
    for (auto id : {"1418", "1419", "1420"})
      Files::Write(TemporaryFolder() + "/Levels/" + id + "/Level.json",
                   R"({"name": "Dots", "active": false, "BaseCellManager": {}})");
    constexpr auto Chapter = BonusCategory::ChallengeConnectTwoDots;
    auto opened = [&] { return ProfileManager::Instance()->GetBonusProgress(EnumName(Chapter)); };
    // Two chances tell the cases below apart: one chance spent leaves 1, two would leave 0.
    RemoteConfigManager::AdmostConfig()->bonusSecondChanceCount = 2;
    ProfileManager::Instance()->Set("BonusProgress", Models::Share<BonusChapter>({{Chapter, -1}}));
    LevelManager::PlaySpecialChapter(Chapter, 1);
    ASSERT_TRUE(Opens("1418"));
    auto first = Find("Dots")->Get<BaseCellManager>();
    first->Failure();
    first->Failure();
    Engine::Run(0.5f);
    EXPECT_EQ(LevelManager::BonusSecondChance, 1) << "two contacts of one attempt cost one chance";
    first->NextStep();
    // Reported again before the next level is open. Progress must read 1, not 2, or 1419 would be
    // passed over.
    first->NextStep();
    ASSERT_TRUE(Opens("1419"));
    EXPECT_EQ(opened(), 1) << "the second report is not the next level's";
    UIManager::Instance()->ReturnToMap();
    // The same call that first opened 1418 now resumes at 1419.
    LevelManager::PlaySpecialChapter(Chapter, 1);
    ASSERT_TRUE(Opens("1419"));
    LevelManager::SkipLevel();
    ASSERT_TRUE(Opens("1420"));
    LevelManager::Success(0);
    LevelManager::Success(0);
    EXPECT_TRUE(Game::PlayUntil([] { return !LevelManager::IsBonusLevelsActive; }));
    // 1418 and 1420 were solved and 1419 skipped, which makes 3: a skip counts like a solution,
    // and the doubled Success adds nothing. The main path stays at level 1.
    EXPECT_EQ(opened(), 3);
    EXPECT_EQ(Progress("OpenedLevel"), 1);
    // What is not there returns to the map.
    UIManager::Instance()->ReturnToMap();
    LevelManager::PlaySpecialChapter(BonusCategory::None, 1);
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap, 3));
  });
}

// Screens over it interrupt the stroke, and it can be drawn anew.
TEST(LevelManager, AStrokeIsJudgedAmongScreens) {
  OnMap([] {
    Order() = {"DragTarget", "DrawComplete"};
    int completed = 0, failed = 0;
    LevelManager::OnLevelFailStart.Add(NoOwner, [&] { ++failed; });
    LevelManager::OnLevelComplete.Add(NoOwner, [&] { ++completed; });
    LevelManager::PlayLevel(2);
    ASSERT_TRUE(Opens("DrawComplete"));
    Engine::Run(1);
    UIManager::Instance()->SetGuiState(GuiState::QuitGame);
    Engine::Run(1);
    finger.Tap("Panel/Stay");
    Engine::Run(1);
    EXPECT_EQ(failed, 0) << "a finger on a popup draws nothing below it";
    // The wrong stroke differs only in its middle, Sheep instead of Dot2; it begins and ends at
    // the same dots.
    auto draw = [](bool isRight) {
      finger.Press(MiddleOf("Dot1"));
      finger.MoveTo(MiddleOf(isRight ? "Dot2" : "Sheep"));
      finger.MoveTo(MiddleOf("Dot3"));
      finger.Lift();
    };
    draw(false);
    Engine::Run(5);
    EXPECT_EQ(completed, 0);
    EXPECT_EQ(failed, 1);
    // The level takes this second stroke without being opened again.
    draw(true);
    Engine::Run(1);
    LookAt("stroke");
    EXPECT_TRUE(Game::PlayUntil([&] { return completed == 1; }));
    Engine::Run(2);
    LookAt("stroke-end");
  });
}

// Whoever has lost his lives and has no second chance is back on the map.
TEST(LevelManager, ANightmareIsLostAmongScreens) {
  OnMap([] {
    LevelManager::PlaySpecialChapter(BonusCategory::NMWalls, 1);
    LevelManager::BonusSecondChance = 0;
    ASSERT_TRUE(Opens("170"));
    Engine::Run(1);
    LookAt("nightmare");
    // Either button can hold the wrong answer, so it is found by its text. A question that is not
    // on the screen ends in ADD_FAILURE.
    auto answerWrongly = [](int question) {
      auto text = LocalizationManager::Get("Answer2NM" + std::to_string(question), "");
      for (auto name : {"Answer1", "Answer2"})
        if (Find(name)->GetDown<TextGraphic>()->text == text) return finger.Tap(name);
      ADD_FAILURE() << "nowhere stands " << text;
    };
    answerWrongly(1);
    // Question 2 has to be showing before it is answered; this second mistake loses the level.
    Engine::Run(4);
    answerWrongly(2);
    Engine::Run(1);
    LookAt("nightmare-lost");
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap));
    LookAt("nightmare-map");
  });
}

// Some levels are kept for the whole run, with the water where it was.
TEST(LevelManager, KeptLevelsBeginAnew) {
  OnMap([] {
    Order() = {"DragTarget", "505", "509", "182"};
    // Each level comes twice, with the two others in between, so the second visit meets whatever
    // the first one left behind. Levels count from 1, the list from 0.
    for (int level : {2, 3, 4, 2, 3, 4}) {
      auto& question = Order()[level - 1];
      LevelManager::PlayLevel(level);
      ASSERT_TRUE(Opens(question));
      Engine::Run(1);
      playground = UIManager::Instance()->GameScreen()->LevelRoot();
      // On the second visit, a ramp still standing where the first solution moved it would show
      // here.
      if (question == "182") EXPECT_EQ(Find("Ramp1")->anchoredPosition, Vector2(0, 455)) << "solved beforehand";
      PlaySolution(question);
      playground = nullptr;
      Engine::Run(3);
      UIManager::Instance()->ReturnToMap();
      ASSERT_TRUE(Game::PlayUntil(Game::IsOnMap));
    }
  });
}

// Where darkness lies over the level, the riddle is lifted over it, not behind the game's screen.
TEST(LevelManager, ALiftedRiddleIsSeen) {
  OnMap([] {
    Order() = {"DragTarget", "837"};
    LevelManager::PlayLevel(2);
    ASSERT_TRUE(Opens("837"));
    EXPECT_GT(Canvas::Of(Find("Riddle"))->sortingOrder,
              Canvas::Of(UIManager::Instance()->GameScreen()->LevelRoot())->sortingOrder);
  });
}

// The coin of the player's own counter can be dragged, and is back in the end.
TEST(LevelManager, ALevelBorrowsTheCoin) {
  OnMap([] {
    Order() = {"DragTarget", "1215"};
    bool isSolved = false;
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [&] { isSolved = true; });
    LevelManager::PlayLevel(2);
    ASSERT_TRUE(Opens("1215"));
    Engine::Run(1);
    // Kept beyond the level's end, because this same image has to be visible again on the map.
    auto coin = FindByTag("VornImage")->Get<Image>();
    EXPECT_FALSE(coin->visible);
    LookAt("coin");
    finger.Drag("Borrowed", "Slot");
    Engine::Run(1.5f);
    LookAt("coin-paid");
    EXPECT_TRUE(Game::PlayUntil([&] { return isSolved; }));
    UIManager::Instance()->ReturnToMap();
    EXPECT_TRUE(Game::PlayUntil([&] { return coin->visible; }));
  });
}

// Lifted out of the game's own button, a present stays in the level, but not with whoever doesn't want it.
TEST(LevelManager, ARefusedPresentIsPutAside) {
  OnMap([] {
    Order() = {"DragTarget", "314"};
    LevelManager::PlayLevel(2);
    ASSERT_TRUE(Opens("314"));
    Engine::Run(3);
    // Refused twice: the second drag shows that the present can still be taken and goes back to
    // exactly the same place.
    for (int i = 0; i < 2; ++i) {
      finger.Drag("Gift1", "Girl");
      Engine::Run(1);
      EXPECT_EQ(Find("Gift1")->anchoredPosition, Vector2(0, -640));
    }
  });
}

}  // namespace
