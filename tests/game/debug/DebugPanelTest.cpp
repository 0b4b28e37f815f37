/*
 * Drives the debug panel with taps and keys inside a running game and checks what its rows change
 * in the profile, the language, the ads and the remote values. BeginForTesters has to come first
 * in a run, because it adds the panel to the start-up table; OpenPanel and Tap then work on what
 * is on the screen. Preferences outlast a single Game::Run, which the tests with several runs rely
 * on. The Orvane test works without a game and overrides a config directly.
 */
#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/ui/InputField.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/debug/DebugOptions.hpp"
#include "game/debug/DebugPanel.hpp"
#include "game/debug/DebugValues.hpp"
#include "game/debug/Orvane.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "game/startup/StartUpTable.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Game.hpp"

using namespace PellucorGames::OrvaneModule;
using Core::Managers::ProfileManager;
using Core::Managers::RemoteConfigManager;
using Core::UI::UIManager;
using PellucorGames::Jorbitt::ModulePage;
using PellucorGames::ZandorModule::ZandorDebugger;

namespace {

void BeginForTesters() {
  auto table = StartUpTable();
  // The panel is injected after the scene through a copy of the table. A game begun with
  // Game::Begin has no such step, and there the panel stays closed.
  table.afterScene.push_back({"Debug panel", DebugPanel::Inject});
  Engine::Start(table);
  EXPECT_GE(Game::ReachMap(), 0);
  Engine::Run(1);
}

void OpenPanel(const std::string& tab = "") {
  Touch::Menu();
  Engine::Run(0.5f);
  // Without a tab the panel stays on the page it opens with.
  if (!tab.empty()) finger.Tap("DebugPanel/Sheet/Header/" + tab);
  Engine::Run(0.5f);
}

void Tap(const std::string& row) { finger.Tap("DebugPanel/Sheet/View/Rows/" + row), Engine::Run(0.2f); }

std::string Message() { return Find("DebugPanel/Sheet/Footer/Message")->Get<TextGraphic>()->text; }

TEST(DebugPanel, OpensForTestersOnly) {
  Vector2 corner{40, static_cast<float>(Screen::height) - 40};
  auto pressLong = [&] { finger.Press(corner), Engine::Run(1.7f), finger.Lift(), Engine::Run(0.3f); };
  EXPECT_TRUE(Game::Run([&] {
    // This run has no injected panel, so neither the long press, nor the menu key, nor a direct
    // call of Open may show it.
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    pressLong();
    Touch::Menu();
    Engine::Run(0.3f);
    EXPECT_FALSE(IsInSight("DebugPanel"));
    DebugPanel::Open();
    Engine::Run(0.3f);
    EXPECT_FALSE(IsInSight("DebugPanel"));
  }));
  EXPECT_TRUE(Game::Run([&] {
    BeginForTesters();
    // The same corner, but tapped briefly: only holding the finger there opens the panel.
    finger.TapAt(corner);
    EXPECT_FALSE(IsInSight("DebugPanel"));
    pressLong();
    EXPECT_TRUE(IsInSight("DebugPanel"));
    Touch::Back();
    Engine::Run(0.3f);
    EXPECT_FALSE(IsInSight("DebugPanel"));
    EXPECT_TRUE(Game::IsOnMap());
    OpenPanel();
    finger.Tap("DebugPanel/Sheet/Header/Close");
    Engine::Run(0.3f);
    EXPECT_FALSE(IsInSight("DebugPanel"));
  }));
}

TEST(DebugPanel, FingersChangeWhatThePlayerHas) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    auto profile = ProfileManager::Instance();
    int coins = profile->Get<int>("Coin");
    OpenPanel();
    LookAt("options");
    Tap("Coin/More");
    EXPECT_EQ(profile->Get<int>("Coin"), coins + 1);
    EXPECT_EQ(Message(), "Coin: " + std::to_string(coins + 1));
    Tap("Coin/Field");
    InputField::Active()->Type("500");
    InputField::Active()->Submit();
    Engine::Run(0.2f);
    // The coins of the profile are the owned quantity of this item, so a number typed in the panel
    // must be found there too.
    EXPECT_EQ(PellucorGames::TolvinkModule::Tolvink::Instance().GetOwnedQuantity("it-vornpoint"), 500);
    Tap("Coin/Field");
    // Text that is no number is refused and the 500 stays.
    InputField::Active()->Type("many");
    InputField::Active()->Submit();
    EXPECT_EQ(profile->Get<int>("Coin"), 500);
    Tap("ActiveLanguage/Less");  // from none to the last one, which the game doesn't speak
    Tap("ActiveLanguage/Field");
    InputField::Active()->Type("tr");
    InputField::Active()->Submit();
    EXPECT_EQ(PellucorGames::GlimmetModule::Glimmet::ActiveLanguageCode, "tr");
    // What can't be taken back is asked for twice.
    Tap("Buttons/OpenAllLevels");
    EXPECT_EQ(profile->Get<int>("OpenedLevel"), 1);
    // The first tap only asks. After four seconds that question has lapsed, so the second tap asks
    // anew, and the third one, soon after it, opens the levels.
    Engine::Run(4);
    Tap("Buttons/OpenAllLevels");
    EXPECT_EQ(profile->Get<int>("OpenedLevel"), 1);
    LookAt("really");
    Tap("Buttons/OpenAllLevels");
    EXPECT_GT(profile->Get<int>("OpenedLevel"), 100);
  }));
}

// Each in a run of its own game, as a tester would find it.
TEST(DebugPanel, EveryRowDoesSomething) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    auto& options = DebugOptions::Instance();
    int count = 0;
    for (auto category : {DebugOptions::TOPCATEGORY, DebugOptions::TOPCATEGORYLEVELCHEAT,
                          DebugOptions::TOPCATEGORYPROFILE, DebugOptions::OBSOLETECATEGORY})
      for (auto& row : options.Rows(category)) {
        ++count;
        // It is counted but not pressed here; ClearingEverythingIsAFreshStart taps it through the
        // panel.
        if (row.name == "ClearPlayerPrefs") continue;
        SCOPED_TRACE(row.name);
        // The row before may have started a level or opened a screen, so each row begins from the
        // free map.
        if (!Game::IsOnMap()) UIManager::Instance()->ReturnToMap(), Engine::Run(1);
        if (UIManager::CurrentState() != Core::GuiState::None) Touch::Back(), Engine::Run(1);
        // Cleared only after the way back to the map, so that the errors checked below belong to
        // this row alone.
        Log::Clear();
        if (row.press) {
          row.press();
          Engine::Run(row.name == "OpenMultiGiftBox" || row.name == "TestDynamicLevelOrder" ? 3 : 0.5f);
        } else if (auto before = row.getter(); row.setter) {
          // A bool is turned round, free text gets a fixed list, and everything else, text with
          // choices included, moves one step on.
          auto wanted = before.Is<bool>()                                 ? Value(!before.Get<bool>())
                        : before.Is<std::string>() && row.choices.empty() ? Value("CatNap,Blocks1")
                                                                          : DebugValues::Next(row, 1);
          row.setter(wanted);
          EXPECT_EQ(row.getter(), wanted);
        }
        for (auto& line : Log::Lines()) EXPECT_NE(line.severity, Severity::Error) << line.text;
      }
    // Counts the rows of all four categories, the skipped one too, and has to change along with
    // them.
    EXPECT_EQ(count, 36);
    options.SetCurrentMapIndex(99999);
    // An index beyond the last map is brought down to 4.
    EXPECT_EQ(options.CurrentMapIndex(), 4);
    Log::Clear();
    options.LogAllEcpmThresholds();
    // Each threshold has a hyphen before it, the first one too: 100, 500 and 1000 become
    // "-100-500-1000". The line breaks on both sides make sure that it is a whole line.
    EXPECT_NE(Log::Lines().back().text.find("\nBannerEcpmEventThresholds = -100-500-1000\n"), std::string::npos);
    Engine::Run(0.2f);
    LookAt("demo");
  }));
}

TEST(DebugPanel, ModulesShowTheirPages) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    OpenPanel("Modules");
    LookAt("modules");
    for (auto page : ModulePage::All) {
      EXPECT_FALSE(page->Rows().empty()) << page->Name();
      for (auto& row : page->Rows())
        if (row.setter && (!row.choices.empty() || !row.getter().Is<std::string>()))
          row.setter(DebugValues::Next(row, 1));
        else if (row.getter) row.getter();
    }
    EXPECT_GE(ModulePage::All.Count(), 13);
  }));
}

TEST(DebugPanel, AnyAdIsThreeTapsAway) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    auto& ads = ZandorDebugger::Instance();
    // Looks the row up anew for each call, so it gives the present value. A missing row gets a
    // text of its own and can't pass for an empty value.
    auto shown = [&](const std::string& row) {
      for (auto& one : ads.Rows())
        if (one.name == row) return one.getter().ToText();
      return std::string("no such row");
    };
    EXPECT_EQ(shown("InterstitialEcpmEventThresholds"), "100,500,1000");
    EXPECT_EQ(shown("RewardedVideoEcpm"), "");
    OpenPanel("Modules");
    Tap("Zandor");
    LookAt("ads");
    for (auto& row : ads.Rows())
      if (row.name == "TestTag") row.setter("tried");
    auto view = Find("DebugPanel/Sheet/View")->Get<ScrollView>();
    // The button has to be scrolled into view before a finger can reach it.
    view->CenterOn(Find("DebugPanel/Sheet/View/Rows/Buttons/RewardedVideoShow"));
    Engine::Run(0.2f);
    Tap("Buttons/RewardedVideoShow");
    EXPECT_TRUE(Game::PlayUntil(Ads::AreShowing, 3));
    Ads::Watch();
    // The tag set in the TestTag row comes back as the placement of the ad that was shown.
    EXPECT_EQ(Ads::LastPlacement(), "tried");
    Engine::Run(1);
    EXPECT_NE(shown("RewardedVideoEcpm"), "");
    LookAt("ads-shown");
  }));
}

TEST(DebugPanel, ClearingEverythingIsAFreshStart) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    DebugOptions::Instance().SetCoin(500);
    Engine::Run(1);
    OpenPanel();
    Tap("Buttons/ClearPlayerPrefs");
    // The first tap has cleared nothing yet; only the second one does.
    EXPECT_TRUE(Preferences::Has("PlayerPrefSavedUser"));
    Tap("Buttons/ClearPlayerPrefs");
  }));
  // No game is begun in this run, since starting one could save new values before the check.
  EXPECT_TRUE(Game::Run([] {
    EXPECT_FALSE(Preferences::Has("PlayerPrefSavedUser"));
    EXPECT_FALSE(Preferences::Has("Tolvink"));
  }));
}

// The first run raises the cost from 100 to 101, the second finds 101 at its start and forgets the
// override, and the third is back at 100.
TEST(DebugPanel, OverriddenValuesHoldInTheNextRun) {
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    OpenPanel("Values");
    Tap("AdmostRemoteConfig");
    LookAt("values");
    Tap("specLevelEntryCost/More");
    EXPECT_EQ(RemoteConfigManager::AdmostConfig()->specLevelEntryCost, 101);
  }));
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    EXPECT_EQ(RemoteConfigManager::AdmostConfig()->specLevelEntryCost, 101);
    OpenPanel("Values");
    // Two taps, as the first one only asks.
    for (int i = 0; i < 2; ++i) Tap("Buttons/ForgetOverrides");
  }));
  EXPECT_TRUE(Game::Run([] {
    BeginForTesters();
    EXPECT_EQ(RemoteConfigManager::AdmostConfig()->specLevelEntryCost, 100);
  }));
}

TEST(Orvane, TakesOnlyValuesThatFit) {
  AllowLog("");
  auto config = RemoteConfigManager::AdmostConfig();
  // No game is started here, so the config is registered by hand before it is overridden.
  PellucorGames::FaldrenModule::Faldren::RegisterConfig(config);
  EXPECT_TRUE(Orvane::Registry().FaldrenOverrides.empty());
  auto override = [](const std::string& field, const Value& value) {
    // Each value is also sent to a config that isn't registered, which must not keep the first one
    // from being changed.
    OrvaneUtility::OverrideConfigs({{"AdmostRemoteConfig", field, value}, {"Nobody", field, value}});
  };
  override("specLevelEntryCost", 3);
  EXPECT_EQ(config->specLevelEntryCost, 3);
  ExpectLog("specLevelEntryCost of AdmostRemoteConfig cannot be much");
  override("specLevelEntryCost", "much");
  EXPECT_EQ(config->specLevelEntryCost, 3);
  override("specLevelEntryCost", 2.0);  // of no type that is kept
  // Text leaves the number as it was and is logged, whereas a double sets it to 0. In the same way
  // an empty Value empties the text field below.
  EXPECT_EQ(config->specLevelEntryCost, 0);
  override("crossPromoGameIndex", Value());
  EXPECT_EQ(config->crossPromoGameIndex, "");
  ExpectLog("nothing of AdmostRemoteConfig does not exist.");
  override("nothing", 3);
  int listed = 0;
  // Adds one for each address with this field name, so a config listed twice would give 2.
  for (auto& address : OrvaneUtility::GetAllRemoteConfigs()) listed += address.FieldName == "specLevelEntryCost";
  EXPECT_EQ(listed, 1);
  Orvane::Registry().FaldrenOverrides = {{"A", "b", 2.5f}, {"A", "c", Value()}};
  Orvane::Save();
  // Read back through the preferences and not from the registry in memory. The float must keep its
  // type, and the entry with the empty Value must still be there.
  auto stored =
      PellucorGames::CrodleModule::Crodle::Prefs("Orvane", nullptr, false)->Get<Models::DebugRegistry>("debug");
  // It has to stop here when the count is wrong, because the next line takes the first entry.
  ASSERT_EQ(stored.FaldrenOverrides.Count(), 2);
  EXPECT_EQ(stored.FaldrenOverrides[0].Value, Value(2.5f));
}

}  // namespace
