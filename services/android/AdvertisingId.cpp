/*
 * Makes an id at the first read and keeps it in the preferences for later ones.
 */
#include "services/android/AdvertisingId.hpp"

#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"

namespace {
constexpr const char* Key = "StandInAdvertisingId";
}

AdvertisingId& AdvertisingId::Instance() {
  static auto& instance = *new AdvertisingId;
  return instance;
}

std::string AdvertisingId::Read() {
  Record("Read");
  // Stricter than Fails(): Slow and Silent throw as well, since a returned value cannot come late.
  if (mode != ServiceMode::Normal) throw NotSupported("there is no advertising id here");
  if (!Preferences::Has(Key)) Preferences::SetText(Key, Random::Guid());
  return Preferences::GetText(Key);
}
