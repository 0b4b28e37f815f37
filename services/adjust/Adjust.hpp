#pragma once
#include "services/StandIn.hpp"

// The attribution service, which knows each installation by an id.
class Adjust : public StandIn {
 public:
  static Adjust& Instance();
  // On the main thread, and perhaps never.
  void GetAdid(std::function<void(const std::string& id)> answer);

 private:
  Adjust() : StandIn("Adjust") {}
};
