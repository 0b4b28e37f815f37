#pragma once
#include <optional>

#include "services/EventSdk.hpp"

// Counts what players do. Events are told only while collection is allowed; until somebody says so they wait.
class FirebaseAnalytics : public EventSdk {
 public:
  enum class Signal : int32_t { AnalyticsStorage, AdStorage, AdUserData, AdPersonalization };

  static FirebaseAnalytics& Instance();

  // Parameters are texts, 64-bit integers and doubles. Throws while the Firebase app is not there.
  void LogEvent(const std::string& name, const OrderedMap<std::string, Value>& parameters = {});
  void SetUserId(const std::string& id) { Record("SetUserId", id); }
  void SetUserProperty(const std::string& name, const std::string& value) { Record("SetUserProperty", name, value); }
  void SetCollectionEnabled(bool on);
  void SetConsent(const OrderedMap<Signal, bool>& granted) { consent = granted; }
  const OrderedMap<Signal, bool>& Consent() const { return consent; }
  Task<std::string> GetInstanceIdAsync();
  void Reset() override { EventSdk::Reset(), collects.reset(), consent.Clear(); }

 protected:
  bool MaySend() const override { return collects.value_or(false) && EventSdk::MaySend(); }

 private:
  FirebaseAnalytics() : EventSdk("FirebaseAnalytics") {}

  std::optional<bool> collects;
  OrderedMap<Signal, bool> consent;
};
