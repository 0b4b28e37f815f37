#pragma once
#include <cstdint>

namespace Core {

// How the map's gift boxes open.
enum class GiftBoxVersion : int32_t {
  DEFAULT = 0,
  NO_GIFT_BOX = 1,
  DOUBLE_GIFT_BOX_WITH_RW = 2,
  DEFAULT_GIFT_BOX_WITH_RW = 3
};

class GiftBoxVariantHelper {
 public:
  GiftBoxVersion MapGiftVersion = GiftBoxVersion::DEFAULT;

  bool IsGiftBoxEnabled() const { return MapGiftVersion != GiftBoxVersion::NO_GIFT_BOX; }
  // Any other number keeps the former variant.
  void SetGiftVersionConfig(int giftBoxVersion) {
    if (giftBoxVersion >= 0 && giftBoxVersion <= 3) MapGiftVersion = static_cast<GiftBoxVersion>(giftBoxVersion);
  }
};

}  // namespace Core
