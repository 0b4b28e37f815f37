/*
 * Plays the remote values of the ad network's SDK. The getters look up a text in remote and
 * convert it through RemoteValue. Until a start has succeeded, and while the service fails, Find
 * returns null and they give the fallback.
 */
#include "services/admost/Admost.hpp"

#include "services/StandInData.hpp"
#include "services/firebase/RemoteConfig.hpp"

Admost::Admost() : StandIn("Admost") { remote = StandInData::ReadTexts("AdmostConfig"); }
Admost& Admost::Instance() {
  static auto& admost = *new Admost;
  return admost;
}
void Admost::Reset() {
  StandIn::Reset();
  isStarted = false;
  // The file is read only in the constructor: after a reset, just what is written to remote can be
  // found.
  remote.Clear();
}

void Admost::Start(const AdmostStartConfiguration& given, std::function<void(bool, const std::string&)> answer) {
  Record("Start", given.androidAppId);
  configuration = given;
  Answer(
      [this, answer] {
        // Judged when the answer comes, not when Start is called. In Silent mode it never comes,
        // and isStarted stays as it was.
        isStarted = !Fails();
        answer(isStarted, isStarted ? "" : "the ad network does not answer");
      },
      0.1f);
}

bool Admost::GetBoolean(const std::string& key, bool fallback, bool) const {
  auto found = Find(key);
  return found ? RemoteValue{*found}.BooleanValue() : fallback;
}
int64_t Admost::GetLong(const std::string& key, int64_t fallback, bool) const {
  auto found = Find(key);
  return found ? RemoteValue{*found}.LongValue() : fallback;
}
double Admost::GetDouble(const std::string& key, double fallback, bool) const {
  auto found = Find(key);
  return found ? RemoteValue{*found}.DoubleValue() : fallback;
}
std::string Admost::GetString(const std::string& key, const std::string& fallback, bool) const {
  auto found = Find(key);
  return found ? *found : fallback;
}
