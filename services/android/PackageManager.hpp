#pragma once
#include "services/StandIn.hpp"

// From where the phone has the game. Each question may fail, as on a phone.
class PackageManager : public StandIn {
 public:
  static PackageManager& Instance();

  int ApiLevel() const { return apiLevel; }
  const std::string& InstallerPackageName() const { return Asked(installing); }
  const std::string& InitiatingPackageName() const { return Asked(initiating); }
  const std::string& OriginatingPackageName() const { return Asked(originating); }
  int PackageSource() const { return Asked(source); }

  // What the stand-in answers.
  int apiLevel = 33, source = 1;
  std::string installing = "desktop", initiating = "desktop", originating;
  void Reset() override;

 private:
  PackageManager() : StandIn("PackageManager") {}
  template <class T>
  const T& Asked(const T& answer) const {
    if (Fails()) throw InvalidOperation("the package manager does not answer");
    return answer;
  }
};
