/*
 * Holds the one instance and puts its answers back to the defaults of the header.
 */
#include "services/android/PackageManager.hpp"

PackageManager& PackageManager::Instance() {
  static auto& manager = *new PackageManager;
  return manager;
}

void PackageManager::Reset() {
  StandIn::Reset();
  apiLevel = 33, source = 1;
  installing = initiating = "desktop", originating.clear();
}
