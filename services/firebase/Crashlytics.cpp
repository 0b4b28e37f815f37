/*
 * Creates the one reporter on first use and never destroys it.
 */
#include "services/firebase/Crashlytics.hpp"

Crashlytics& Crashlytics::Instance() {
  static auto& instance = *new Crashlytics;
  return instance;
}
