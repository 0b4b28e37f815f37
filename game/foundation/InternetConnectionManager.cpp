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
  if (PingEnabled) return {};
  Logger().DebugFormat("Starting ping server monitoring with server: {0}, interval: {1}s, timeout: {2}s", server,
                       interval, timeout);
  PingEnabled = true, PingServer = server, PingInterval = interval, PingTimeout = timeout;
  auto self = Instance();
  return monitor = Routines::Start(self->WatchPings(), self->object, Bind::Life);
}

void InternetConnectionManager::StopPingServer() {
  PingEnabled = false;
  monitor.Stop();
  Logger().Debug("Ping server monitoring stopped");
}

Routine InternetConnectionManager::WatchPings() {
  for (;;) {
    if (PingEnabled && Network::PlatformReachability() != Reachability::NotReachable) co_await PingOnce();
    co_await RealSeconds{PingInterval};
  }
}

void InternetConnectionManager::SetOffline() {
  IsOnline.SetValue(false);
  Latency.SetValue(static_cast<double>(static_cast<int>(PingTimeout * 1000)));
  NetworkReachability.SetValue(Reachability::NotReachable);
}

Routine InternetConnectionManager::PingOnce() {
  constexpr float SecondsBetweenLooks = 0.01f;
  Ref<Ping> ping;
  try {
    ping = New<Ping>(PingServer);
  } catch (const std::exception& fault) {
    IsOnline.SetValue(false);
    NetworkReachability.SetValue(Reachability::NotReachable);
    Logger().DebugFormat("Ping failed to {0}: {1}", PingServer, std::string(fault.what()));
    co_return;
  }
  double started = Clock::SinceStart();
  while (!ping->IsDone()) {
    if (Clock::SinceStart() - started > PingTimeout) {
      SetOffline();
      Logger().DebugFormat("Ping timeout to {0}", PingServer);
      co_return;
    }
    co_await RealSeconds{SecondsBetweenLooks};
  }
  if (ping->Time() < 0) {
    SetOffline();
    Logger().DebugFormat("Ping failed to {0}", PingServer);
    co_return;
  }
  IsOnline.SetValue(true);
  Latency.SetValue(ping->Time());
  NetworkReachability.SetValue(Network::PlatformReachability());
  Logger().DebugFormat("Ping successful to {0} - Latency: {1}ms", PingServer, ping->Time());
}

}  // namespace PellucorGames::Jorbitt
