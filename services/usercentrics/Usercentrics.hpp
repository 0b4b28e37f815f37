#pragma once
#include <optional>

#include "engine/scene/SceneObject.hpp"
#include "services/StandIn.hpp"

struct UsercentricsAndroidOptions {
  bool disableSystemBackButton = true;
  std::string statusBarColor;
  bool windowFullscreen = false;
};

struct UsercentricsOptions {
  std::string defaultLanguage = "en", version = "latest", networkMode = "world";
  bool debugMode = false, consentMediation = false;
  int64_t timeoutMillis = 10000, initTimeoutMillis = 10000;
  UsercentricsAndroidOptions android;
};

struct UsercentricsServiceConsent {
  std::string templateId;
  bool status = false;
};

struct UsercentricsReadyStatus {
  bool shouldCollectConsent = false, bannerRequiredAtLocation = false;
  std::string countryCode, regionCode;
  List<UsercentricsServiceConsent> consents;
};

struct UsercentricsUpdatedConsentEvent {
  List<UsercentricsServiceConsent> consents;
  std::string controllerId, tcString, uspString, acString;
};

struct UsercentricsConsentMediation {
  List<std::string> applied;
};

// Under which law the platform asks.
enum class CmpVariant { Default, CCPA, TCF };

struct UsercentricsBannerSettings {
  UsercentricsAndroidOptions android;
  bool showCloseButton = false;
};

// The consent platform. It shows its own layers over the game and keeps what the player chose.
class Usercentrics : public StandIn {
 public:
  static Usercentrics& Instance();

  std::string RulesetID, SettingsID;
  UsercentricsOptions Options;

  void Initialize(std::function<void(const UsercentricsReadyStatus&)> onReady,
                  std::function<void(const std::string&)> onError);
  std::optional<CmpVariant> GetCmpData() const { return hasCmpData ? std::optional(variant) : std::nullopt; }
  // The data may come late, or never.
  void GetTCFData(std::function<void(const std::string& tcString)> answer);
  std::optional<std::string> GetAdditionalConsentModeData() const { return AcString(); }
  std::optional<std::string> GetUSPData() const {
    return variant == CmpVariant::CCPA ? std::optional<std::string>("1YNN") : std::nullopt;
  }
  void SubscribeOnConsentUpdated(std::function<void(const UsercentricsUpdatedConsentEvent&)> listener) {
    onUpdated = std::move(listener);
  }
  void SubscribeOnConsentMediation(std::function<void(const UsercentricsConsentMediation&)> listener) {
    onMediation = std::move(listener);
  }
  void ShowFirstLayer(std::function<void()> onDismiss) { ShowCard("FirstLayer", false, std::move(onDismiss)); }
  void ShowSecondLayer(const UsercentricsBannerSettings& settings, std::function<void()> onDismiss);

  // What the stand-in says of the place where the player is, and which data processors it asks for.
  CmpVariant variant = CmpVariant::Default;
  std::string countryCode = "TR", regionCode = "34";
  List<std::string> templateIds;
  bool hasCmpData = true, hasTcfData = true;
  // The answer, as the card gives it.
  void Choose(bool accepts);
  // What an update tells, also for tests with data of their own.
  void Update(const UsercentricsUpdatedConsentEvent& event) const;
  void Reset() override;

 private:
  Usercentrics() : StandIn("Usercentrics") {}
  void ShowCard(const std::string& layer, bool canClose, std::function<void()> onDismiss);
  std::optional<bool> Choice() const;
  std::string TcString() const;
  std::string AcString() const;
  List<UsercentricsServiceConsent> Consents() const;

  std::function<void(const UsercentricsUpdatedConsentEvent&)> onUpdated;
  std::function<void(const UsercentricsConsentMediation&)> onMediation;
};
