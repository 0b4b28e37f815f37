#pragma once
#include <exception>
#include <string>

#include "services/StandIn.hpp"

// Reports what went wrong without ending the game. Its own failures concern nobody.
class Crashlytics : public StandIn {
 public:
  static Crashlytics& Instance();

  bool collects = false;  // as the application declares it: nothing before the player's answer
  void SetUserId(const std::string& id) { Record("SetUserId", id); }
  void Log(const std::string& line) { Record("Log", line); }
  void SetCustomKey(const std::string& key, const std::string& value) { Record("SetCustomKey", key, value); }
  void LogException(const std::exception& fault) { Record("LogException", std::string(fault.what())); }

 private:
  Crashlytics() : StandIn("Crashlytics") {}
};
