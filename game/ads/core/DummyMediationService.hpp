#pragma once
#include "game/ads/core/Zandor.hpp"

// Ads without a network, for automated runs: they load after a while, are shown and closed at once, and fail by a
// switch. Nothing is drawn.
namespace PellucorGames::ZandorModule::Services::Dummy {

class DummyMediationServiceConfig : public MediationServiceConfig {
 public:
  bool InitializeSuccessfully = true;
  bool LoadBannerSuccessfully = true, LoadInterstitialSuccessfully = true, LoadRewardedVideoSuccessfully = true,
       LoadAppOpenSuccessfully = true, LoadMrecSuccessfully = true;
  bool ShowBannerSuccessfully = true, ShowInterstitialSuccessfully = true, ShowRewardedVideoSuccessfully = true,
       ShowAppOpenSuccessfully = true, ShowMrecSuccessfully = true;
  bool GiveRewardAfterRewardedVideo = true;
  int LoadBannerDelay = 3, LoadInterstitialDelay = 3, LoadRewardedVideoDelay = 3, LoadAppOpenDelay = 3,
      LoadMrecDelay = 3;  // seconds

  COMPONENT(DummyMediationServiceConfig, MediationServiceConfig)
};

class DummyMediationService
    : public Jorbitt::Service<DummyMediationService, Zandor, ZandorConfig, ZandorDebugger, MediationService> {
 public:
  DummyMediationService();
  std::string LoggerName() const override { return "Zandor-Dummy"; }
  // The start-up hook: registers itself where the game's configuration asks for it.
  static void Inject();

  void RegisterToModule() override { Zandor::RegisterService(Instance()); }
  static DummyMediationServiceConfig& ServiceConfig();
  std::string SDKVersion() const override { return "1.0.0"; }
  // It has a rectangle of its own, but serves none.
  Ref<Ad> Find(AdKind kind) override { return kind == AdKind::Mrec ? nullptr : ads[static_cast<int>(kind)]; }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  List<Ref<Ad>> ads;  // by their kinds
};

// The ad of one format.
class DummyAd : public Ad {
 public:
  explicit DummyAd(AdKind kind) : kind(kind) {}

  AdState State() const override {
    auto all = state;
    all.isEnabled = kind != AdKind::Mrec;
    return all;
  }
  void Initialize() override {}
  void Show(const std::string& tag) override;
  void Hide() override;
  void Destroy() override;

 protected:
  void LoadNow() override;

 private:
  void LoadFullscreen();
  void LoadView();
  Routine WaitAndLoad();
  bool IsView() const { return kind == AdKind::Banner || kind == AdKind::Mrec; }

  AdKind kind;
  AdState state;
};

}  // namespace PellucorGames::ZandorModule::Services::Dummy
