/*
 * Works out the connection from the machine's network interfaces unless a value is forced.
 * CarrierData can only come from a forced value.
 */
#include "services/network/Reachability.hpp"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

#include "engine/core/Table.hpp"

ENUMERATION(Reachability, NotReachable, CarrierData, LocalNetwork)

// Any address beside that of the machine itself counts as a local network.
Reachability Network::PlatformReachability() {
  if (forcedReachability) return *forcedReachability;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return Reachability::NotReachable;
  bool isConnected = false;
  for (auto address = first; address; address = address->ifa_next) {
    // An interface may have no address at all, so the pointer is tested first.
    int family = address->ifa_addr ? address->ifa_addr->sa_family : 0;
    // An interface counts if it has an IPv4 or IPv6 address, is not the loopback and is running;
    // one such is enough.
    isConnected |= (family == AF_INET || family == AF_INET6) && !(address->ifa_flags & IFF_LOOPBACK) &&
                   address->ifa_flags & IFF_RUNNING;
  }
  freeifaddrs(first);
  return isConnected ? Reachability::LocalNetwork : Reachability::NotReachable;
}
