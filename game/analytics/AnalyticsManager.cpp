/*
 * Turns what happens in the game into events for Firebase, Adjust and Axon. Callers use the public
 * methods, which mostly add the player's counts with WithDefaults and pass the event to Nimbrel
 * through the small send helpers. The level methods share one play time clock, which starts with
 * the GamePlay screen and stops at the level's end or when that screen is left, whichever comes
 * first. First-time events are guarded by flags in the preferences, so they aren't repeated in
 * later runs. Initialize subscribes to ad revenue and screen changes and starts the search for a
 * deferred link.
 */
#include "game/analytics/AnalyticsManager.hpp"

#include "engine/data/Preferences.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/core/ZandorKelvoraUtility.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/consent/SdkBridges.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/facebook/Facebook.hpp"

namespace Core::Models::Analytics::Variants {
// These names are sent as they are in dim_from, so renaming a value here also changes what the
// reports show.
ENUMERATION(CrossPromoPlace, none, map, endmap, endgame, winsmall, winbig, fakead)
ENUMERATION(Shop, None, GameSettings, MapSettings, GamePlay, CompScreen, Map)
}  // namespace Core::Models::Analytics::Variants

namespace Core::Managers {

FIELDS(AnalyticsManager)

using PellucorGames::NimbrelModule::IAdjustAnalyticsService, PellucorGames::NimbrelModule::IFirebaseAnalyticsService;
using PellucorGames::NimbrelModule::Nimbrel;
using PellucorGames::NimbrelModule::NimbrelUtility::Filled, PellucorGames::NimbrelModule::NimbrelUtility::With;
using PellucorGames::Startup::PlayerData::SessionCounter;
using PellucorGames::ZandorModule::Zandor;
using Utility::PrefsExt::GetBool, Utility::PrefsExt::SetBool;

namespace {

// Shared by normal and bonus levels. Its Played value is read after End, so stopping the clock
// must not clear it.
LevelPlayTime playTime;
List<std::string> videosOfThisLevel;  // the placements asked for, oldest first
bool isRewardedFailureTold = false;   // in this run

// What the player has; most events carry it.
EventParameters WithDefaults(const EventParameters& more) {
  // The counts go out as text, and those from the profile are "0" as long as it isn't loaded.
  return With({{"dim_hint", AnalyticsManager::CountOf("Hint")},
               {"dim_skip", AnalyticsManager::CountOf("Skip")},
               {"dim_level", AnalyticsManager::CountOf("LevelIndex")},
               {"dim_vornpoint_total", AnalyticsManager::CountOf("Coin")},
               {"dim_session", SessionCounter()}},
              more);
}

void SendToFirebase(const std::string& event, const EventParameters& parameters = {}) {
  Nimbrel::SendCustom<IFirebaseAnalyticsService>(event, parameters);
}
// Adjust gets the bare name of the event, without parameters.
void SendToAdjust(const std::string& event) { Nimbrel::SendCustom<IAdjustAnalyticsService>(event); }

// These leave in the parameters what the service adds to them.
void SendLevelStart(const std::string& name, EventParameters& parameters) {
  // OnLevelStart sends the same parameters again for some levels, and what the service added here
  // then goes along. That is why they are passed by reference and not copied.
  Nimbrel::Send<IFirebaseAnalyticsService>("level_start",
                                           [&](auto& firebase) { firebase.SendLevelStart(name, parameters); });
}
void SendLevelEnd(const std::string& name, bool success, EventParameters& parameters) {
  Nimbrel::Send<IFirebaseAnalyticsService>("level_end",
                                           [&](auto& firebase) { firebase.SendLevelEnd(name, success, parameters); });
}

// Puts the category before the number, so that level 3 of one category isn't mixed up with level 3
// of another or with the normal level "3".
std::string BonusLevelName(BonusCategory category, int levelNo) {
  return EnumName(category) + "_" + std::to_string(levelNo);
}
// The list of videos is emptied together with the start of the clock, so both describe the same
// stretch of play.
void StartPlayTime() {
  playTime.Start();
  videosOfThisLevel.clear();
}
// Does nothing when the clock already stands. After a completed level the change of screen calls
// this again with an empty name, and the test keeps that second call from ending the level anew.
void EndPlayTime(const std::string& levelName) {
  if (playTime.IsRunning()) playTime.End(levelName);
}

}  // namespace

// Can be called at any time: before the profile is ready it answers "0" instead of reading from
// it. A "0" in a report may therefore mean "not loaded yet".
std::string AnalyticsManager::CountOf(const std::string& profileKey) {
  auto profile = ProfileManager::Instance();
  return std::to_string(profile->IsReady() ? profile->Get<int>(profileKey) : 0);
}

// Levels.

void AnalyticsManager::OnLevelStart(int levelNo) {
  // The number is padded to three digits: level 7 gives "level_view_007", level 300
  // "level_view_300".
  auto name = std::to_string(levelNo), event = "level_view_" + Format("{0:000}", levelNo);
  AxonEvents::LevelStart(name);
  auto guard = AppConstants::PlayerPrefLevelShow(levelNo);
  // Axon has been told by now, so it hears of each start; what follows is for the first one only.
  if (GetBool(guard)) return;
  auto parameters = WithDefaults({{"dim_question", LevelManager::CurrentQuestionId}});
  SendLevelStart(name, parameters);
  // Set between level_start and the other events. If the program ends right after the save, those
  // others are lost, but level_start isn't sent a second time.
  SetBool(guard, true);
  Preferences::SaveAside();  // whoever ends the program now doesn't start the level for the first time again
  SendToAdjust(event);
  // Adjust gets the numbered event for every level, Firebase just for these two, as
  // "level_view_030" and "level_view_300".
  if (levelNo == 30 || levelNo == 300) SendToFirebase(event, parameters);
  SendToFirebase("ev_level_show", {{"dim_question", LevelManager::CurrentQuestionId}});
}

void AnalyticsManager::OnLevelComplete(int levelNo) {
  auto name = std::to_string(levelNo), event = "level_complete_" + Format("{0:000}", levelNo);
  AxonEvents::LevelComplete(name);
  // Stands before the guard, so completing level 1 again tells it again.
  if (levelNo == 1) AxonEvents::TutorialComplete();
  // Must come before the guard, as the clock has to stop on a replay too, and before Played is
  // read below, so that the time sent is the final one.
  EndPlayTime(name);
  auto guard = AppConstants::PlayerPrefLevelComplete(levelNo);
  if (GetBool(guard)) return;
  auto parameters = WithDefaults({{"dim_question", LevelManager::CurrentQuestionId}, {"playtime", playTime.Played()}});
  SendLevelEnd(name, true, parameters);
  SetBool(guard, true);
  SendToAdjust(event);
  // Numbered events for Firebase at three levels only, such as "level_complete_050". They reuse
  // the parameters that SendLevelEnd has filled.
  if (levelNo == 10 || levelNo == 50 || levelNo == 100)
    SendToFirebase(event, With(parameters, {{"curren_code", "USD"}}));
  SendToFirebase("ev_level_complete", {{"dim_question", LevelManager::CurrentQuestionId}});
}

// A skip is a level end without success. There is no guard, so each skip is sent, and it leaves
// the completion flag alone: a later completion still counts as the first. The question is looked
// up by the level's number and not taken from the current one.
void AnalyticsManager::OnLevelSkip(int levelNo) {
  auto name = std::to_string(levelNo);
  EndPlayTime(name);
  auto parameters =
      WithDefaults({{"dim_question", RemoteConfigManager::GetQuestionId(levelNo)}, {"playtime", playTime.Played()}});
  SendLevelEnd(name, false, parameters);
}

void AnalyticsManager::OnBonusLevelStart(BonusCategory category, int levelNo) {
  AxonEvents::LevelStart(std::to_string(levelNo));
  // The levels of a chapter follow each other on the same screen.
  if (!playTime.IsRunning()) StartPlayTime();
  // The flag belongs to category and number together. Once it is set, only the Axon event and the
  // clock are left for further starts.
  auto guard = AppConstants::PlayerPrefBonusLevelShow(category, levelNo);
  if (GetBool(guard)) return;
  auto parameters = WithDefaults({{"dim_question", RemoteConfigManager::GetBonusQuestionId(category, levelNo)}});
  SendLevelStart(BonusLevelName(category, levelNo), parameters);
  SetBool(guard, true);
}

namespace {

// Reads the play time, so callers must have stopped the clock first.
void SendBonusLevelEnd(BonusCategory category, int levelNo, bool success) {
  auto parameters = WithDefaults(
      {{"dim_question", RemoteConfigManager::GetBonusQuestionId(category, levelNo)}, {"playtime", playTime.Played()}});
  SendLevelEnd(BonusLevelName(category, levelNo), success, parameters);
}

}  // namespace

// Stops the clock on every completion, but sends the level end just for the first. The flag is set
// after sending.
void AnalyticsManager::OnBonusLevelComplete(BonusCategory category, int levelNo) {
  auto name = BonusLevelName(category, levelNo);
  AxonEvents::LevelComplete(name);
  EndPlayTime(name);
  auto guard = AppConstants::PlayerPrefBonusLevelComplete(category, levelNo);
  if (GetBool(guard)) return;
  SendBonusLevelEnd(category, levelNo, true);
  SetBool(guard, true);
}
// Like OnLevelSkip this has no guard and doesn't mark the level as completed.
void AnalyticsManager::OnBonusLevelSkip(BonusCategory category, int levelNo) {
  EndPlayTime(BonusLevelName(category, levelNo));
  SendBonusLevelEnd(category, levelNo, false);
}

void AnalyticsManager::OnLevelHint(int levelNo) {
  SendToFirebase("level_hint", WithDefaults({{"dim_question", LevelManager::CurrentQuestionId},
                                             {"level_name", std::to_string(levelNo)}}));
}
// The verdict travels in "success": "True" for a like, "False" for a dislike.
void AnalyticsManager::OnLevelRate(int levelNo, bool isLiked) {
  SendToFirebase("ev_level_like", WithDefaults({{"dim_question", RemoteConfigManager::GetQuestionId(levelNo)},
                                                {"success", isLiked ? "True" : "False"}}));
}

// Side features.

namespace {

// Sends an action once per feature and remembers it across runs. The action is part of both the
// event and the key: "shown" gives "feature_shown" and a key that ends in "_shown". Changing the
// text of an action or the name of a feature makes a new key, and the event goes out once more.
void SendFeatureAction(const std::string& action, FeatureType feature, const EventParameters& extraParameters) {
  auto tag = EnumName(feature), key = "PlayerPref_" + tag + "_" + action;
  // Asks whether the key exists, not what it holds, so a stored false would block the event as
  // well.
  if (Preferences::Has(key)) return LogOf("AnalyticsManager").Debug(tag + "_" + action + " event already sent.");
  LogOf("AnalyticsManager").Debug("Sending " + tag + "_" + action + " feature event.");
  SendToFirebase("feature_" + action, With(WithDefaults({{"feature_tag", tag}}), extraParameters));
  SetBool(key, true);
}

}  // namespace

void AnalyticsManager::OnFeatureDisplay(FeatureType feature, const EventParameters& extraParameters) {
  SendFeatureAction("shown", feature, extraParameters);
}
void AnalyticsManager::OnFeatureClick(FeatureType feature, const EventParameters& extraParameters) {
  SendFeatureAction("click", feature, extraParameters);
}
void AnalyticsManager::OnFeatureSuccess(FeatureType feature, const EventParameters& extraParameters) {
  SendFeatureAction("success", feature, extraParameters);
}
void AnalyticsManager::OnFeatureClose(FeatureType feature, const EventParameters& extraParameters) {
  SendFeatureAction("closed", feature, extraParameters);
}

// Screens and services.

void AnalyticsManager::OnFollowUsClick() { SendToFirebase("ev_cr_followus", WithDefaults({})); }
void AnalyticsManager::OnShareClick() { SendToFirebase("ev_cr_share", WithDefaults({})); }
void AnalyticsManager::OnRateClick(int rate) {
  // Only 1 to 5 are sent; a 0, as from a dialog closed without a choice, would be logged as an
  // error and dropped.
  if (rate < 1 || rate > 5) return LogOf("AnalyticsManager").ErrorFormat("{0} is not defined.", rate);
  SendToFirebase("rate", WithDefaults({{"value", rate}}));
}
void AnalyticsManager::OnCrossPromoClick(Models::Analytics::Variants::CrossPromoPlace variant) {
  SendToFirebase("cross_promo_click", WithDefaults({{"dim_from", EnumName(variant)}}));
}
void AnalyticsManager::OnShopButtonClick(Models::Analytics::Variants::Shop variant) {
  SendToFirebase("shop_click", WithDefaults({{"dim_from", EnumName(variant)}}));
}

void AnalyticsManager::OnCustomModuleInitialization(const std::string& moduleName, double initializationDuration,
                                                    InitializationResult initializationResult) {
  auto result = EnumName(initializationResult);
  LogOf("AnalyticsManager")
      .InfoFormat("{0}: Initialization complete with result: {1}. It took {2} seconds.", moduleName, result,
                  initializationDuration);
  // The module's name is part of the keys: a module called "Ads" would send "Ads_Duration" and
  // "Ads_Result".
  SendToFirebase("InitializationCompleted",
                 {{moduleName + "_Duration", initializationDuration}, {moduleName + "_Result", result}});
}
void AnalyticsManager::SendNotificationPermissionStatus(const std::string& status) {
  SendToFirebase("NotificationPermissionGiven", {{"dim_value", status}});
}
void AnalyticsManager::OnNotificationOpened() { SendToFirebase("ev_notification_opened"); }

// Advertising.

void AnalyticsManager::SendAdActionToFirebase(PellucorGames::ZandorModule::AdAction action, const Ref<AdDTO>& adData) {
  // The event's name comes from the enumeration in lower case, so an action called Click would
  // become "ad_click". adData must not be null here.
  SendToFirebase("ad_" + Utility::StringExtensions::ToLower(EnumName(action)),
                 Filled({{"ad_platform", adData->MediationSource},
                         {"ad_source", adData->Source},
                         {"ad_unit_name", adData->Id},
                         {"ad_format", adData->Format},
                         {"ad_tag", adData->Tag}}));
}

void AnalyticsManager::SendRewardedRequestEvent(const std::string& levelNo, const std::string& questionNo,
                                                RwType from) {
  // Brings a running clock up to the moment of the request, since Played is otherwise read in the
  // middle of a level. A stopped clock keeps its last value.
  if (playTime.IsRunning()) playTime.Update();
  videosOfThisLevel.push_back(EnumName(from));
  // dim_from tells the whole path through the level: after requests from A, B and A again it is
  // "A_B_A". The request just made is already in it.
  SendToFirebase("LevelRewardedRequest", {{"dim_level", levelNo},
                                          {"dim_question", questionNo},
                                          {"dim_from", Join(videosOfThisLevel, "_")},
                                          {"playtime", playTime.Played()}});
}

void AnalyticsManager::OnRewardedFail(RwType from, const std::string& reason, const std::string& network) {
  // The exchange sets the flag and returns the old value, so the first failure of a run passes and
  // later ones end here, whatever their placement or reason.
  if (std::exchange(isRewardedFailureTold, true)) return;
  // Unlike in the level events, playtime is here the time since the program started.
  SendToFirebase("ev_rewarded_notloaded",
                 Filled({{"dim_level", LevelManager::GetCurrentLevelKey(LevelManager::CurrentLevelNo)},
                         {"dim_session", SessionCounter()},
                         {"playtime", Clock::SinceStart()},
                         {"dim_from", EnumName(from)},
                         {"dim_reason", reason},
                         {"dim_network", network}}));
}

void AnalyticsManager::OnNewSegmentedCapDelaySet(const std::string& type, int cap, int delay,
                                                 const std::string& country) {
  SendToFirebase("NewSegmentedCapDelaySet", {{"dim_country", country},
                                             {"segmented_cap_delay_type", type},
                                             {"segmented_cap", std::to_string(cap)},
                                             {"segmented_delay", std::to_string(delay)}});
}
void AnalyticsManager::OnOfflineAdShown(const std::string& adType, int id) {
  SendToFirebase("ad_offline", {{"ad_tag", adType}, {"ad_creative_id", id}});
}

// Receives the revenue of banners, interstitials and rewarded videos alike.
void AnalyticsManager::OnRevenueDataObtained(const Ref<AdDTO>& adData, const Ref<AdRevenueDTO>& adRevenueData) {
  constexpr double TesterFactor = 100;  // so that a test reaches the milestones of months
  auto config = RemoteConfigManager::FirebaseConfig();
  // For testers an eCPM of 2.5 becomes 250. The shared object itself is changed, so the processing
  // below and the listeners see the raised value; passing the same object in twice would raise it
  // twice. Without revenue data or configuration this step is left out.
  if (adRevenueData && Zandor::IsTesterDevice && config && config->MultiplyEcpmForTesters)
    adRevenueData->SetEcpm(adRevenueData->Ecpm() * TesterFactor);
  ZandorKelvoraUtility::ProcessAndSendRevenueData(adData, adRevenueData);
  // Raised last, when the revenue has been processed and sent.
  RevenueDataObtained.RaiseGuarded(adData, adRevenueData);
}

// Start and play time.

void AnalyticsManager::Initialize(IBaseManagerService*) {
  // Three sources, one handler: a new ad format has to be added here, or its revenue goes
  // unreported.
  Zandor::Banner().RevenueDataObtained.Add(this, OnRevenueDataObtained);
  Zandor::Interstitial().RevenueDataObtained.Add(this, OnRevenueDataObtained);
  Zandor::RewardedVideo().RevenueDataObtained.Add(this, OnRevenueDataObtained);
  UI::UIManager::OnHeadGuiStateChange.Add(this, &AnalyticsManager::OnHeadGuiStateChange);
  // Either setting is enough for the message. It only warns; the start goes on.
  auto& ads = Zandor::Settings();
  if (ads.SendCumulativeRevenueEventsToAdjust || ads.SendCumulativeRevenueEventsToFirebase)
    LogOf(*this).Error(
        "Cumulative events are collected by a custom process, change SendCumulativeRevenueEventsToAdjust to false.");
  AwaitDeferredLink();
  PlayTimeCalculator.UpdateSessionPlayTimeCalculation();
  FirstWeekRetentionCheck();
}

// The manager counts as ready when Nimbrel is, because its events leave through it.
void AnalyticsManager::AwaitResult(ResultCallback callback) { Nimbrel::Instance().WhenReady(std::move(callback)); }

// Every state but GamePlay stops the clock. The name is empty because a level left this way was
// neither completed nor skipped.
void AnalyticsManager::OnHeadGuiStateChange(HeadGuiState state) {
  if (state == HeadGuiState::GamePlay) StartPlayTime();
  else EndPlayTime("");
}

// Level time and session time are two clocks, and both must stand still while the app is in the
// background.
void AnalyticsManager::OnAppPause(bool isPaused) {
  playTime.SetPaused(isPaused);
  PlayTimeCalculator.SetPause(isPaused);
}

namespace {

// No value and an empty text are logged apart, but both leave DeferredLink as it was.
void OnDeferredLink(const std::optional<std::string>& url) {
  if (!url) return LogOf("AnalyticsManager").Debug("Deeplink fetch result was FAILED: Result is null");
  if (url->empty()) return LogOf("AnalyticsManager").Debug("Deeplink fetch result was FAILED: Result Url is empty");
  AnalyticsManager::DeferredLink = *url;
  LogOf("AnalyticsManager").Info("DeeplinkResult is: " + *url);
  SendToFirebase("OnDeeplinkResultAcquired", {{"dim_from", *url}});
}

// Only a started Facebook SDK is asked. After any other result the link is simply not looked for.
void FetchDeferredLink(InitializationResult facebook) {
  if (facebook != InitializationResult::Initialized) return;
  // The answer is moved to the main thread, where the link is stored and the event sent. The url
  // is captured by value, as the reference may not outlive the callback.
  Facebook::Instance().FetchDeferredAppLink(
      [](const std::optional<std::string>& url) { MainThread::Post([url] { OnDeferredLink(url); }); });
}

}  // namespace

// A player who comes for the first time may have followed a link to the store.
void AnalyticsManager::AwaitDeferredLink() {
  // The order matters: FirstSession can be asked once the player data is there, Nimbrel must be
  // ready to send the result, and Facebook comes last because it delivers the link. The first two
  // results are ignored; FetchDeferredLink checks the third.
  PellucorGames::Startup::PlayerDataManager::Instance().WhenReady([](InitializationResult) {
    if (!PellucorGames::Startup::PlayerData::FirstSession()) return;
    Nimbrel::Instance().WhenReady(
        [](InitializationResult) { PellucorGames::Startup::FacebookBridge::Instance().WhenReady(FetchDeferredLink); });
  });
}

}  // namespace Core::Managers
