/*
 * A ping is settled on creation and only waits out its time; offline, the time is -1, so IsDone is
 * true at once.
 */
#include "services/network/Ping.hpp"

#include "engine/time/Time.hpp"
#include "services/network/Reachability.hpp"

Ping::Ping(const std::string& address) : begun(Clock::SinceStart()) {
  if (address.empty()) throw InvalidArgument("a ping without an address");
  time = Network::PlatformReachability() == Reachability::NotReachable ? -1 : answerTime;
}

bool Ping::IsDone() const { return Clock::SinceStart() - begun >= time / 1000.0; }
