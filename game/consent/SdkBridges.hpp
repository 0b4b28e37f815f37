#pragma once
#include <optional>

#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/Service.hpp"

namespace PellucorGames::Startup {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

class AdmostConfig : public Shared {
 public:
  std::string IosAppId, AndroidAppId;
  bool IsHuaweiApp = false, IsApiHttps = true;
  std::string ConsentTemplateId = "tmpl-admost";  // its entry at the consent platform

  COMPONENT(AdmostConfig, Shared)
};

// The ad network. It starts once the player's consent is settled.
class AdmostBridge : public Jorbitt::SDKBridge<AdmostBridge> {
 public:
  static inline bool IsChildApp = false;
  std::string LoggerName() const override { return "Admost Bridge"; }

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  void StartSdk();
  void FailWith(Jorbitt::FailureReason reason);

  ResultCallback setResult;
};

// The social network, which is told of each change of the player's consent.
class FacebookBridge : public Jorbitt::SDKBridge<FacebookBridge> {
 public:
  std::string LoggerName() const override { return "Facebook Bridge"; }

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  void StartSdk();
  void Report(bool success);
  void ApplyConsent();

  ResultCallback setResult;
  std::optional<bool> consent;
  bool isActivated = false;
};

// The app that all Firebase services wait for, and its crash reports.
class FirebaseBridge : public Jorbitt::SDKBridge<FirebaseBridge> {
 public:
  std::string LoggerName() const override { return "Firebase Bridge"; }

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  Routine Check();
  void SetUpCrashReports();
  void ApplyConsent();

  ResultCallback setResult;
};

// The engine vendor's online services.
class EngineServicesBridge : public Jorbitt::SDKBridge<EngineServicesBridge> {
 public:
 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  Routine StartServices();

  ResultCallback setResult;
};

}  // namespace PellucorGames::Startup
