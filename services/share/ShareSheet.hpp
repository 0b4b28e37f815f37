#pragma once
#include <string>

#include "services/StandIn.hpp"

// The phone's own dialog for handing a text to another application. A desktop puts it on the clipboard.
class ShareSheet : public StandIn {
 public:
  static ShareSheet& Instance();
  void Share(const std::string& text);

 private:
  ShareSheet() : StandIn("Share") {}
};
