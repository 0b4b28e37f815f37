#pragma once
#include <string>

#include "services/StandIn.hpp"

// The phone's advertising id. The stand-in makes one per installation.
class AdvertisingId : public StandIn {
 public:
  static AdvertisingId& Instance();
  // May be empty; a phone without the service throws.
  std::string Read();

 private:
  AdvertisingId() : StandIn("AdvertisingId") {}
};
