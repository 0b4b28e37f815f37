#pragma once
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/ApplovinMediationServiceConfig.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// Serves the game's ads by the mediation SDK.
class ApplovinMediationService
    : public Jorbitt::Service<ApplovinMediationService, Zandor, ZandorConfig, ZandorDebugger, MediationService> {
 public:
  ApplovinMediationService();
  // The start-up hook.
  static void Inject();
  void RegisterToModule() override { Zandor::RegisterService(*this); }

  std::string LoggerName() const override { return "Zandor-Applovin"; }
  // The asset, or the standard values.
  static ApplovinMediationServiceConfig& ServiceConfig();

  Ref<Ad> Find(AdKind kind) override { return ads[static_cast<int>(kind)]; }
  std::string SDKVersion() const override { return MaxSdk::Instance().Version(); }
  std::string CountryCode() const override { return MaxSdk::Instance().Configuration().country; }
  bool SetMuted(bool isMuted) override;
  float BannerHeight() const override;
  float BannerRoom() const override;
  void OpenDebugMenu() override { MaxSdk::Instance().ShowMediationDebugger(); }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void InitializeAmazon();
  void OnSdkInitializedEvent(const MaxConfiguration& configuration);
  void SetConsent();
  void MakeAds();

  Jorbitt::ResultCallback setResult;
  List<Ref<Ad>> ads;  // by their kinds; the first three from the SDK's start on
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
