/*
 * Drives the map inside a running game. Each test begins a game within Game::Run, waits for the
 * map and gives up if it is not reached. Then profile values, calls to the managers or touches
 * change the state, and Engine::Run gives scrolling, cursor and panels the time to follow. The
 * checks read button places, the profile and the current GuiState, so the lengths of the waits are
 * part of what is tested.
 */
#include "engine/app/Screen.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/admost/Admost.hpp"
#include "services/links/LinkOpener.hpp"
#include "tests/support/Game.hpp"

using namespace Core;
using namespace Core::UI;
using Managers::ProfileManager;

namespace {

Ref<MapController> TheMap() { return UIManager::Instance()->Map; }

// A missing button fails the test with its number but does not stop it: the caller still gets the
// Ref back, unfilled.
Ref<MapButtonController> LevelOf(int number) {
  Ref<MapButtonController> button;
  EXPECT_TRUE(TheMap()->TryGetButton(number, button)) << "level " << number;
  return button;
}

TEST(Map, LeadsFromLevelToLevel) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    Engine::Run(0.5f);
    LookAt("map");
    EXPECT_TRUE(LevelOf(1)->IsLevelOpen());
    EXPECT_FALSE(LevelOf(2)->IsLevelOpen());
    // Level 1 stands in the middle of the screen, free of the buttons.
    float middle = TheMap()->View()->ContentRootRect()->ToLocal(LevelOf(1)->object->WorldPosition()).y;
    EXPECT_NEAR(middle, 0, 1);

    int advances = 0;
    MapController::AfterNewLevelOpened.Add(NoOwner, [&] { ++advances; });
    // The profile has to know level 2 as opened before the map is told that level 1 is passed.
    // LevelIndex moves on at once, but the event comes only with the end of the advance: not yet
    // after 1.2 seconds, and exactly once after 2.2.
    ProfileManager::Instance()->Set("OpenedLevel", 2);
    UIManager::Instance()->MainScreen()->PassLevel(1, false);
    EXPECT_EQ(ProfileManager::Instance()->Get<int>("LevelIndex"), 2);
    Engine::Run(1.2f);
    LookAt("map-advance");
    EXPECT_EQ(advances, 0);
    Engine::Run(1);
    EXPECT_EQ(advances, 1);
    EXPECT_TRUE(LevelOf(2)->IsLevelOpen());
    Engine::Run(0.5f);
    // The start panel of level 2 has come up by now and must go before the map can be touched.
    finger.Tap("LevelStartPanel/Root/Close");
    Engine::Run(0.5f);

    // A finger that stops the map chooses no level.
    auto canvas = TheMap()->View()->ContentRootRect();
    // Canvas units times the scale factor give screen pixels: 100 units at a scale of 2 are 200
    // pixels. Only the sideways part is needed, as the opened level stands at middle height.
    float aside = canvas->ToLocal(LevelOf(2)->object->WorldPosition()).x * canvas->Get<Canvas>()->ScaleFactor();
    Vector2 place = Screen::Area().Centre() + Vector2{aside, 0};
    int chosen = 0;
    TheMap()->OnMapButtonClick.Add(NoOwner, [&](int level) { chosen = level; });
    // Sets the map rolling without a drag. The first tap only brings it to rest, so chosen keeps
    // its 0; the second, at the same place, reaches the button.
    TheMap()->View()->scrollRect->velocity = {0, 900};
    finger.TapAt(place);
    EXPECT_EQ(chosen, 0);
    finger.TapAt(place);
    EXPECT_EQ(chosen, 2);
  }));
}

// From both edges, and no button of the home screen covers the pointer.
TEST(Map, LeadsBackToTheLevelOutOfSight) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    UIManager::Instance()->ReturnToMap();
    ProfileManager::Instance()->Set("OpenedLevel", 40);
    ProfileManager::Instance()->Set("LevelIndex", 40);
    TheMap()->ScrollToLastOpenedLevel(0);
    Engine::Run(0.5f);
    // Taken after a scroll of no duration, so this is the exact resting place that both rounds
    // must come back to.
    float home = TheMap()->View()->ScrollContentRect->LocalPosition().y;
    auto middle = Screen::Area().Centre();
    for (float way : {700.0f, -700.0f}) {
      // Three drags of 700 pixels each, from 350 on one side of the middle to 350 on the other,
      // then three seconds for the map to come to rest.
      for (int i = 0; i < 3; ++i) finger.DragTo(middle - Vector2{0, way / 2}, middle + Vector2{0, way / 2}, 0.2f);
      Engine::Run(3);
      EXPECT_GT(std::fabs(TheMap()->View()->ScrollContentRect->LocalPosition().y - home), 900);
      LookAt(way > 0 ? "map-level-above" : "map-level-below");
      finger.Tap("MissingLevel/Arrow");
      // Just when the pointer goes, a screen hides the map.
      Engine::Run(0.4f);
      finger.Tap("SpecialTab/Button");
      Engine::Run(0.5f);
      Touch::Back();
      Engine::Run(1);
      // The way back was cut short by the other screen, yet the map has to stand at its goal and
      // not where it was hidden.
      EXPECT_NEAR(TheMap()->View()->ScrollContentRect->LocalPosition().y, home, 1);
      EXPECT_FALSE(IsInSight("MissingLevel/Arrow"));
    }
  }));
}

// From the middle of the screen.
Vector2 PlaceOf(int level) {
  auto canvas = TheMap()->View()->ContentRootRect();
  Vector3 place = canvas->ToLocal(LevelOf(level)->object->WorldPosition());
  // In screen pixels, so that the result can be added to the centre of the screen and tapped.
  return Vector2{place.x, place.y} * canvas->Get<Canvas>()->ScaleFactor();
}
// Eight drags are 7200 pixels for a way of 900, plus whatever the map rolls on. A positive way
// leads towards the first level, a negative one towards the last.
void Pull(float way) {
  auto middle = Screen::Area().Centre();
  for (int i = 0; i < 8; ++i) finger.DragTo(middle - Vector2{0, way / 2}, middle + Vector2{0, way / 2}, 0.2f);
  Engine::Run(2);
}

// However a finger pulls, the first and the last level stay in sight. An order from outside may be shorter than the way
// that the player has come: then his own last level is the end.
TEST(Map, EndsWithItsLevels) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    UIManager::Instance()->ReturnToMap();
    Pull(900);
    EXPECT_NEAR(PlaceOf(1).y, 0, 1);
  }));
  // The first round has a remote order of only four levels for a player who has come to 60; the
  // second goes to the end of the usual order.
  for (int last : {60, LevelOrder::Questions().Count()})
    EXPECT_TRUE(Game::Run([last] {
      if (last == 60) Admost::Instance().remote = {{"levels", "DragTarget,CatNap,836,ShakeInput"}};
      Models::UserModel user;
      // Levels count from 1 and the order from 0, so level 60 is entry 59. The last level is
      // opened but not passed: for 60, the list ends with 59.
      for (int level = 1; level < last; ++level)
        user.PassedLevels.push_back(Models::Level::Played(level, LevelOrder::Questions()[level - 1]));
      user.OpenedLevel = user.LevelIndex = last;
      // Remote order and saved player must both be in place before Begin, so that the game starts
      // with them.
      Preferences::SetText("PlayerPrefSavedUser", user.ToJson());
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
      // Screens may open by themselves over the map after the start, one after another, so it
      // looks three times, a second apart.
      for (int i = 0; i < 3; ++i) {
        Engine::Run(1);
        if (UIManager::CurrentState() != GuiState::None) UIManager::Instance()->ReturnToMap();
      }
      Pull(-900);
      LookAt("map-end-" + std::to_string(last));
      // Unlike level 1, the last level need not reach the middle; it is enough that it is within
      // the height of the screen.
      EXPECT_LT(std::fabs(PlaceOf(last).y), Screen::Area().height / 2);
      EXPECT_TRUE(LevelOf(last)->IsLevelOpen());
      finger.Tap("MapTop/Strip/OtherGame");
      Engine::Run(1);
      EXPECT_EQ(LinkOpener::Instance().Calls().back().arguments[0].ToText(), "https://example.com/moon-bakery");
    }));
}

// A look at an old level is no way back.
TEST(Map, KeepsThePlaceOfWhoVisitsAnOldLevel) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    UIManager::Instance()->ReturnToMap();
    ProfileManager::Instance()->Set("OpenedLevel", 4);
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    if (UIManager::CurrentState() != GuiState::None) UIManager::Instance()->ReturnToMap();
    // The panel can be left by its own button or by a tab, and neither may take the visited level
    // 2 for the player's place.
    for (auto way : {"LevelStartPanel/Root/Close", "HomeTab/Button"}) {
      finger.TapAt(Screen::Area().Centre() + PlaceOf(2));
      Engine::Run(0.5f);
      ASSERT_EQ(UIManager::CurrentState(), GuiState::LevelStart);
      EXPECT_EQ(Managers::LevelManager::CurrentLevelNo, 2);
      finger.Tap(way);
      Engine::Run(1.5f);
      EXPECT_EQ(ProfileManager::Instance()->Get<int>("LevelIndex"), 4) << way;
      EXPECT_NEAR(PlaceOf(4).y, 0, 1) << way;
    }
    // Play goes by the profile, so it starts level 4 although level 2 was looked at last.
    finger.Tap("MainScreen/Root/Play");
    Engine::Run(0.5f);
    EXPECT_EQ(Managers::LevelManager::CurrentLevelNo, 4);
  }));
}

// A copy of the profile that came late leads far on: somebody else waits there.
TEST(Map, ShowsWhoWaitsInALateProfile) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    // The update gets a changed copy, so the running profile still holds the old values until
    // InitiatePhase.
    auto copy = std::make_shared<Models::UserModel>(ProfileManager::Instance()->CurrentUser());
    copy->OpenedLevel = copy->LevelIndex = 40;
    Managers::ProfileUpdateHelper late;
    late.TriggerProfileUpdate(copy);
    late.InitiatePhase();
    // The expected face is asked for only now, after the update, so it belongs to level 40 and not
    // to the start.
    EXPECT_EQ(Find("Cursor/Pivot/Pin/Face")->Get<Image>()->sprite,
              Managers::LevelManager::NextProdigy().CharacterSprite());
  }));
}

// Nothing opens over the shop when the cursor has arrived meanwhile, and the map goes on afterwards.
TEST(Map, WaitsForWhoLooksElsewhere) {
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    Engine::Run(1);
    UIManager::Instance()->ReturnToMap();
    Managers::LevelManager::PlayLevel(1);
    Engine::Run(2);
    Managers::LevelManager::Success(0);
    EXPECT_TRUE(Game::PlayUntil([] { return UIManager::CurrentState() == GuiState::Win; }));
    UIManager::Instance()->ReturnToMap();
    Engine::Run(0.5f);
    finger.Tap("ShopTab/Button");
    // Longer than the whole advance takes, so the cursor has arrived while the shop is still open.
    Engine::Run(4);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::Shop);
    Touch::Back();
    Engine::Run(1);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::LevelStart);
    finger.Tap("LevelStartPanel/Root/Play");
    EXPECT_TRUE(Game::PlayUntil(Game::IsInLevel));
  }));
}

}  // namespace
