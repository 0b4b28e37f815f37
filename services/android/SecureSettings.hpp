#pragma once
#include <map>
#include <string>

#include "services/StandIn.hpp"

// The phone's protected settings, such as "android_id". A desktop has none.
class SecureSettings : public StandIn {
 public:
  static SecureSettings& Instance();
  std::string Read(const std::string& name);

  std::map<std::string, std::string> values;
  void Reset() override { StandIn::Reset(), values.clear(); }

 private:
  SecureSettings() : StandIn("SecureSettings") {}
};
