/*
 * Builds up the places of the village by finger and checks what it costs, what is stored and what
 * the player sees and hears. A building takes three steps, each paid in hammers at the price of
 * its place, so a place with five buildings is done after 15 steps. Hammers and progress are set
 * through the managers, while the steps under test are paid by taps in the opened place. Tests
 * with a second OnMap look at what the next start of the game finds in the store.
 */
#include "engine/sound/SoundSource.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/SentEvents.hpp"

using namespace Core;
using namespace Core::UI;
using namespace Core::Managers::BuildingMetaProgressData;
using Core::Managers::ProfileManager;
using Hammers = Core::Managers::BuildingMetaCurrencyManager;

namespace {

constexpr int Places = 4;
// The position in a row is also the task number within the place: Fountain is task 3 of place 0,
// and the last name is the last task. Tests rely on this order when they set progress directly.
const char* const Buildings[Places][5] = {{"Bakery", "Windmill", "ClockTower", "Fountain", "Greenhouse"},
                                          {"Lighthouse", "DuckCarousel", "IceStall", "FerrisWheel", "Ship"},
                                          {"Igloo", "CableCar", "Cocoa", "SledgeRun", "Snowman"},
                                          {"Observatory", "CheeseMine", "NightLight", "BubblePool", "RocketBus"}};

// Hammers for one step, so the first place costs 15 * 2 = 30 in all.
constexpr int Costs[Places] = {2, 5, 8, 10};

void OnMap(std::function<void()> play) {
  EXPECT_TRUE(Game::Run([&] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    play();
  }));
}
void OpenPlace() {
  UIManager::Instance()->SetGuiState(GuiState::BuildingMeta);
  Engine::Run(0.6f);
}
void Build(const std::string& building) { finger.Tap(building + "/Button/Face"); }

TEST(Building, LeadsThroughAllPlaces) {
  OnMap([] {
    // Exactly enough for everything, 375 hammers. The balance is read afterwards, so hammers from
    // before don't disturb the sums.
    Hammers::AddCurrency(15 * (2 + 5 + 8 + 10));
    int left = Hammers::CurrencyAmount();
    OpenPlace();
    LookAt("village-0");
    for (int place = 0; place < Places; ++place) {
      EXPECT_EQ(CurrentMapIndex(), place);
      for (int step = 1; step <= 3; ++step) {
        // Several at a time, and each only once.
        for (auto building : Buildings[place]) Build(building), Build(building);
        EXPECT_EQ(GetMetaMapProgress(place), 5 * step);
        if (step == 3) Engine::Run(0.7f), LookAt(Format("place-{0}-growing", place));
        Engine::Run(2);
        LookAt(Format("place-{0}-{1}", place, step));
      }
      // The expected balance goes down in the same line: by 30, 75, 120 and 150. gtest evaluates
      // the argument once, so nothing is taken off twice.
      EXPECT_EQ(Hammers::CurrencyAmount(), left -= 15 * Costs[place]);
      EXPECT_TRUE(GetMapCompleted(place));
      if (place < Places - 1) finger.Tap("NextPlaceButton"), Engine::Run(1);
    }
    finger.Tap("ComingSoon");
    Engine::Run(1);
    EXPECT_NE(UIManager::CurrentState(), GuiState::BuildingMeta);
  });
  // There is nothing new at the next start either.
  OnMap([] {
    OpenPlace();
    Engine::Run(0.5f);
    finger.Tap("ComingSoon");
  });
}

TEST(Building, PraisesEachBuildingAndOnceTheWholePlace) {
  auto hears = [](const std::string& clip) {
    auto sources = FindAll<SoundSource>();
    return std::any_of(sources.begin(), sources.end(),
                       [&](auto& source) { return source->IsPlaying() && source->clip->name == clip; });
  };
  auto says = [](const char* key) {
    return Find("Speech/Text")->Get<TextGraphic>()->text == Core::Managers::LocalizationManager::Get(key, "");
  };
  OnMap([&] {
    Hammers::AddCurrency(30);
    OpenPlace();
    Engine::Run(1);
    EXPECT_TRUE(hears("MusicVillage"));
    for (auto building : Buildings[0]) {
      for (int step = 0; step < 3; ++step) Build(building), Engine::Run(1.5f);
      // Comparing with a std::string compares the letters, where two char pointers would compare
      // addresses. Greenhouse is built last, so the sound for the whole place belongs to it alone.
      EXPECT_EQ(hears("BuildingAreaCompleted"), building == std::string("Greenhouse")) << building;
      EXPECT_TRUE(says(Format("Building{0}Done", building).c_str())) << building;
    }
    Engine::Run(4);
    EXPECT_TRUE(says("BuildingVillageDone"));
    Touch::Back();
    Engine::Run(5);
    EXPECT_FALSE(hears("MusicVillage"));
  });
}

TEST(Building, ADotTellsWhenTheNextStepCanBePaid) {
  OnMap([] {
    auto hasDot = [] { return IsInSight("Village/Dot"); };
    // All but one step is there.
    auto finish = [](const char* building) {
      // The comparison counts as 1 for the last task, which thus stays one step short. The
      // building passed in must therefore be the last of its row, or the tap would not finish the
      // place.
      for (int task = 0; task < TasksOfMap; ++task)
        SetTaskProgress(CurrentMapIndex(), task, StepsOfTask - (task == TasksOfMap - 1));
      OpenPlace();
      Build(building);
      Engine::Run(2.5f);
    };
    auto leave = [] {
      Touch::Back();
      Engine::Run(1);
    };
    ProfileManager::Instance()->Set("OpenedLevel", 5);
    // Four hammers: the last step takes 2, and the 2 that are left don't pay for a step at 5 in
    // the next place.
    Hammers::SetCurrency(2 * Costs[0]);
    EXPECT_TRUE(hasDot());
    finish("Greenhouse");
    finger.Tap("NextPlaceButton");
    Engine::Run(2);
    leave();
    EXPECT_FALSE(hasDot()) << "the next place costs more";
    // Ends the row of places after the second. Of ten hammers the Ship takes 5, and the other 5
    // would still pay for a step, so the dot can only be gone because nothing is left to build.
    Core::Managers::BuildingMetaManager::Instance()->MapData->MapOrder.Remove(2);
    Hammers::SetCurrency(2 * Costs[1]);
    EXPECT_TRUE(hasDot());
    finish("Ship");
    leave();
    EXPECT_FALSE(hasDot()) << "all is built";
  });
}

TEST(Building, KeepsWhatIsPaid) {
  OnMap([] {
    // Two steps at 2 hammers, both for the Fountain. Each is followed at once by leaving, first
    // the page and then the game, so progress and payment must be stored with the tap.
    Hammers::AddCurrency(4);
    OpenPlace();
    Build("Fountain");
    Touch::Back();
    Engine::Run(1);
    EXPECT_NE(UIManager::CurrentState(), GuiState::BuildingMeta);
    OpenPlace();
    EXPECT_TRUE(Find("Fountain/Half"));
    Build("Fountain");
    // The player leaves while the dust still flies.
  });
  OnMap([] {
    EXPECT_EQ(GetTaskProgress(0, 3), 2);
    EXPECT_EQ(Hammers::CurrencyAmount(), 0);
    OpenPlace();
    EXPECT_TRUE(Find("Fountain/Painted"));
    Build("Bakery");
    Engine::Run(0.6f);
    LookAt("no-hammers");
    // Nothing is built without hammers: the 2 are the Fountain's steps. Back then closes the panel
    // about missing hammers and not the whole village.
    EXPECT_EQ(GetMetaMapProgress(0), 2);
    Touch::Back();
    Engine::Run(0.5f);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::BuildingMeta);
    Build("Bakery");
    Engine::Run(0.6f);
    finger.Tap("TokensPanel/PlayButton");
    EXPECT_TRUE(Game::PlayUntil(Game::IsInLevel));
  });
}

TEST(Building, IsCountedThoughThePlayerLeavesAtOnce) {
  OnMap([] {
    SetTaskProgress(0, 3, StepsOfTask - 1);
    Hammers::AddCurrency(2);
    OpenPlace();
    // Set up before the tap, so that nothing sent by it can be missed.
    SentEvents sent;
    Build("Fountain");
    Touch::Back();
    Engine::Run(3);
    EXPECT_TRUE(sent.lines.Contains("FirebaseAnalytics buildingMeta_built BuildingCount=3"));
  });
}

TEST(Building, StaysWhereItIsWhenTheNextPlaceIsMissing) {
  AllowLog("MetaMap_0008 not found");
  OnMap([] {
    auto data = Core::Managers::BuildingMetaManager::Instance()->MapData;
    // Puts a place with the number 7 next, for which there is no map. The message allowed above
    // names it 0008, as the names count from one.
    data->MapOrder.Set(1, 7);
    data->MetaMapInformations.Set(7, {.Name = "BuildingHarbour", .MapReady = true});
    for (int task = 0; task < TasksOfMap; ++task) SetTaskProgress(0, task, StepsOfTask);
    OpenPlace();
    Engine::Run(0.5f);
    finger.Tap("NextPlaceButton");
    Engine::Run(1.5f);
    // The failed change must leave the finished first place standing, and it must still be
    // possible to get out of it.
    EXPECT_EQ(CurrentMapIndex(), 0);
    EXPECT_TRUE(Find("ClockTower/Splendid"));
    finger.Tap("ComingSoon");
    Engine::Run(1);
    EXPECT_NE(UIManager::CurrentState(), GuiState::BuildingMeta);
  });
}

}  // namespace
