/*
 * Declares the Usercentrics settings and the service that puts that SDK behind
 * IDataUsageConsentService. Inject hands the one instance to the consent manager, which from then
 * on works with it through the interface. The getters only return fields that the SDK's callbacks
 * fill, so before its first answer they give empty strings, false and no area.
 */
#pragma once
#include "game/consent/DataUsageConsentManager.hpp"
#include "services/usercentrics/Usercentrics.hpp"

namespace PellucorGames::DataUsageConsentModule {

class UsercentricsDataUsageConsentServiceConfig : public Shared {
 public:
  UsercentricsOptions Options;

  const std::string& SettingsID() const { return _settingsIdAndroid; }
  const std::string& RulesetID() const { return _rulesetIdAndroid; }

 private:
  std::string _settingsIdAndroid, _settingsIdIos, _rulesetIdAndroid, _rulesetIdIos;

  COMPONENT(UsercentricsDataUsageConsentServiceConfig, Shared)
};

// The consent platform behind the consent manager.
class UsercentricsDataUsageConsentService
    : public Jorbitt::Service<UsercentricsDataUsageConsentService, DataUsageConsentManager, DataUsageConsentConfig,
                              DataUsageConsentDebugger>,
      public IDataUsageConsentService {
 public:
  // Before the first scene.
  static void Inject() { Instance().RegisterToModule(); }
  void RegisterToModule() override { DataUsageConsentManager::RegisterService(*this); }
  std::string LoggerName() const override { return "DUCM - Usercentrics"; }
  static Ref<UsercentricsDataUsageConsentServiceConfig> ServiceConfig();

  // Ready, Initialize and WhenReady answer the interface with the ServiceBase functions of the
  // same name. The qualifier is needed: a bare call would call itself without end.
  bool Ready() const override { return ServiceBase::Ready(); }
  bool IsConsentRequiredInThisLocation() const override { return isConsentRequired; }
  bool ShouldCollectConsent() const override { return shouldCollectConsent; }
  std::optional<Area> CurrentArea() const override { return currentArea; }
  // Not null, and points at the live map, which Apply clears and refills on an update; copy what
  // must last longer.
  const ConsentMapType* ConsentMap() const override { return &consentMap; }
  std::string TCString() const override { return tcString; }
  std::string ACString() const override { return acString; }
  std::string USPString() const { return uspString; }
  std::string CountryCode() const override { return countryCode; }
  std::string RegionCode() const override { return regionCode; }
  void Initialize() override { ServiceBase::Initialize(); }
  void WhenReady(ResultCallback callback) override { ServiceBase::WhenReady(std::move(callback)); }
  void ShowBasicConsentForm() override;
  void ShowAdvancedConsentForm() override;
  void LogTCFData() override;
  void LogACData() override;
  void LogUSPData();
  std::string ServiceName() const override { return "UsercentricsDataUsageConsentService"; }

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  Routine OnSdkReady(UsercentricsReadyStatus status);
  void ReadArea();
  void Apply(const List<UsercentricsServiceConsent>& consents);
  void OnSdkConsentUpdated(const UsercentricsUpdatedConsentEvent& event);
  void FailWith(Jorbitt::FailureReason reason);
  void Report(InitializationResult result);

  ResultCallback setResult;
  ConsentMapType consentMap;
  std::string tcString, acString, uspString, countryCode, regionCode;
  // The first is about the location, the second about whether the player still has to be asked.
  // Required with nothing left to collect means that earlier decisions are applied at start.
  bool isConsentRequired = false, shouldCollectConsent = false;
  // Empty until ReadArea has got a variant from the SDK.
  std::optional<Area> currentArea;
};

}  // namespace PellucorGames::DataUsageConsentModule
