#pragma once
#include <string>

#include "engine/core/Event.hpp"
#include "engine/core/List.hpp"

namespace engine {
class Sprite;
}
namespace Core {
enum class BonusCategory : int32_t;
enum class BonusMainCategory : int32_t;
class BonusCategoryInfo;
}  // namespace Core
namespace Core::Configs {
class SpecialChapterConfig;
}

namespace Core::Managers {

// Short themed rows of levels beside the map: their order on the screens, which is announced, which are open.
class BonusChapters {
 public:
  static inline Event<BonusCategory> OnSpecialLevelUnlocked;

  static Ref<Configs::SpecialChapterConfig> SpecialChapterConfig();
  static const List<BonusCategoryInfo>& CategoryInfos(BonusMainCategory mainCategory);
  static const List<BonusCategoryInfo>& CategoryInfos(BonusCategory category);
  // Start levels and their order are read anew.
  static void RefreshCategoryInfos();
  // Where a chapter is listed, and the first one that has levels left.
  static BonusMainCategory ListOf(BonusCategory category);
  static BonusCategory FindUnfinishedChapter();
  static int BonusCategoryLevelCount(BonusCategory category);

  // Of the chapters that begin at a level of the map, the one that the player has not met yet.
  static bool PeekForBonusAtLevel(int levelIndex, BonusCategory& promotedChapter);
  static void CheckBonusAtLevel(int levelIndex);
  static std::string PromotedChapter();
  static void SetPromotedChapter(const std::string& chapter);
  // Until one is played.
  static bool IsChapterPromotedFirstTime() { return isPromotedFirstTime; }

  static bool IsBonusCategoryUnlockedWithRwOrPay(BonusCategory category);
  static void SetBonusCategoryUnlockedWithRwOrPay(BonusCategory category);
  static bool TryGetSpecialMapButtonSprite(int levelNo, Ref<Sprite>& activeSprite, Ref<Sprite>& passiveSprite);

 private:
  static inline bool isPromotedFirstTime = false;
};

}  // namespace Core::Managers
