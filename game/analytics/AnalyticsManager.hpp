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

// What the ad network learns of the player's economy.
enum class VirtualResourceType : int32_t {
  COINS = 0,
  GEMS = 1,
  ENERGY = 2,
  HEARTS = 3,
  XP = 4,
  TOKENS = 5,
  KEYS = 6,
  MATERIALS = 7,
  TICKETS = 8,
  OTHER = 9
};

struct IAxonEvents {
  virtual ~IAxonEvents() = default;
  virtual void VirtualResourceTransaction(const std::string& value, VirtualResourceType resourceType) = 0;
  virtual void UseProp() = 0;
  virtual void RewardedAdOpportunity() = 0;
  virtual void GameShopEnter() = 0;
  virtual void AdView() = 0;
  virtual void AdClicked() = 0;
};

namespace AxonEvents {
inline IAxonEvents* service = nullptr;  // none: nobody is told
inline void VirtualResourceTransaction(const std::string& value, VirtualResourceType resourceType) {
  if (service) service->VirtualResourceTransaction(value, resourceType);
}
inline void UseProp() {
  if (service) service->UseProp();
}
inline void RewardedAdOpportunity() {
  if (service) service->RewardedAdOpportunity();
}
inline void GameShopEnter() {
  if (service) service->GameShopEnter();
}
inline void AdView() {
  if (service) service->AdView();
}
inline void AdClicked() {
  if (service) service->AdClicked();
}
}  // namespace AxonEvents

}  // namespace Core::Managers
