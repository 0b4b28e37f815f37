/*
 * Moves settings through stages: the constructor reads remote from storage, FetchAsync copies it
 * to fetched, ActivateAsync copies that to active, and GetValue looks there before the defaults. A
 * changed remote value is therefore seen only after a fetch and then an activation have been
 * answered. Values stay texts until a RemoteValue is asked for a type.
 */
#include "services/firebase/RemoteConfig.hpp"

#include "engine/data/Format.hpp"
#include "services/StandInData.hpp"

bool RemoteValue::BooleanValue() const {
  // The match is exact: "True" is accepted, but "TRUE" is in neither list and throws.
  for (auto yes : {"1", "true", "t", "yes", "y", "on", "True"})
    if (text == yes) return true;
  for (auto no : {"0", "false", "f", "no", "n", "off", "False", ""})
    if (text == no) return false;
  throw BadFormat("no truth value: " + text);
}
int64_t RemoteValue::LongValue() const {
  int64_t number = 0;
  if (!ParseInt64(text, number)) throw BadFormat("no whole number: " + text);
  return number;
}
double RemoteValue::DoubleValue() const {
  double number = 0;
  if (!ParseDouble(text, number)) throw BadFormat("no number: " + text);
  return number;
}

FirebaseRemoteConfigClient::FirebaseRemoteConfigClient() : StandIn("FirebaseRemoteConfig") {
  remote = StandInData::ReadTexts("RemoteConfig");
}
FirebaseRemoteConfigClient& FirebaseRemoteConfigClient::Instance() {
  static auto& client = *new FirebaseRemoteConfigClient;
  return client;
}
void FirebaseRemoteConfigClient::Reset() {
  StandIn::Reset();
  // This empties remote too, and it is not read from storage again, since only the constructor
  // does that.
  for (auto values : {&remote, &defaults, &fetched, &active}) values->Clear();
}

Task<Nothing> FirebaseRemoteConfigClient::Do(const std::string& what, std::function<void()> work) {
  return AnswerTask<Nothing>([this, what, work] {
    // Thrown before the work, so a failed step leaves its stage as it was.
    if (Fails()) throw FirebaseException(2, what + " has failed");
    if (work) work();
    return Nothing{};
  });
}

Task<Nothing> FirebaseRemoteConfigClient::SetConfigSettingsAsync(uint64_t fetchTimeout, uint64_t minimumFetchInterval) {
  Record("SetConfigSettings", fetchTimeout, minimumFetchInterval);
  return Do("setting the times", nullptr);
}

Task<Nothing> FirebaseRemoteConfigClient::SetDefaultsAsync(const OrderedMap<std::string, Value>& values) {
  Record("SetDefaults", values.Count());
  return Do("setting the defaults", [this, values] {
    // Adds to the defaults: those set earlier under other keys stay.
    for (auto& [key, value] : values) defaults.Set(key, value.ToText());
  });
}

Task<Nothing> FirebaseRemoteConfigClient::FetchAsync(std::optional<uint64_t> cacheExpiration) {
  // The expiration is only recorded, with -1 for none; each successful fetch copies remote anew.
  Record("Fetch", cacheExpiration ? static_cast<int64_t>(*cacheExpiration) : int64_t(-1));
  return Do("fetching", [this] { fetched = remote; });
}

Task<Nothing> FirebaseRemoteConfigClient::ActivateAsync() {
  Record("Activate");
  // Replaces the whole set, so a key that is no longer fetched falls back to its default.
  return Do("activating", [this] { active = fetched; });
}

RemoteValue FirebaseRemoteConfigClient::GetValue(const std::string& key) const {
  auto found = active.Find(key);
  return {found ? *found : defaults.Get(key, "")};
}
