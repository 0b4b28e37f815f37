#include "services/applovin/MaxSdk.hpp"

MaxSdk& MaxSdk::Instance() {
  static auto& sdk = *new MaxSdk;
  return sdk;
}
