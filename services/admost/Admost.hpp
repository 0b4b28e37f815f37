#pragma once
#include <optional>

#include "services/StandIn.hpp"

// With what the ad network's SDK starts. Answers of the player go as "1" and "0".
struct AdmostStartConfiguration {
  std::string androidAppId, editorAppId, userIsChild;
  bool isHuaweiApp = false, isApiHttps = true;
  std::optional<std::string> userConsent;
  std::string subjectToGdpr, subjectToCcpa;
};

// The ad network's SDK, of which the game uses the remote values. The stand-in reads them from AdmostConfig.json in its
// folder; tests set them.
class Admost : public StandIn {
 public:
  static Admost& Instance();

  void Start(const AdmostStartConfiguration& configuration,
             std::function<void(bool success, const std::string& error)> answer);
  void SetAdjustUserId(const std::string& id) { Record("SetAdjustUserId", id); }

  // The default for a key without a value.
  bool GetBoolean(const std::string& key, bool fallback, bool isTest) const;
  int64_t GetLong(const std::string& key, int64_t fallback, bool isTest) const;
  double GetDouble(const std::string& key, double fallback, bool isTest) const;
  std::string GetString(const std::string& key, const std::string& fallback, bool isTest) const;

  AdmostStartConfiguration configuration;  // of the last start
  OrderedMap<std::string, std::string> remote;
  void Reset() override;

 private:
  Admost();
  const std::string* Find(const std::string& key) const { return isStarted && !Fails() ? remote.Find(key) : nullptr; }

  bool isStarted = false;
};
