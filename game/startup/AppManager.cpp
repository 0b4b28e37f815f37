/*
 * Starts the managers once the scene's components run, reports start-up progress to the splash,
 * and keeps the running and the previous version in the preferences. OnCreated subscribes to the
 * start-up chain's progress and end; OnStarted then counts the session and starts the managers,
 * some at once and some when the remote config, the inventory or the player's data is ready. The
 * version check waits for the player's data because it needs to know whether this is the first
 * session. When the chain ends, the subscriptions are dropped and the game is loaded.
 */
#include "game/startup/AppManager.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/debug/Orvane.hpp"
#include "game/features/FeatureManager.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/features/reminders/NotificationManager.hpp"
#include "game/features/settings/DataConsentManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "game/startup/GameInitializeManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::Managers {

FIELDS(AppManager, splash)
FIELDS(VersionTextManager, text, commitHashSizeLimit)

using PellucorGames::Startup::GameInitializeManager;
using PellucorGames::Startup::PlayerDataManager;
namespace PlayerData = PellucorGames::Startup::PlayerData;

namespace {

constexpr const char *CurrentVersionKey = "PrefCurrentVersion", *PreviousVersionKey = "PrefPreviousVersion",
                     *IsUpdatedKey = "PrefIsUpdated";

// The fold over the comma runs strictly from left to right, so the order of the template arguments
// is the order of starting.
template <class... T>
void InitializeInOrder() {
  (T::Instance()->Initialize(nullptr), ...);
}

}  // namespace

int AppManager::SessionCounter() { return PlayerData::SessionCounter(); }
// FirstSession is asked only for its check that the player's data is there; its answer is dropped.
// The flag itself is set by CheckVersioning and lives only as long as the process.
bool AppManager::IsFirstInstall() { return PlayerData::FirstSession(), isFirstInstall; }
bool AppManager::IsFirstSession() { return PlayerData::FirstSession(); }
bool AppManager::IsOnline() { return PellucorGames::Jorbitt::InternetConnectionManager::IsReachable(); }
// This is the stored version. After an update it is still the old one until CheckVersioning has
// run; AppInfo::Version is the one that runs.
std::string AppManager::CurrentVersion() { return Preferences::GetText(CurrentVersionKey); }
std::string AppManager::PreviousVersion() { return Preferences::GetText(PreviousVersionKey); }
bool AppManager::IsUpdated() { return Utility::PrefsExt::GetBool(IsUpdatedKey); }

void AppManager::OnCreated() {
  GameInitializeManager::InitializationProgressChanged.Add(this, &AppManager::OnInitializationProgressChanged);
  GameInitializeManager::InitializationFinished.Add(this, &AppManager::OnInitializationFinished);
  PellucorGames::OrvaneModule::Orvane::Instance().Initialize();
}

void AppManager::OnStarted() {
  if (splash) splash->SetVersionInfo("v" + AppInfo::Version());
  Initialize();
}

void AppManager::Initialize() {
  // Counted before any manager starts, so that each of them finds this session already included.
  PlayerData::CountSession();
  InitializeInOrder<RemoteConfigManager>();
  // The callback is static and needs no living component, unlike the version check below.
  RemoteConfigManager::Instance()->NowAndWhenReady(OnRemoteConfigReady);
  PellucorGames::TolvinkModule::Tolvink::Instance().WhenReady([](InitializationResult result) {
    // Without an inventory the counts stand still, but the player still plays.
    if (result != InitializationResult::Initialized) LogOf("AppManager").Error("The inventory could not be started.");
    InitializeInOrder<ProfileManager>();
  });
  // The player's data may become ready after this component is gone; the Ref is then empty and the
  // check is left out.
  PlayerDataManager::Instance().WhenReady([self = Ref<AppManager>(this)](InitializationResult) {
    if (self) self->CheckVersioning(self->oldVersion);
  });
  // A fault ends the row: later ones build on earlier ones.
  InitializeInOrder<LevelManager, AudioManager, NotificationManager, LocalizationManager, DataConsentManager,
                    RateManager, FeatureManager, AnalyticsManager, AdsManager>();
}

void AppManager::OnRemoteConfigReady() {
  InitializeInOrder<CrossPromoManager>();
  // Without a config, or with the building part switched off, neither building manager is started.
  // The currency manager goes first of the two.
  auto config = RemoteConfigManager::AdmostConfig();
  if (!config || !config->isBuildingMetaEnabled) return;
  BuildingMetaCurrencyManager::Instance()->Initialize();
  BuildingMetaManager::Instance()->Initialize(RemoteConfigManager::LevelConfig()->buildingMetaStartLevel);
}

// The argument is filled with the version that ran before; Initialize passes the member
// oldVersion.
void AppManager::CheckVersioning(std::string& before) {
  auto current = CurrentVersion();
  // An unchanged version leaves the stored flag alone, so IsUpdated keeps its answer through later
  // sessions of the same version.
  if (current == AppInfo::Version()) {
    before = PreviousVersion();
  } else {
    // With "1.2" stored and "1.3" running, "1.2" becomes the previous version and IsUpdated turns
    // true. In a first session the version changes as well, but that counts as an install and not
    // as an update.
    bool isFirst = PlayerData::FirstSession();
    Utility::PrefsExt::SetBool(IsUpdatedKey, !isFirst);
    isFirstInstall |= isFirst;
    // The old text was read into a local before, so it is still at hand when the current key is
    // overwritten.
    Preferences::SetText(PreviousVersionKey, current);
    Preferences::SetText(CurrentVersionKey, AppInfo::Version());
    before = current;
  }
  LogOf(object).Info("Current version is \"" + AppInfo::Version() + "\" and previous version is \"" + before + "\"");
}

void AppManager::OnInitializationProgressChanged(float progress) {
  // The cast cuts off, so 0.459 gives 45. Equal or lower values are dropped, which keeps the
  // splash from moving back and the log to one line per percent; 0 is never told.
  int percent = static_cast<int>(progress * 100);
  if (percent <= lastPercentile) return;
  lastPercentile = percent;
  if (splash) splash->UpdateProgress(progress);
  LogOf(object).InfoFormat("{0}%", percent);
}

void AppManager::OnInitializationFinished() {
  Unsubscribe();
  GameInitializeManager::Instance()->LoadGame();
}
// Needed for a component that goes before the chain has ended; otherwise the static events would
// keep calling it.
void AppManager::OnDestroyed() { Unsubscribe(); }
void AppManager::Unsubscribe() {
  GameInitializeManager::InitializationProgressChanged.RemoveAll(this);
  GameInitializeManager::InitializationFinished.RemoveAll(this);
}

void VersionTextManager::OnValidate() {
  if (!text) text = object->Get<TextGraphic>();
}
// Without a commit hash the label stays at the plain version; with one it reads like
// "v1.4-abcdef1", cut to commitHashSizeLimit characters.
void VersionTextManager::OnCreated() {
  if (!text) return;
  text->text = "v" + AppInfo::Version();
  auto hash = Assets::Load<TextFile>("commit_hash");
  if (hash) text->text += "-" + Cut(hash->text, 0, commitHashSizeLimit);
}

}  // namespace Core::Managers
