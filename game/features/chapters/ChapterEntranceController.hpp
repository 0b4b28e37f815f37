/*
 * Declares the hub tile of a bonus chapter, which raises events instead of starting anything
 * itself: OnClick carries the category to enter, while the two paid ways hand over the tile, so
 * that a listener can call UnlockAfterRewarded on it. Initialize comes first, since until then the
 * tile has no category and counts as locked.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/features/chapters/ChapterPicture.hpp"
#include "game/features/chapters/SpecLevelEntryVariantHelper.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/BonusChapter.hpp"

namespace Core::UI {

// One chapter in the hub: its picture, how far the player has come, and the ways in.
class ChapterEntranceController : public Component {
 public:
  Event<BonusCategory> OnClick;
  Event<Ref<ChapterEntranceController>> OnRwClick, OnPayWallClick;

  void Initialize(const BonusChapter& chapter, BonusEntryType entryType, int categoryPartIndex, bool isEnabled,
                  int chapterStartLevel, int chapterEntryFee);
  void UpdateChapterNo(int chapterNo);
  // Paid for, by a video or with coins.
  void UnlockAfterRewarded();
  BonusCategory Category() const { return category; }
  bool IsUnLocked() const { return isUnLocked; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowProgress(int progress);
  void ShowWaysIn(BonusEntryType entryType);
  void OnLanguageChange();

  // Kept so that a language change can build the chapter text again; it stays 1 until
  // UpdateChapterNo is called.
  int ChapterNoInDisplay = 1;
  Ref<ChapterPicture> picture;
  Ref<Image> activeCategoryImage, passiveCategoryImage, titleRibbonImage, completedBadge;
  Ref<TextGraphic> titleText, lockText, progressText, chapterNoText, entryFeeText;
  Ref<Button> entranceButton, rwClaimButton, rwClaimButton2, paywallClaimButton;
  Ref<SceneObject> progressBar;  // stretched over its share of the bar
  Ref<SceneObject> chapterStatusInfo, rewardedLock, rewardedAndPayWallLock;
  List<Ref<SceneObject>> lockContent, unlockContent;

  BonusCategory category = BonusCategory::None;
  bool isUnLocked = false;
  // What the tile asks for now. It can differ from the type given to Initialize, because an
  // unlocked chapter that is begun or paid for becomes DEFAULT.
  BonusEntryType currentEntryType = BonusEntryType::DEFAULT;
  int categoryPart = 0, startLevel = 0;
  std::string titleLocalizationKey, titleLocalizationFallback;

  COMPONENT(ChapterEntranceController, Component)
};

}  // namespace Core::UI
