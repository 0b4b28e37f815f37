#pragma once
#include <string>

#include "services/StandIn.hpp"

// Opens web and store pages outside the game.
class LinkOpener : public StandIn {
 public:
  static LinkOpener& Instance();

  // Takes http, https and market addresses only, each as one argument. False if it was refused.
  bool OpenLink(const std::string& address);
  // Whether it has a host or an app's name that is reserved for examples. Nothing will ever be there, so no browser
  // opens.
  static bool LeadsNowhere(const std::string& address);

  // Off in scripted runs: the address is only recorded. A desktop has no store, so market addresses always are.
  bool opensPages = false;

 private:
  LinkOpener() : StandIn("Links") {}
};
