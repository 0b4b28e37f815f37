/*
 * Fills one bonus chapter's tile from its data and the player's profile, then routes clicks by how
 * the chapter may be entered. Initialize stores the category, part and start level, works out
 * whether the tile is unlocked, and carries that through ShowProgress and ShowWaysIn to the texts,
 * locks and buttons. The click handlers added in OnCreated read isUnLocked and currentEntryType
 * when they fire, so a later Initialize changes what the same buttons do. Texts follow a language
 * change while the component is enabled.
 */
#include "game/features/chapters/ChapterEntranceController.hpp"

#include "engine/data/Format.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

FIELDS(ChapterEntranceController, picture, activeCategoryImage, passiveCategoryImage, titleRibbonImage, completedBadge,
       progressBar, titleText, lockText, progressText, chapterNoText, entryFeeText, entranceButton, rwClaimButton,
       rwClaimButton2, paywallClaimButton, chapterStatusInfo, rewardedLock, rewardedAndPayWallLock, lockContent,
       unlockContent)

using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;

void ChapterEntranceController::OnCreated() {
  entranceButton->click.Add(this, [this] {
    // The button stays interactable on an unlocked chapter that still asks for a video or payment,
    // so the entry type is checked here too; otherwise a click would walk past that lock.
    if (isUnLocked && currentEntryType == BonusEntryType::DEFAULT) OnClick.Raise(category);
  });
  for (auto& button : {rwClaimButton, rwClaimButton2})
    button->click.Add(this, [this] {
      if (currentEntryType != BonusEntryType::DEFAULT) OnRwClick.Raise(this);
    });
  paywallClaimButton->click.Add(this, [this] {
    if (currentEntryType == BonusEntryType::REWARDED_OR_PAY) OnPayWallClick.Raise(this);
  });
}

void ChapterEntranceController::Initialize(const BonusChapter& chapter, BonusEntryType entryType, int categoryPartIndex,
                                           bool isEnabled, int chapterStartLevel, int chapterEntryFee) {
  object->SetActive(isEnabled);
  object->name = chapter.Chapter;
  category = chapter.Category(), categoryPart = categoryPartIndex, startLevel = chapterStartLevel;
  auto catalogue = LevelManager::SpecialChapterConfig();
  // The result can be ignored: for a category outside the catalogue both strings are set to a
  // general title.
  Configs::SpecialChapterConfig::TryGetTitleTexts(category, titleLocalizationKey, titleLocalizationFallback);
  entryFeeText->text = std::to_string(chapterEntryFee);
  activeCategoryImage->sprite = catalogue->GetSpecialChapterTriviaSprite(category, true);
  passiveCategoryImage->sprite = catalogue->GetSpecialChapterTriviaSprite(category, false);
  titleRibbonImage->sprite = catalogue->GetSpecialChapterTitleRibbon(category);
  if (isEnabled) picture->Show(category);

  // Reaching the start level is enough: with startLevel 20, an OpenedLevel of 19 keeps the chapter
  // locked and 20 opens it. ShowProgress and ShowWaysIn read this flag, so it has to be set before
  // them.
  isUnLocked = ProfileManager::Instance()->Get<int>("OpenedLevel") >= startLevel;
  for (auto& part : lockContent) part->SetActive(!isUnLocked);
  for (auto& part : unlockContent) part->SetActive(isUnLocked);
  int progress = std::max(0, ProfileManager::Instance()->GetBonusProgress(chapter.Chapter));
  ShowProgress(progress);
  // Whoever has begun or paid comes and goes freely.
  bool isFree = isUnLocked && (progress > 0 || LevelManager::IsBonusCategoryUnlockedWithRwOrPay(category));
  ShowWaysIn(isFree ? BonusEntryType::DEFAULT : entryType);
  // Needs the title strings, part and start level stored above, so it cannot move to the top.
  OnLanguageChange();
}

void ChapterEntranceController::ShowProgress(int progress) {
  int count = LevelManager::BonusCategoryLevelCount(category);
  progressText->text = Format("{0}/{1}", progress, count);
  progressBar->SetActive(progress > 0);
  // 3 of 10 levels stretch the bar to 0.3; 12 of 10 would give 1.2 and is held at 1, while the
  // text still reads 12/10.
  progressBar->anchorMax.x = std::min(1.0f, static_cast<float>(progress) / static_cast<float>(count));
  completedBadge->object->SetActive(isUnLocked && progress >= count);
}

void ChapterEntranceController::ShowWaysIn(BonusEntryType entryType) {
  currentEntryType = entryType;
  rewardedLock->SetActive(isUnLocked && entryType == BonusEntryType::REWARDED);
  rewardedAndPayWallLock->SetActive(isUnLocked && entryType == BonusEntryType::REWARDED_OR_PAY);
  // The level lock goes before the entry type: a locked chapter shows its status and neither of
  // the two paid locks.
  chapterStatusInfo->SetActive(!isUnLocked || entryType == BonusEntryType::DEFAULT);
  entranceButton->interactable = isUnLocked;
}

void ChapterEntranceController::UnlockAfterRewarded() {
  LevelManager::SetBonusCategoryUnlockedWithRwOrPay(category);
  rewardedLock->SetActive(false);
}

void ChapterEntranceController::UpdateChapterNo(int chapterNo) {
  ChapterNoInDisplay = chapterNo;
  chapterNoText->SetText(LocalizationManager::Instance()->LocalizedChapterText(chapterNo));
}

void ChapterEntranceController::OnLanguageChange() {
  UpdateChapterNo(ChapterNoInDisplay);
  auto title = LocalizationManager::Get(titleLocalizationKey, titleLocalizationFallback);
  titleText->SetText(categoryPart == 0 ? title : LocalizationManager::Numbered(title, categoryPart));
  lockText->SetText(LocalizationManager::Instance()->LocalizedUnlockText(startLevel));
}

void ChapterEntranceController::OnEnabled() {
  LocalizationManager::OnLanguageChange.Add(this, &ChapterEntranceController::OnLanguageChange);
}
void ChapterEntranceController::OnDisabled() { LocalizationManager::OnLanguageChange.RemoveAll(this); }

}  // namespace Core::UI
