#pragma once
#include <cstdint>

namespace Core {

// How a bonus chapter is entered before its level is reached.
enum class BonusEntryType : int32_t { DEFAULT = 0, REWARDED_OR_PAY = 1, REWARDED = 2 };

class SpecLevelEntryVariantHelper {
 public:
  BonusEntryType EntryVersion() const { return version; }
  // Any other number keeps the former variant.
  void SetSpecLevelEntryVersionConfig(int remoteVersion) {
    if (remoteVersion >= 0 && remoteVersion <= 2) version = static_cast<BonusEntryType>(remoteVersion);
  }
  bool IsRwOrPayActive() const { return version == BonusEntryType::REWARDED_OR_PAY; }
  bool IsOnlyRwActive() const { return version == BonusEntryType::REWARDED; }

 private:
  BonusEntryType version = BonusEntryType::DEFAULT;
};

}  // namespace Core
