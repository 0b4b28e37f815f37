#pragma once
#include <cstdint>

namespace Core {

enum class SkipButtonVersion : int32_t {
  DEFAULT = 0,
  RV_SKIP_HINT_NOT_NECESSARY = 1,
  DEFAULT_HINT_NOT_NECESSARY = 2,
  DEFAULT_RV_ACTIVE = 3,
  DEFAULT_RV_ACTIVE_WHEN_NO_COIN = 4
};

// Whether levels may be skipped for a rewarded ad, and without a look at their hint.
class SkipVariantHelper {
 public:
  SkipButtonVersion SkipVersionConfig() const { return _skipVersion; }
  // Any other number keeps the former variant.
  void SetSkipVersionConfig(int version) {
    if (version >= 0 && version <= 4) _skipVersion = static_cast<SkipButtonVersion>(version);
  }

  // In one variant it depends on what the player has.
  bool IsSkipRvEnabled() const;
  bool IsHintPreconditioned() const {
    return _skipVersion != SkipButtonVersion::RV_SKIP_HINT_NOT_NECESSARY &&
           _skipVersion != SkipButtonVersion::DEFAULT_HINT_NOT_NECESSARY;
  }

 private:
  SkipButtonVersion _skipVersion = SkipButtonVersion::DEFAULT;
};

}  // namespace Core
