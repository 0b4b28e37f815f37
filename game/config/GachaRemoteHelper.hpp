#pragma once
#include <cstdint>

namespace Core {

// How the reward wheel of the win page turns.
enum class GachaVersion : int32_t { DEFAULT = 0, ONE_GACHA = 1, TWO_GACHA = 2 };

class GachaRemoteHelper {
 public:
  GachaVersion Version() const { return version; }
  // Any other number keeps the former variant.
  void Update(int remoteVersion) {
    if (remoteVersion >= 0 && remoteVersion <= 2) version = static_cast<GachaVersion>(remoteVersion);
  }

 private:
  GachaVersion version = GachaVersion::DEFAULT;
};

}  // namespace Core
