/*
 * Turns a table of marked members into rows for testers and carries out what those rows and
 * buttons do. Rows walks the table by reflection and wraps each entry of the wanted category in
 * callbacks that read, write or call the one shared instance. Some values, such as the chosen
 * language and the level number, live in that object; others pass straight through to the profile,
 * the inventory, the saved preferences or the managers.
 */
#include "game/debug/DebugOptions.hpp"

#include "engine/app/App.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/scene/Scene.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/debug/DynamicLevelOrderTestRunner.hpp"
#include "game/features/reminders/NotificationManager.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/RewardAnimationController.hpp"

using namespace Core::Managers;
using Core::GuiState;
using Core::UI::UIManager;
using Core::Utility::DateTimeExt::Convert;
using Core::Utility::DateTimeExt::TryParseDateTime;
using PellucorGames::GlimmetModule::Glimmet;
using PellucorGames::Jorbitt::DebugRow;
using PellucorGames::TolvinkModule::Tolvink;

ENUMERATION(DebugOptions::LanguageCode, None, ar, zh_Hans, zh_HK, nl, en, fr, de, el, he, hi, hu, id, it, ja, ko, ms,
            pl, pt, ro, ru, es, tr, ur, vi)

namespace {

// Values are already stored under these keys, so renaming one would lose them. The last two belong
// to the profile, the others to the saved preferences.
constexpr const char *TestLevelsActiveKey = "PlayerPrefsDebugIsTestLevelsActive",
                     *TestLevelsKey = "PlayerPrefsDebugTestLevels", *RevenueKey = "PlayerPrefsCPMCumulative",
                     *RewardTimeKey = "LastRewardTime", *DailyRewardKey = "LastDailyReward";
constexpr float SecondsToReachTheMap = 2;

// Marks of the table.
struct In {
  // Rows compares it as text, so constants with equal text, such as OBSOLETECATEGORY and
  // BUILDING_META_CATEGORY, share one page.
  const char* category;
};
// Only CumulativeAdRevenue bears this mark, with steps of 0.01 from 0 to 100.
struct Range {
  double step, low, high;
};
// Holds no data: its presence alone makes Rows set asksFirst. It stands on operations that are
// hard to take back, such as ClearPlayerPrefs.
struct AsksFirst {};
// Stands on PlayLevel, DemoReward and OpenMultiGiftBox, which bring up a level or a popup.
struct ClosesPanel {};

Ref<PellucorGames::GameUtilities::Models::LevelRemoteConfig> Levels() { return RemoteConfigManager::LevelConfig(); }

}  // namespace

// clang-format off: a row for each
FIELDS(DebugOptions, PROPERTY(Skip, In{TOPCATEGORYPROFILE}), PROPERTY(Hint, In{TOPCATEGORYPROFILE}),
       PROPERTY(Coin, In{TOPCATEGORYPROFILE}), PROPERTY(LuckyWheel, In{TOPCATEGORYPROFILE}),
       (SetLastDailyInPastBy24, In{TOPCATEGORYPROFILE}), PROPERTY(ActiveLanguage, In{TOPCATEGORY}),
       PROPERTY(TestECPMValue, In{TOPCATEGORY}), (UsedEcpmValue, In{TOPCATEGORY}), (LastEcpmValue, In{TOPCATEGORY}),
       PROPERTY(CumulativeAdRevenue, In{TOPCATEGORY}, Range(0.01, 0, 100)), (TriggerEcpmDataObtained, In{TOPCATEGORY}),
       (ClearPlayerPrefs, In{TOPCATEGORY}, AsksFirst()), (SendLocalNotifications, In{TOPCATEGORY}),
       PROPERTY(TestLevelsActive, In{TOPCATEGORYLEVELCHEAT}), PROPERTY(TestLevels, In{TOPCATEGORYLEVELCHEAT}),
       PROPERTY(ClearAfter, In{TOPCATEGORYLEVELCHEAT}), (ClearAllLevels, In{TOPCATEGORYLEVELCHEAT}, AsksFirst()),
       (ClearBonusProgress, In{TOPCATEGORYLEVELCHEAT}, AsksFirst()),
       (OpenAllLevels, In{TOPCATEGORYLEVELCHEAT}, AsksFirst()),
       (TestDynamicLevelOrder, In{TOPCATEGORYLEVELCHEAT}, AsksFirst()), PROPERTY(DailyReward, In{OBSOLETECATEGORY}),
       (LastDailyTime, In{OBSOLETECATEGORY}), PROPERTY(EnableDemoCanvas, In{OBSOLETECATEGORY}),
       PROPERTY(MetaCurrency, In{BUILDING_META_CATEGORY}), PROPERTY(CurrentMapIndex, In{BUILDING_META_CATEGORY}),
       (AdvanceMetaMap, In{BUILDING_META_CATEGORY}, AsksFirst()), (Level, In{OBSOLETECATEGORY}),
       (PlayLevel, In{OBSOLETECATEGORY}, ClosesPanel()), (OnLevelStart, In{OBSOLETECATEGORY}),
       (OnLevelComplete, In{OBSOLETECATEGORY}), (OnLevelHint, In{OBSOLETECATEGORY}),
       (OnLevelSkip, In{OBSOLETECATEGORY}), (DemoReward, In{OBSOLETECATEGORY}, ClosesPanel()),
       (LogAllEcpmThresholds, In{OBSOLETECATEGORY}), (OpenMultiGiftBox, In{OBSOLETECATEGORY}, ClosesPanel()),
       (ClearTraumaTestProgress, In{TRAUMA_TEST_CATEGORY}, AsksFirst()))
// clang-format on

DebugOptions& DebugOptions::Instance() {
  // Made on the first call and kept until the program ends, which the row callbacks rely on, as
  // they hold a bare pointer to it.
  static const auto instance = New<DebugOptions>();
  return *instance;
}

// Keeps the order of the table and skips entries without an In mark or of another category. An
// operation gets press, an enum gets choices and is handled by name, anything else is read and
// written as it is. The callbacks hold a reference to the table entry, so the entries must outlive
// the rows.
List<DebugRow> DebugOptions::Rows(const std::string& category) {
  List<DebugRow> rows;
  for (auto& member : Fields(*this)) {
    auto place = member.Mark<In>();
    if (!place || place->category != category) continue;
    DebugRow row{member.name, nullptr, nullptr, nullptr};
    if (member.role == Role::Operation) {
      row.press = [this, &member] { member.call(static_cast<Thing*>(this), nullptr); };
    } else if (member.type->kind == Kind::Enum) {
      for (auto& choice : member.type->FindTable()->members) row.choices.push_back(choice.name);
      // Reads an int32_t, the underlying type LanguageCode declares; an enum of another width
      // would not fit here.
      row.getter = [this, &member] { return EnumName(*member.type, Read(*this, member).Get<int32_t>()); };
      // The way back from name to number: "zh_Hans" is written as 2. A name that cannot be parsed
      // changes nothing.
      row.setter = [this, &member](const Value& name) {
        int64_t number = 0;
        if (ParseEnum(*member.type, name.Get<std::string>(), number))
          Write(*this, member, static_cast<int32_t>(number));
      };
    } else {
      row.getter = [this, &member] { return Read(*this, member); };
      // A property without a set function gets no setter, so its row can only be read.
      if (member.set || member.role == Role::Field)
        row.setter = [this, &member](const Value& value) { Write(*this, member, value); };
    }
    if (auto range = member.Mark<Range>()) row.step = range->step, row.low = range->low, row.high = range->high;
    row.asksFirst = member.Mark<AsksFirst>() != nullptr;
    row.closesPanel = member.Mark<ClosesPanel>() != nullptr;
    rows.push_back(row);
  }
  return rows;
}

template <class T>
void DebugOptions::LogChange(const char* name, const T& value) {
  LogOf("DebugOptions").InfoFormat("[Debug] {0} value changed to {1}", std::string(name), value);
}

// The player.

int DebugOptions::Skip() const { return ProfileManager::Instance()->Get<int>("Skip"); }
int DebugOptions::Hint() const { return ProfileManager::Instance()->Get<int>("Hint"); }
int DebugOptions::Coin() const { return ProfileManager::Instance()->Get<int>("Coin"); }
int DebugOptions::LuckyWheel() const { return ProfileManager::Instance()->Get<int>("LuckyWheel"); }
void DebugOptions::SetSkip(int value) {
  Tolvink::Instance().SetOwnedQuantity("it-skip", value), LogChange("Skip", value);
}
void DebugOptions::SetHint(int value) {
  Tolvink::Instance().SetOwnedQuantity("it-hint", value), LogChange("Hint", value);
}
// The profile key read by Coin and the item id written here differ, so a change to one must be
// matched in the other.
void DebugOptions::SetCoin(int value) {
  Tolvink::Instance().SetOwnedQuantity("it-vornpoint", value);
  LogChange("Coin", value);
}
void DebugOptions::SetLuckyWheel(int value) {
  Tolvink::Instance().SetOwnedQuantity("it-luckywheel", value);
  LogChange("LuckyWheel", value);
}

// Goes back from the stored time and not from now, so two presses move it 48 hours. Only when the
// stored text cannot be parsed does it count from the present.
void DebugOptions::SetLastDailyInPastBy24() {
  Date time;
  if (!TryParseDateTime(LastDailyTime(), time)) time = GameManager::Now();
  ProfileManager::Instance()->Set(RewardTimeKey, Convert(time - TimeSpan::FromHours(24)));
}

int DebugOptions::DailyReward() const { return ProfileManager::Instance()->Get<int>(DailyRewardKey); }
void DebugOptions::SetDailyReward(int value) {
  ProfileManager::Instance()->Set(DailyRewardKey, value);
  LogChange("DailyReward", value);
}
std::string DebugOptions::LastDailyTime() const { return ProfileManager::Instance()->Get<std::string>(RewardTimeKey); }

// Language, notifications, ads.

void DebugOptions::SetActiveLanguage(LanguageCode value) {
  // The row shows this field, which starts as None and is not read from Glimmet, so it may differ
  // from the active language until one is chosen here.
  _activeLanguage = value;
  auto code = EnumName(value);
  // Enum names cannot hold a hyphen, so zh_Hans becomes zh-Hans and zh_HK becomes zh-HK. The other
  // codes have no underscore.
  if (code.starts_with("zh")) code = Replaced(code, "_", "-");
  if (code != Glimmet::ActiveLanguageCode) Glimmet::ChangeLanguageByCode(code);
}

void DebugOptions::SendLocalNotifications() { NotificationManager::Instance()->TestLocalNotifications(); }

float DebugOptions::CumulativeAdRevenue() const { return Preferences::GetFloat(RevenueKey); }
void DebugOptions::SetCumulativeAdRevenue(float value) {
  Preferences::SetFloat(RevenueKey, value);
  Preferences::Save();
}
// The cast cuts off any fraction: 12.9 would show as 12. LastEcpmValue does the same.
int DebugOptions::UsedEcpmValue() const {
  return static_cast<int>(AdsManager::Instance()->EcpmValueUsedInSegmentation());
}
int DebugOptions::LastEcpmValue() const {
  return static_cast<int>(AdsManager::Instance()->LastAcquiredInterstitialEcpm());
}
// Sends the number from the TestECPMValue row, 1 unless changed. Only listeners of the event see
// it; nothing is written to AdsManager here.
void DebugOptions::TriggerEcpmDataObtained() { LastEcpmDataSimulationTriggered.RaiseGuarded(_ecpmValue); }

void DebugOptions::LogAllEcpmThresholds() {
  auto& config = PellucorGames::ZandorModule::Zandor::Settings();
  // Fields are found by name at run time, so the compiler will not notice when one is renamed in
  // the settings and not in the lists below.
  auto read = [&](const char* field) { return Read(config, FieldOf(config, field)); };
  List<std::string> lines;
  for (auto field :
       {"SendEcpmEventsToAdjust", "SendAdRevenueEventsToAdjust", "SendCumulativeRevenueEventsToAdjust",
        "SendEcpmEventsToFirebase", "SendAdRevenueEventsToFirebase", "SendCumulativeRevenueEventsToFirebase"})
    lines.push_back(Format("{0} = {1}", std::string(field), read(field)));
  for (auto field : {"BannerEcpmEventThresholds", "InterstitialEcpmEventThresholds", "RewardedVideoEcpmEventThresholds",
                     "BannerCumulativeRevenueEventThresholds", "InterstitialCumulativeRevenueEventThresholds",
                     "RewardedVideoCumulativeRevenueEventThresholds"}) {
    // Each number follows a hyphen, so thresholds 5 and 10 end the line with "= -5-10". The
    // hyphens are separators, not minus signs.
    auto& line = lines.emplace_back(std::string(field) + " = ");
    for (int threshold : read(field).Get<List<int>>()) line += "-" + std::to_string(threshold);
  }
  LogOf(*this).Info("Zandor Logs: " + Join(lines, "\n"));
}

// The order matters: the deletion must come before the save, so that the empty state is what is
// kept. Quitting then ends the managers that may still hold old values in memory.
void DebugOptions::ClearPlayerPrefs() {
  Preferences::DeleteAll();
  Preferences::Seal();  // those who save at the end would bring it all back
  Preferences::Save();
  App::Quit();
}

// Levels.

bool DebugOptions::TestLevelsActive() const {
  // Reading also writes: the saved flag is assigned to the level config and then returned, so
  // merely showing the row brings the config in line with the preference.
  return Levels()->IsBackupLevelsActive = Core::Utility::PrefsExt::GetBool(TestLevelsActiveKey);
}
void DebugOptions::SetTestLevelsActive(bool value) {
  Core::Utility::PrefsExt::SetBool(TestLevelsActiveKey, value);
  Levels()->IsBackupLevelsActive = value;
  LogChange("TestLevelsActive", value);
}
std::string DebugOptions::TestLevels() const { return Preferences::GetText(TestLevelsKey); }
void DebugOptions::SetTestLevels(const std::string& value) {
  Preferences::SetText(TestLevelsKey, value);
  // Is given no text, so the new one is stored before it runs.
  Levels()->InitializeTestLevels();
  LogChange("TestLevels", value);
}
void DebugOptions::SetClearAfter(int value) { _clearAfter = value, LogChange("ClearAfter", value); }
// Passes the number from the ClearAfter row, 1 unless changed, so that row has to be set first.
void DebugOptions::ClearAllLevels() { ProfileManager::Instance()->ClearLevels(_clearAfter); }
void DebugOptions::ClearBonusProgress() { ProfileManager::Instance()->ClearBonusProgress(); }
void DebugOptions::OpenAllLevels() { ProfileManager::Instance()->OpenAllLevels(); }
void DebugOptions::TestDynamicLevelOrder() { Core::DebugTools::DynamicLevelOrderTestRunner::Begin(); }

// Plays the number in the Level row, which is 0 until a tester changes it.
void DebugOptions::PlayLevel() { LevelManager::PlayLevel(Level, true); }
// This and the next three only report the event for Level to AnalyticsManager; no level is started
// or changed here.
void DebugOptions::OnLevelStart() { AnalyticsManager::OnLevelStart(Level); }
void DebugOptions::OnLevelComplete() { AnalyticsManager::OnLevelComplete(Level); }
void DebugOptions::OnLevelHint() { AnalyticsManager::OnLevelHint(Level); }
void DebugOptions::OnLevelSkip() { AnalyticsManager::OnLevelSkip(Level); }

void DebugOptions::ClearTraumaTestProgress() { Core::TraumaTestData::ClearProgress(); }

// The place that is being built.

int DebugOptions::MetaCurrency() const { return Tolvink::Instance().GetOwnedQuantity("it-meta-token"); }
void DebugOptions::SetMetaCurrency(int value) { Tolvink::Instance().SetOwnedQuantity("it-meta-token", value); }
// Shown from 1 but stored from 0, so the setter has to take the 1 off again.
int DebugOptions::CurrentMapIndex() const { return BuildingMetaProgressData::CurrentMapIndex() + 1; }
void DebugOptions::SetCurrentMapIndex(int value) {
  int count = BuildingMetaManager::Instance()->MapData->MapOrder.Count();  // no other could ever be shown
  // With 5 maps, 9 is held to 5 and stored as 4, and 0 is raised to 1 and stored as 0. There must
  // be at least one map, since std::clamp is undefined when its upper bound is below the lower.
  BuildingMetaProgressData::SetCurrentMapIndex(std::clamp(value, 1, count) - 1);
}
// Only raises the event; the map index is not touched here, so the advance is up to the listeners.
void DebugOptions::AdvanceMetaMap() { BuildingMetaManager::Instance()->CompletionAsked.Raise(); }

// Screens.

bool DebugOptions::EnableDemoCanvas() const { return demoCanvas && demoCanvas->IsActive(); }
void DebugOptions::SetEnableDemoCanvas(bool value) {
  // The first call makes the canvas, even when it is to be switched off, and later calls reuse it.
  // It must survive scene changes, because this object keeps pointing to it.
  if (!demoCanvas) {
    demoCanvas = Copy(Assets::Load<SceneObject>("Wexmoor/DemoCanvas"), nullptr);
    Scenes::KeepAcrossScenes(demoCanvas);
  }
  demoCanvas->SetActive(value);
  LogChange("EnableDemoCanvas", value);
}

void DebugOptions::DemoReward() {
  auto opened = UIManager::Instance()->SetGuiState(GuiState::RewardAnimation);
  // The cast gives null when the opened screen is of another type, and then no reward of 100 is
  // set up.
  if (auto animation = opened.As<Core::UI::RewardAnimationController>()) animation->Initialize(100);
}

void DebugOptions::OpenMultiGiftBox() {
  // The button closes the panel, and the state is checked only when the two seconds are over, not
  // at the press. The lambda captures nothing, which goes with NoOwner: it needs no object that
  // could vanish meanwhile.
  Later(NoOwner, SecondsToReachTheMap, [] {
    if (UIManager::CurrentHeadState() != Core::HeadGuiState::Main || UIManager::CurrentState() != GuiState::None)
      return LogOf("DebugOptions").Error("Must be at Map with no other popup");
    UIManager::Instance()->SetGuiState(GuiState::MultiGiftBox);
  });
}
