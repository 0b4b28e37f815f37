#pragma once
#include <cstdint>

namespace Core {

enum class HintButtonVersion : int32_t { DEFAULT = 0, DEFAULT_RV_ACTIVE = 1, DEFAULT_RV_ACTIVE_WITH_FREE_POPUP = 2 };

// Whether hints may be had for a rewarded ad.
class HintVariantHelper {
 public:
  HintButtonVersion HintVersionConfig() const { return _hintVersion; }
  // Any other number keeps the former variant.
  void SetHintVersionConfig(int version) {
    if (version >= 0 && version <= 2) _hintVersion = static_cast<HintButtonVersion>(version);
  }

  bool IsHintRvEnabled() const { return _hintVersion != HintButtonVersion::DEFAULT; }
  bool IsHintRvEnabledAndGivenByFreeHintSkipMenu() const {
    return _hintVersion == HintButtonVersion::DEFAULT_RV_ACTIVE_WITH_FREE_POPUP;
  }

 private:
  HintButtonVersion _hintVersion = HintButtonVersion::DEFAULT;
};

}  // namespace Core
