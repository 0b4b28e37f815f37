/*
 * Declares the Firebase side of the analytics module: user identity, a set of predefined events,
 * custom events and the instance id. The public event methods lead to the private Send, which
 * wraps SendNow with error handling. OnInitialize leads to StartInternally once the bridge is up.
 * The class adds no fields, so parameters pass through it from call to call.
 */
#pragma once
#include "game/analytics/services/AnalyticsService.hpp"

namespace PellucorGames::NimbrelModule::Services {

// Sends at once. Only what fails waits until the service is ready, and is then tried once more.
class FirebaseAnalyticsService : public AnalyticsService<FirebaseAnalyticsService, IFirebaseAnalyticsService> {
 public:
  std::string LoggerName() const override { return "Nimbrel-Firebase"; }
  std::string ServiceName() const override { return "FirebaseAnalyticsService"; }

  void SetUserId(const std::string& userId) override;
  void SetUserProperty(const std::string& property, const std::string& value) override;
  void SendAppOpen(const EventParameters& extra) override;
  void SendAdImpression(double revenue, const std::string& networkName, const std::string& adUnitId,
                        const std::string& adFormat, const std::string& sdkSource, const std::string& currency,
                        const EventParameters& extra) override;
  void SendEarnVirtualCurrency(const std::string& currency, const Value& amount, const EventParameters& extra) override;
  // Takes the parameters by non-const reference and adds the level's name to them. A caller that
  // reuses one object for several levels has its previous name overwritten.
  void SendLevelStart(const std::string& levelName, EventParameters& parameters) override;
  // Changes the caller's parameters too, adding the outcome to the level's name.
  void SendLevelEnd(const std::string& levelName, bool success, EventParameters& parameters) override;
  void SendLevelUp(int64_t level, const EventParameters& parameters) override;
  void SendLevelUp(int64_t level, const std::string& character, const EventParameters& extra) override;
  void SendScreenView(const std::string& screenClass, const std::string& screenName,
                      const EventParameters& extra) override;
  void SendSpendVirtualCurrency(const std::string& currency, const std::string& itemName, const Value& amount,
                                const EventParameters& extra) override;
  void SendTutorialBegin(const EventParameters& extra) override;
  void SendTutorialEnd(const EventParameters& extra) override;
  Task<std::string> GetFirebaseAnalyticsInstanceIdAsync() override;
  void SendCustom(const std::string& eventName, const EventParameters& parameters) override;

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  // Reports exactly one result through setResult, whether its steps succeed or throw a standard
  // exception.
  void StartInternally(const ResultCallback& setResult);
  void TellInstallSource();
  // Serves both as a step of the start and as the handler for later consent updates.
  void SetConsents();
  void Send(const std::string& operation, const std::string& eventName, const EventParameters& parameters);
  // Lets exceptions out. Call it through Send, which deals with them.
  void SendNow(const std::string& operation, const std::string& eventName, const EventParameters& parameters);
};

}  // namespace PellucorGames::NimbrelModule::Services
