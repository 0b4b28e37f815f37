/*
 * Answers from values, or with an empty text while the service fails.
 */
#include "services/android/SecureSettings.hpp"

SecureSettings& SecureSettings::Instance() {
  static auto& settings = *new SecureSettings;
  return settings;
}

std::string SecureSettings::Read(const std::string& name) {
  Record("Read", name);
  // Asking for an unknown name enters it with an empty text.
  return Fails() ? "" : values[name];
}
