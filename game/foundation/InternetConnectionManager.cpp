/*
 * Watches the network in two loops bound to the manager's object and publishes what they find
 * through shared subjects. One asks the platform at a set interval; the other, once started, pings
 * a server and measures the delay. Both write the reachability, so a failed ping can report none
 * until the platform is asked again.
 */
#include "game/foundation/InternetConnectionManager.hpp"

#include "engine/time/Time.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(InternetConnectionManager)

void InternetConnectionManager::OnCreated() { Routines::Start(WatchReachability(), object, Bind::Life); }

Routine InternetConnectionManager::WatchReachability() {
  for (;;) {
    // A module that fails to start again must not end the watch.
    Guarded("network state", [] { NetworkReachability.SetValue(Network::PlatformReachability()); });
    co_await RealSeconds{ReachabilityCheckInterval};
  }
}

Handle InternetConnectionManager::StartPingServerAsync(const std::string& server, float interval, float timeout) {
  // While a monitor runs, a second call gets an empty handle and its server and times are ignored.
  if (PingEnabled) return {};
  LogOf("InternetConnectionManager")
      .DebugFormat("Starting ping server monitoring with server: {0}, interval: {1}s, timeout: {2}s", server, interval,
                   timeout);
  // Set before the routine starts, since its rounds read these shared values rather than
  // arguments.
  PingEnabled = true, PingServer = server, PingInterval = interval, PingTimeout = timeout;
  auto self = Instance();
  return monitor = Routines::Start(self->WatchPings(), self->object, Bind::Life);
}

void InternetConnectionManager::StopPingServer() {
  PingEnabled = false;
  monitor.Stop();
  LogOf("InternetConnectionManager").Debug("Ping server monitoring stopped");
}

// One routine, so that stopping it ends a ping under way too.
Routine InternetConnectionManager::WatchPings() {
  for (;;) {
    Ref<Ping> ping;
    // Without a network no ping is sent, and the round is just the wait below.
    if (PingEnabled && Network::PlatformReachability() != Reachability::NotReachable) ping = BeginPing();
    if (ping) {
      double until = Clock::SinceStart() + PingTimeout;
      // Ends on an answer or at the deadline, whichever comes first; Conclude tells them apart by
      // whether the ping is done. The lambda holds its own reference to the ping.
      co_await Until{[ping, until] { return ping->IsDone() || Clock::SinceStart() > until; }};
      Conclude(*ping);
    }
    // Counted from the end of a ping: with an interval of 5 s and an answer after 1 s, pings start
    // about 6 s apart.
    co_await RealSeconds{PingInterval};
  }
}

void InternetConnectionManager::SetOffline() {
  IsOnline.SetValue(false);
  // A failed ping counts as having taken the whole timeout, in whole milliseconds: 1.5 s gives
  // 1500.
  Latency.SetValue(static_cast<double>(static_cast<int>(PingTimeout * 1000)));
  NetworkReachability.SetValue(Reachability::NotReachable);
}

Ref<Ping> InternetConnectionManager::BeginPing() {
  try {
    return New<Ping>(PingServer);
  } catch (const std::exception& fault) {
    IsOnline.SetValue(false);
    NetworkReachability.SetValue(Reachability::NotReachable);
    LogOf("InternetConnectionManager").DebugFormat("Ping failed to {0}: {1}", PingServer, std::string(fault.what()));
    return nullptr;
  }
}

void InternetConnectionManager::Conclude(const Ping& ping) {
  // A ping can be done and still have failed, which a negative time shows.
  if (!ping.IsDone() || ping.Time() < 0) {
    SetOffline();
    return LogOf("InternetConnectionManager")
        .DebugFormat(ping.IsDone() ? "Ping failed to {0}" : "Ping timeout to {0}", PingServer);
  }
  IsOnline.SetValue(true);
  Latency.SetValue(ping.Time());
  NetworkReachability.SetValue(Network::PlatformReachability());
  LogOf("InternetConnectionManager").DebugFormat("Ping successful to {0} - Latency: {1}ms", PingServer, ping.Time());
}

}  // namespace PellucorGames::Jorbitt
