/*
 * Holds the order of the start as data: three lists of rows, each a readable name and a static
 * function without arguments. The first list prepares what the others build on, such as the clock
 * of Ploverd, the log levels and the regulation area. The second registers the services and the
 * third the modules that use them. Ploverd, Faldren and DataUsageConsentManager appear twice,
 * first with PreInitialize and later with Inject, because part of their work has to be done well
 * before the module itself starts.
 */
#include "game/startup/StartUpTable.hpp"

#include "game/ads/core/DummyMediationService.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/ads/mediation/NeftaIntegration.hpp"
#include "game/analytics/services/AdjustAnalyticsService.hpp"
#include "game/analytics/services/AnalyticsServices.hpp"
#include "game/analytics/services/FirebaseAnalyticsService.hpp"
#include "game/config/RemoteConfigServices.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/consent/SdkBridges.hpp"
#include "game/consent/UsercentricsDataUsageConsentService.hpp"
#include "game/debug/Orvane.hpp"
#include "game/features/appstore/Hestrum.hpp"
#include "game/features/appstore/Vossel.hpp"
#include "game/features/reminders/Marnet.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"
#include "game/player/Tolvink.hpp"
#include "game/startup/Ploverd.hpp"

using namespace PellucorGames;

// The position of a row matters, so add new ones with care. Ploverd stands first because its
// PreInitialize stores the time from which the whole start is measured; rows put above it would be
// missing from that duration. Test ads must stay above Ad mediation, since swapping them changes
// which service serves. A row here does not make a package timed: Ploverd keeps its own list, and
// Glimmet, for example, has a row here but no entry there.
const StartUp& StartUpTable() {
  // Built on the first call and not during the construction of globals, so it does not depend on
  // the order in which source files set up their statics.
  static const StartUp table{
      .earliest = {{"Ploverd", PloverdModule::Ploverd::PreInitialize},
                   {"Log levels", LogManager::LoadConfig},
                   {"Network time", Jorbitt::Utilities::DateTimeUtility::Start},
                   {"Regulation area", DataUsageConsentModule::DataUsageConsentManager::PreInitialize}},
      // Remote values first: configurations that are declared later must find the cache of this version.
      .beforeScene = {{"Faldren", FaldrenModule::Faldren::PreInitialize},
                      {"Firebase values", FaldrenModule::Services::FirebaseRemoteConfigService::Inject},
                      {"Admost values", FaldrenModule::Services::AdmostRemoteConfigService::Inject},
                      {"Consent platform", DataUsageConsentModule::UsercentricsDataUsageConsentService::Inject},
                      {"Network state", Jorbitt::InternetConnectionManager::Inject},
                      {"Global events", Jorbitt::GlobalEventsManager::Inject},
                      {"Privacy policy", PrivacyPolicyModule::PrivacyPolicy::Inject},
                      {"Inventory", TolvinkModule::Tolvink::Inject},
                      {"Audio", DreskelModule::Dreskel::Inject},
                      {"Haptics", VibratorModule::Vibrator::Inject},
                      {"Localization", GlimmetModule::Glimmet::Inject},
                      {"Languages", GlimmetModule::GlimmetTableBridge::Inject},
                      {"Firebase events", NimbrelModule::Services::FirebaseAnalyticsService::Inject},
                      {"Adjust events", NimbrelModule::Services::AdjustAnalyticsService::Inject},
                      {"Admost events", NimbrelModule::Services::AdmostAnalyticsService::Inject},
                      {"AppLovin events", NimbrelModule::Services::ApplovinAnalyticsService::Inject},
                      {"Facebook events", NimbrelModule::Services::FacebookAnalyticsService::Inject},
                      {"Absent services", NimbrelModule::Services::NullAnalyticsService::Inject},
                      // Of the two services the first one registered serves.
                      {"Test ads", ZandorModule::Services::Dummy::DummyMediationService::Inject},
                      {"Ad mediation", ZandorModule::Services::Applovin::ApplovinMediationService::Inject},
                      {"Second bidder", ZandorModule::Services::Applovin::NeftaIntegration::Register}},
      .afterScene = {{"Pause state", Jorbitt::PauseStateManager::Inject},
                     {"Start-up timing", PloverdModule::Ploverd::Inject},
                     {"Consent", DataUsageConsentModule::DataUsageConsentManager::Inject},
                     {"Remote configuration", FaldrenModule::Faldren::Inject},
                     {"Analytics", NimbrelModule::Nimbrel::Inject},
                     {"Notifications", MarnetModule::Marnet::Inject},
                     {"Ratings", VosselModule::Vossel::Inject},
                     {"Update gate", HestrumModule::Hestrum::Inject},
                     {"Ads", ZandorModule::Zandor::Inject},
                     {"Overridden values", OrvaneModule::Orvane::Inject},
                     {"Firebase", Startup::FirebaseBridge::Inject},
                     {"Admost", Startup::AdmostBridge::Inject},
                     {"Facebook", Startup::FacebookBridge::Inject},
                     {"Online services", Startup::EngineServicesBridge::Inject}}};
  // The table lives until the program ends, so the reference can be kept, and each call gives the
  // same object.
  return table;
}
