#pragma once
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "services/nefta/Nefta.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// Whether a second bidder takes part, and its units. The two of a format are loaded side by side.
class NeftaConfig : public Shared {
 public:
  bool neftaEnabled = false, neftaDebugEnabled = false;
  std::string androidAppID, androidInterstitialAdUnitIdA, androidInterstitialAdUnitIdB, androidRewardedAdUnitIdA,
      androidRewardedAdUnitIdB;

  // Of an interstitial or a rewarded video.
  std::pair<std::string, std::string> UnitsOf(AdKind kind) const;
  // Each once, without the empty ones.
  List<std::string> DynamicAdIDs() const;

  COMPONENT(NeftaConfig, Shared)
};

// Starts the bidder before the mediation service, whose interstitials and rewarded videos then come from it.
class NeftaIntegration : public IZandorIntegration {
 public:
  // Start-up hook.
  static void Register();
  static bool IsActive() { return isActive; }

  std::string Name() const override { return "Nefta"; }
  int Order() const override { return 0; }
  int TimeoutSeconds() const override { return 0; }
  Task<ZandorIntegrationResult> InitializeAsync() override;

  // For those who want to follow what floors bring: with which one a load began, and how it ended.
  static inline Event<const NimbrelModule::EventParameters&> BidFloorReported, BidFloorSucceeded;
  static void ReportFloor(AdKind kind, const std::string& unit, const std::optional<NeftaInsight>& insight,
                          const std::string& floor);
  static void ReportOutcome(AdKind kind, const std::string& unit, const std::optional<NeftaInsight>& insight,
                            const AdInfo* ad);

 private:
  static Routine Begin(Task<ZandorIntegrationResult> task);
  static void StartSdk(const NeftaConfig& config);

  static inline bool isActive = false;
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
