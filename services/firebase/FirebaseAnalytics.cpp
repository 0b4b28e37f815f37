/*
 * Passes events on as texts, depending on whether the Firebase app is available and on what was
 * said about collection.
 */
#include "services/firebase/FirebaseAnalytics.hpp"

#include "services/StandInData.hpp"
#include "services/firebase/FirebaseApp.hpp"

FirebaseAnalytics& FirebaseAnalytics::Instance() {
  static auto& analytics = *new FirebaseAnalytics;
  return analytics;
}

void FirebaseAnalytics::LogEvent(const std::string& name, const OrderedMap<std::string, Value>& parameters) {
  if (!FirebaseApp::Instance().IsAvailable() || mode == ServiceMode::Failing)
    throw InvalidOperation("there is no Firebase app");
  Record("LogEvent", name);
  // Only an explicit no drops the event. While nothing has been said it goes on to Take, and
  // MaySend holds it back.
  if (!collects.value_or(true)) return;
  OrderedMap<std::string, std::string> texts;
  for (auto& [key, value] : parameters) texts.Set(key, value.ToText());
  Take(name, texts);
}

void FirebaseAnalytics::SetCollectionEnabled(bool on) {
  Record("SetCollectionEnabled", on);
  // Set before SendWaiting, because MaySend reads it.
  collects = on;
  if (on) SendWaiting();
  else ForgetWaiting();
}

Task<std::string> FirebaseAnalytics::GetInstanceIdAsync() {
  return AnswerTask<std::string>([] { return StandInData::InstallationId("FirebaseAnalytics"); });
}
