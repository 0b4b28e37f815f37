#pragma once
#include "game/ads/core/AdFacade.hpp"
#include "game/ads/core/MediationService.hpp"
#include "game/ads/core/ZandorConfig.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::ZandorModule {

struct ZandorIntegrationResult {
  bool Success = false;
  std::string ErrorMessage;

  static ZandorIntegrationResult Succeeded() { return {true, ""}; }
  static ZandorIntegrationResult Failed(const std::string& errorMessage) { return {false, errorMessage}; }
};

// What must start before the mediation service, such as a second network that bids with it.
struct IZandorIntegration {
  virtual ~IZandorIntegration() = default;
  virtual std::string Name() const = 0;
  virtual int Order() const = 0;           // the smallest starts first
  virtual int TimeoutSeconds() const = 0;  // 0: no limit
  virtual Task<ZandorIntegrationResult> InitializeAsync() = 0;
};

class ZandorDebugger;

// The ad module: starts the one mediation service, and is where the game finds its ads.
class Zandor : public Jorbitt::Module<Zandor, ZandorConfig, ZandorDebugger> {
 public:
  static BannerAd& Banner();
  static InterstitialAd& Interstitial();
  static RewardedVideoAd& RewardedVideo();
  static AppOpenAd& AppOpen();
  static MrecAd& Mrec();

  // The start-up hook.
  static void Inject();
  // Before the start. The first one stays.
  static void RegisterService(MediationService& service);
  static void RegisterIntegration(IZandorIntegration* integration);
  static MediationService* Service() { return service; }  // or none
  static void OpenDebugMenu();
  static inline bool IsTesterDevice = false;

  // The configuration asset, or the standard values.
  static ZandorConfig& Settings();

  // What outlives the run, from the next save on.
  static CrodleModule::Crodle& Store();
  static bool FirstSession() { return Store().Get("FirstSession", true); }
  static void SetFirstSession(bool isFirst) { Store().Set("FirstSession", isFirst); }
  static double CumulativeRevenue() { return Store().Get("CumulativeRevenue", 0.0); }
  static void SetCumulativeRevenue(double dollars) { Store().Set("CumulativeRevenue", dollars); }
  static int BannerImpressionCount() { return Store().Get("BannerImpressionCount", 0); }
  static int InterstitialImpressionCount() { return Store().Get("InterstitialImpressionCount", 0); }
  static int RewardedImpressionCount() { return Store().Get("RewardedImpressionCount", 0); }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void CheckTesterDevice();
  Routine StartIntegrations();
  void Conclude(IZandorIntegration& integration, const Task<ZandorIntegrationResult>& task);
  void StartService();
  void OnServiceReady(Jorbitt::InitializationResult result);
  void InitializeAds();
  void LoadFirstAds();
  Routine ReplaceExpired();
  void OnNetworkChanged(bool init, Reachability reachability);
  void CapInterstitialAfterVideo();
  void SaveCrodle();

  static inline MediationService* service = nullptr;
  static inline List<IZandorIntegration*> integrations;
  static inline bool haveIntegrationsStarted = false;
  Jorbitt::ResultCallback setResult;
};

// Each format's state, its latest ad and what that earned, and buttons that load and show one.
class ZandorDebugger : public Jorbitt::ModuleDebugger<ZandorDebugger, Zandor, ZandorConfig> {
 protected:
  void InitializeRequiredParameters() override;
  void InitializeOptionalParameters() override;

 private:
  struct Format;
  static List<Format>& Formats();
  void AddFormat(const Format& format);
  void AddState(const Format& format, int firstPriority);
  void AddCap(const Format& format);
  void AddRecords(const Format& format);
  void AddButtons(const Format& format);
  void AddSetting(const std::string& field, int priority);

  std::string _testTag;  // what the buttons show ads for
};

}  // namespace PellucorGames::ZandorModule
