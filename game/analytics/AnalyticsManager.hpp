#pragma once
#include "game/ads/core/AdRecords.hpp"
#include "game/ads/core/Placements.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/analytics/PlayTime.hpp"
#include "game/analytics/Variants.hpp"
#include "game/config/FeatureType.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core {
enum class BonusCategory : int32_t;
enum class HeadGuiState : int32_t;
}  // namespace Core

namespace Core::Managers {

using PellucorGames::NimbrelModule::EventParameters;

// Turns what happens in the game into analytics events.
class AnalyticsManager : public SingletonWrapper<AnalyticsManager> {
 public:
  using AdDTO = PellucorGames::ZandorModule::AdDTO;
  using AdRevenueDTO = PellucorGames::ZandorModule::AdRevenueDTO;

  void Initialize(IBaseManagerService* managerService) override;

  // Levels. Starts and ends are told once an installation, skips each time.
  static void OnLevelStart(int levelNo);
  static void OnLevelComplete(int levelNo);
  static void OnLevelSkip(int levelNo);
  static void OnBonusLevelStart(BonusCategory category, int levelNo);
  static void OnBonusLevelComplete(BonusCategory category, int levelNo);
  static void OnBonusLevelSkip(BonusCategory category, int levelNo);
  static void OnLevelHint(int levelNo);
  static void OnLevelRate(int levelNo, bool isLiked);

  // Side features. Each of these is told once an installation.
  static void OnFeatureDisplay(FeatureType feature, const EventParameters& extraParameters = {});
  static void OnFeatureClick(FeatureType feature, const EventParameters& extraParameters = {});
  static void OnFeatureSuccess(FeatureType feature, const EventParameters& extraParameters = {});
  static void OnFeatureClose(FeatureType feature, const EventParameters& extraParameters = {});

  static void OnFollowUsClick();
  static void OnShareClick();
  static void OnRateClick(int rate);
  static void OnCrossPromoClick(Models::Analytics::Variants::CrossPromoPlace variant);
  static void OnShopButtonClick(Models::Analytics::Variants::Shop variant);
  static void OnCustomModuleInitialization(const std::string& moduleName, double initializationDuration,
                                           InitializationResult initializationResult);
  static void SendNotificationPermissionStatus(const std::string& status);
  static void OnNotificationOpened();

  // Advertising.
  static void SendAdActionToFirebase(PellucorGames::ZandorModule::AdAction action, const Ref<AdDTO>& adData);
  static void SendRewardedRequestEvent(const std::string& levelNo, const std::string& questionNo, RwType from);
  static void OnRewardedFail(RwType from, const std::string& reason, const std::string& network);
  static void OnNewSegmentedCapDelaySet(const std::string& type, int cap, int delay, const std::string& country);
  static void OnOfflineAdShown(const std::string& adType, int id);
  // Whoever is told of an impression afterwards finds the revenue as it is counted here.
  static void OnRevenueDataObtained(const Ref<AdDTO>& adData, const Ref<AdRevenueDTO>& adRevenueData);
  // After the revenue of an impression has been dealt with.
  static inline Event<Ref<AdDTO>, Ref<AdRevenueDTO>> RevenueDataObtained;

  // How much the player has of something, as events tell it; "0" before there is a profile.
  static std::string CountOf(const std::string& profileKey);
  static inline std::string DeferredLink;  // by which the game was found; empty if by none
  static inline PlayTimeCalculateHelper PlayTimeCalculator;

  void OnAppPause(bool isPaused) override;
  void OnAppQuit() override { PlayTimeCalculator.UpdateSessionPlayTimeCalculation(); }  // desktops do not pause before

 protected:
  void AwaitResult(ResultCallback callback) override;

 private:
  void OnHeadGuiStateChange(HeadGuiState state);
  void AwaitDeferredLink();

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
