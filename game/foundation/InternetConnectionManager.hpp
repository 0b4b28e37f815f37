#pragma once
#include "game/foundation/Singletons.hpp"
#include "services/network/Ping.hpp"
#include "services/network/Reachability.hpp"

namespace PellucorGames::Jorbitt {

// Tells everyone whether the device can reach the internet.
class InternetConnectionManager : public SingletonBehaviour<InternetConnectionManager> {
 public:
  static inline Subject<Reachability> NetworkReachability{Reachability::NotReachable};
  static inline Subject<bool> IsOnline{false};  // the last ping came back
  static inline Subject<double> Latency{0};     // milliseconds
  static inline float ReachabilityCheckInterval = 2;
  static inline bool PingEnabled = false;
  static inline std::string PingServer;
  static inline float PingInterval = 0, PingTimeout = 0;

  static bool IsReachable() { return NetworkReachability.Value() != Reachability::NotReachable; }

  // Pings an address again and again. The handle is active until the monitor stops; while one runs, nothing happens.
  static Handle StartPingServerAsync(const std::string& server, float interval, float timeout);
  static void StopPingServer();

  // Before the first scene.
  static void Inject() { Instance(); }

  void OnCreated() override;

 private:
  Routine WatchReachability();
  Routine WatchPings();
  static Ref<Ping> BeginPing();
  static void Conclude(const Ping& ping);
  static void SetOffline();

  static inline Handle monitor;

  COMPONENT(InternetConnectionManager, SingletonBehaviour<InternetConnectionManager>)
};

}  // namespace PellucorGames::Jorbitt
