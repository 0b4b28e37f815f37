#pragma once
#include "services/firebase/FirebaseApp.hpp"

// One value as the service holds it: a text, read as what is asked. A text that does not fit throws.
struct RemoteValue {
  std::string text;

  bool BooleanValue() const;
  int64_t LongValue() const;
  double DoubleValue() const;
  const std::string& StringValue() const { return text; }
};

// Values that the maker changes without a new version of the game. The stand-in reads those of the remote side from
// RemoteConfig.json in its folder; tests set them.
class FirebaseRemoteConfigClient : public StandIn {
 public:
  static FirebaseRemoteConfigClient& Instance();

  Task<Nothing> SetConfigSettingsAsync(uint64_t fetchTimeout, uint64_t minimumFetchInterval);  // milliseconds
  Task<Nothing> SetDefaultsAsync(const OrderedMap<std::string, Value>& values);
  Task<Nothing> FetchAsync(std::optional<uint64_t> cacheExpiration);
  Task<Nothing> ActivateAsync();
  // Activated, else the default, else empty.
  RemoteValue GetValue(const std::string& key) const;

  OrderedMap<std::string, std::string> remote;
  void Reset() override;

 private:
  FirebaseRemoteConfigClient();
  Task<Nothing> Do(const std::string& what, std::function<void()> work);

  OrderedMap<std::string, std::string> defaults, fetched, active;
};
