/*
 * Takes the place of the analytics services and keeps what the game sends, for a test to read. The
 * constructor makes the object the sole entry of Nimbrel::Services, and it calls itself ready from
 * the start. Custom events, level starts, level ends and level-ups that come without a string
 * become entries in the order they were sent; other calls are swallowed.
 */
#pragma once
#include "game/analytics/Nimbrel.hpp"
#include "tests/support/Test.hpp"

// A service whose events a test reads.
struct Recorder : PellucorGames::NimbrelModule::IFirebaseAnalyticsService,
                  PellucorGames::NimbrelModule::IAdjustAnalyticsService {
  using Parameters = PellucorGames::NimbrelModule::EventParameters;
  // Custom events stand under their bare name, others get a word in front: reaching level 5 gives
  // "up5", losing X gives "lost X".
  List<std::string> events;
  // Belongs to the latest custom, level-up or level-start event; a level end leaves it as it was.
  Parameters last;
  Recorder() {
    PellucorGames::NimbrelModule::Nimbrel::Services = {
        static_cast<PellucorGames::NimbrelModule::IFirebaseAnalyticsService*>(this)};
  }
  // The list holds this object's address, so it is emptied before the object is gone. Services
  // that were there earlier are not put back.
  ~Recorder() override { PellucorGames::NimbrelModule::Nimbrel::Services.clear(); }
  std::string ServiceName() const override { return "Recorder"; }
  void Initialize() override {}
  bool Ready() const override { return true; }
  void WhenReady(PellucorGames::Jorbitt::ResultCallback callback) override {
    // Calls back within the call itself, so no frame has to pass before events can be sent.
    callback(PellucorGames::Jorbitt::InitializationResult::Initialized);
  }
  void SendCustom(const std::string& name, const Parameters& parameters) override {
    events.push_back(name), last = parameters;
  }
  void SendLevelUp(int64_t level, const Parameters& parameters) override {
    events.push_back("up" + std::to_string(level)), last = parameters;
  }
  void SendLevelStart(const std::string& name, Parameters& parameters) override {
    events.push_back("start " + name), last = parameters;
  }
  void SendLevelEnd(const std::string& name, bool success, Parameters&) override {
    events.push_back((success ? "won " : "lost ") + name);
  }
  void SetUserId(const std::string&) override {}
  void SetUserProperty(const std::string&, const std::string&) override {}
  void SendAppOpen(const Parameters&) override {}
  void SendEarnVirtualCurrency(const std::string&, const Value&, const Parameters&) override {}
  void SendLevelUp(int64_t, const std::string&, const Parameters&) override {}
  void SendScreenView(const std::string&, const std::string&, const Parameters&) override {}
  void SendSpendVirtualCurrency(const std::string&, const std::string&, const Value&, const Parameters&) override {}
  void SendTutorialBegin(const Parameters&) override {}
  void SendTutorialEnd(const Parameters&) override {}
  Task<std::string> GetFirebaseAnalyticsInstanceIdAsync() override { return Task<std::string>::Done("me"); }
  void GetAttributionWhenReady(std::function<void(const AdjustAttribution&)>) override {}
  void SendAdImpression(double, const std::string&, const std::string&, const std::string&, const std::string&,
                        const std::string&, const Parameters&) override {}
  void SendAdRevenue(double, const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) override {}
  void SendECPMEvent(const std::string&, double, const std::string&) override {}
};
