#pragma once
#include "game/ads/core/AdRecords.hpp"
#include "game/ads/core/Placements.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/analytics/Variants.hpp"
#include "game/features/FeatureType.hpp"
#include "game/features/chapters/Chapters.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

using PellucorGames::NimbrelModule::EventParameters;

// Turns what happens in the game into analytics events.
class AnalyticsManager : public SingletonWrapper<AnalyticsManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override { (void)managerService; }

  static void OnCustomModuleInitialization(const std::string& moduleName, double initializationDuration,
                                           InitializationResult initializationResult);
  static void OnFollowUsClick() { Send("ev_cr_followus"); }
  static void OnShareClick() { Send("ev_cr_share"); }
  static void SendNotificationPermissionStatus(const std::string& status);
  static void OnRateClick(int rate);
  static void OnCrossPromoClick(Models::Analytics::Variants::CrossPromoPlace variant);
  // Nobody counts levels and side features yet.
  static void OnLevelStart(int) {}
  static void OnLevelComplete(int) {}
  static void OnLevelSkip(int) {}
  static void OnBonusLevelStart(BonusCategory, int) {}
  static void OnBonusLevelComplete(BonusCategory, int) {}
  static void OnBonusLevelSkip(BonusCategory, int) {}
  static void OnLevelHint(int) {}
  static void OnLevelRate(int, bool) {}
  static void OnShopButtonClick(Models::Analytics::Variants::Shop) {}
  static void OnFeatureDisplay(FeatureType, const EventParameters& = {}) {}
  static void OnFeatureClick(FeatureType, const EventParameters& = {}) {}
  static void OnFeatureSuccess(FeatureType, const EventParameters& = {}) {}
  static void OnFeatureClose(FeatureType, const EventParameters& = {}) {}

  // Advertising. Nobody counts it yet.
  using AdDTO = PellucorGames::ZandorModule::AdDTO;
  using AdRevenueDTO = PellucorGames::ZandorModule::AdRevenueDTO;
  static void SendAdActionToFirebase(PellucorGames::ZandorModule::AdAction, const Ref<AdDTO>&) {}
  static void SendRewardedRequestEvent(const std::string& /*levelNo*/, const std::string& /*questionNo*/, RwType) {}
  static void OnRewardedFail(RwType, const std::string& /*reason*/, const std::string& /*network*/) {}
  static void OnNewSegmentedCapDelaySet(const std::string& /*type*/, int /*cap*/, int /*delay*/,
                                        const std::string& /*country*/) {}
  static void OnOfflineAdShown(const std::string& /*adType*/, int /*id*/) {}
  // After the revenue of an impression has been dealt with.
  static inline Event<Ref<AdDTO>, Ref<AdRevenueDTO>> RevenueDataObtained;

 protected:
  void AwaitResult(ResultCallback callback) override { callback(InitializationResult::Initialized); }

 private:
  static void Send(const std::string& eventName, const EventParameters& parameters = {});

  COMPONENT(AnalyticsManager, SingletonWrapper<AnalyticsManager>)
};

using PellucorGames::NimbrelModule::VirtualResourceType;

// What the ad network learns of the player. A remote value switches it off.
namespace AxonEvents {
void RewardedAdOpportunity();
void AdView();
void AdClicked();
void LevelStart(const std::string& level);
void LevelComplete(const std::string& level);
void TutorialComplete();
void VirtualResourceTransaction(const std::string& value, std::optional<VirtualResourceType> resourceType = {});
void UseProp();
void GameShopEnter();
}  // namespace AxonEvents

}  // namespace Core::Managers
