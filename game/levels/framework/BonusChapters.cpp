/*
 * Lists the bonus chapters for their screens, promotes one when the player reaches its level on
 * the map, and starts their levels. The levels that open chapters come from the chapter
 * configuration and progress from the profile, while the promoted chapter and unlocks are kept in
 * Preferences. Sorted lists are cached per main category until OnUserUpdate clears them.
 * PlaySpecialChapter sets the current category and the bonus flag; SetBonusLevel and
 * CheckForProgress then work on that category.
 */
#include "engine/assets/Assets.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/scene/Layers.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/foundation/Logger.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/SpecialChapterConfig.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/gameplay/GameScreenController.hpp"

// Short themed rows of levels beside the map.
namespace Core::Managers {

using UI::UIManager;

namespace {

constexpr const char* PromotedChapterKey = "PlayerPrefPromotedChapter";
constexpr int NMBonusCategoryLevelCount = 1, ChallengeBonusCategoryLevelCount = 3, DefaultBonusCategoryLevelCount = 10;

// The enum name is part of the stored key, so renaming a category loses the unlocks saved under
// it.
std::string UnlockKey(BonusCategory category) { return "PlayerPrefsRewardedUnlock" + EnumName(category); }

// The last of its family in the list is part 1.
void CountParts(List<BonusCategoryInfo>& infos) {
  // Counts the relatives further down and adds one: families A, B, A, A become parts 3, 1, 2, 1.
  // Globally unique chapters get no number.
  for (int i = 0; i < infos.Count(); ++i) {
    auto& info = infos[i];
    if (info.isGloballyUnique) continue;
    for (int other = 0; other < infos.Count(); ++other) {
      if (other == i || infos[other].mainCategory != info.mainCategory) continue;
      info.isUnique = false;
      if (other > i) ++info.partIndexInMainCategory;
    }
    ++info.partIndexInMainCategory;
  }
}

}  // namespace

BonusMainCategory LevelManager::ListOf(BonusCategory category) {
  if (BonusCategoryInfo::IsChallenge(category)) return BonusMainCategory::Challenge;
  return BonusCategoryInfo::IsNightmare(category) ? BonusMainCategory::Nightmare : BonusMainCategory::Default;
}

BonusCategory LevelManager::FindUnfinishedChapter() {
  // The first match in catalogue order wins. A progress of -1 counts as unfinished too; 10 of 10
  // does not.
  for (auto category : Configs::SpecialChapterConfig::AllBonusCategories())
    if (Configs::SpecialChapterConfig::IsEnabled(category) &&
        ProfileManager::Instance()->GetBonusProgress(EnumName(category)) < BonusCategoryLevelCount(category))
      return category;
  return BonusCategory::None;
}

int LevelManager::BonusCategoryLevelCount(BonusCategory category) {
  if (BonusCategoryInfo::IsNightmare(category)) return NMBonusCategoryLevelCount;
  return BonusCategoryInfo::IsChallenge(category) ? ChallengeBonusCategoryLevelCount : DefaultBonusCategoryLevelCount;
}

// The catalogue in the order of the chapter screens.

void LevelManager::OnUserUpdate() {
  chapters->IsUpdateCachesNeeded = true;
  // Ends the life of every list that CategoryInfos has handed out by reference, so callers must
  // not keep one across a user update.
  categoryInfos.clear();
}

const List<BonusCategoryInfo>& LevelManager::CategoryInfos(BonusMainCategory mainCategory) {
  auto& cached = Instance()->categoryInfos;
  auto found = cached.find(mainCategory);
  // Built on first request and then reused.
  if (found == cached.end()) found = cached.emplace(mainCategory, GetBonusCategoriesInOrder(mainCategory)).first;
  return found->second;
}
const List<BonusCategoryInfo>& LevelManager::CategoryInfos(BonusCategory category) {
  return CategoryInfos(ListOf(category));
}

List<BonusCategoryInfo> LevelManager::GetBonusCategoriesInOrder(BonusMainCategory mainCategory) {
  // ListOf never answers BlackFriday, so without this its list would be empty.
  if (mainCategory == BonusMainCategory::BlackFriday) mainCategory = BonusMainCategory::Default;
  List<std::pair<int, BonusCategory>> opened;
  for (auto& [category, level] : SpecialChapterConfig()->StartLevels())
    if (ListOf(category) == mainCategory) opened.push_back({level, category});
  // Together with the stable sort this puts later entries first among equal levels: A at 20, B at
  // 50 and C at 20 come out as B, C, A.
  std::reverse(opened.begin(), opened.end());
  std::stable_sort(opened.begin(), opened.end(), [](auto& a, auto& b) { return a.first > b.first; });
  List<BonusCategoryInfo> infos;
  for (auto& [level, category] : opened) {
    BonusCategoryInfo info;
    info.category = category;
    info.mainCategory = BonusCategoryInfo::GetMainCategory(category, info.isGloballyUnique);
    info.isUnique = info.isGloballyUnique;
    infos.push_back(info);
  }
  // Part numbers depend on the position, so this has to follow the sort. The lowest start level of
  // a family becomes part 1.
  CountParts(infos);
  return infos;
}

// Chapters that the player reaches on the map.

bool LevelManager::MayPromote(BonusCategory category, int level) {
  // A nightmare chapter needs both of its switches, a challenge its start level and its switch.
  // Other chapters only have to be enabled.
  auto nightmare = RemoteConfigManager::NightmareLevelConfig();
  auto challenge = RemoteConfigManager::ChallengeLevelConfig();
  if (!Configs::SpecialChapterConfig::IsEnabled(category)) return false;
  if (BonusCategoryInfo::IsNightmare(category) &&
      !(nightmare->nightmareLevelsEnabled && nightmare->nightmareLevelsIntroForced))
    return false;
  if (BonusCategoryInfo::IsChallenge(category) &&
      !(level >= challenge->challengeLevelsUnlockStartLevel && challenge->challengeLevelsIntroForced))
    return false;
  // Only -1 passes, so a chapter with any recorded progress, even 0, is not promoted again.
  return ProfileManager::Instance()->GetBonusProgress(EnumName(category)) == -1;
}

bool LevelManager::PeekForBonusAtLevel(int levelIndex, BonusCategory& promotedChapter) {
  auto catalogue = SpecialChapterConfig();
  auto find = [&](const Configs::SpecialChapterConfig::Levels& levels, auto isWanted) {
    for (auto& [category, level] : levels)
      if (level == levelIndex && isWanted(category) && MayPromote(category, level))
        return promotedChapter = category, true;
    return false;
  };
  // Callers may pass an unset variable: it reads None whenever the answer is false.
  promotedChapter = BonusCategory::None;
  auto& intros = catalogue->IntroLevels();
  // Start levels serve only chapters without an intro level. One with its intro at 30 and its
  // start at 40 is promoted at 30, not at 40.
  return find(intros, [](BonusCategory) { return true; }) ||
         find(catalogue->StartLevels(), [&](BonusCategory category) { return !intros.Has(category); });
}

void LevelManager::CheckBonusAtLevel(int levelIndex) {
  BonusCategory category;
  if (!PeekForBonusAtLevel(levelIndex, category)) return;
  // Stored before the event is raised, so that listeners can already read the promoted chapter.
  SetPromotedChapter(EnumName(category));
  IsChapterPromotedFirstTime = true;
  OnSpecialLevelUnlocked.Raise(category);
}

std::string LevelManager::PromotedChapter() { return Preferences::GetText(PromotedChapterKey); }
void LevelManager::SetPromotedChapter(const std::string& chapter) { Preferences::SetText(PromotedChapterKey, chapter); }
bool LevelManager::IsBonusCategoryUnlockedWithRwOrPay(BonusCategory category) {
  // The presence of the key decides, not its value.
  return Preferences::Has(UnlockKey(category));
}
void LevelManager::SetBonusCategoryUnlockedWithRwOrPay(BonusCategory category) {
  Preferences::SetInt(UnlockKey(category), 1);
}

// Playing.

void LevelManager::PlaySpecialChapter(BonusCategory category, int levelNo) {
  // Keeps a second tap from switching the category under a level that is being played.
  if (IsGamePlayActive) return;
  CurrentBonusCategory = category, IsBonusLevelsActive = true;
  // One stock for the whole visit: going on to the next level does not refill it.
  BonusSecondChance = RemoteConfigManager::AdmostConfig()->bonusSecondChanceCount;
  if (BonusCategoryInfo::IsChallenge(category)) {
    // A locked chapter, or one without progress, has opened level -1.
    int opened = ProfileManager::Instance()->GetBonusProgress(EnumName(category));
    // Of 3 levels, a progress of -1 or 0 opens level 1 and a progress of 2 opens level 3. A
    // finished chapter keeps the level asked for.
    if (opened < BonusCategoryLevelCount(category)) levelNo = std::max(1, opened + 1);
    AnalyticsManager::OnFeatureDisplay(FeatureType::ChallengeLevels);
  }
  UpdateCurrentLevel(levelNo);
  auto screens = UIManager::Instance();
  screens->SetHeadGuiState(HeadGuiState::GamePlay, false);
  screens->GameScreen()->PrepareForBonusLevel(levelNo, true);
  IsGamePlayActive = true;
  SetPromotedChapter(EnumName(category));
  IsChapterPromotedFirstTime = false;
  // Raised last, when the level, the category and the flags are all in place for listeners.
  OnPlayLevel.Raise(levelNo, category);
}

void LevelManager::SetBonusLevel(int newLevel) {
  // Moves on within the running chapter, so the category and the active flags stay as
  // PlaySpecialChapter set them.
  UpdateCurrentLevel(newLevel);
  auto screen = UIManager::Instance()->GameScreen();
  screen->PrepareForBonusLevel(newLevel, false);
  screen->EnterLevelWhenReady();
  OnPlayLevel.Raise(newLevel, CurrentBonusCategory);
}

void LevelManager::CheckForProgress() {
  int opened = ProfileManager::Instance()->GetBonusProgress(EnumName(CurrentBonusCategory));
  // With 4 of 10 done, entering levels 1 to 4 offers to go on at 5, while level 5 itself offers
  // nothing. Untouched and finished chapters are left out.
  bool isUnderWay = opened > 0 && opened < BonusCategoryLevelCount() && opened >= CurrentLevelNo;
  if (isUnderWay && !BonusCategoryInfo::IsChallenge(CurrentBonusCategory))
    AskFetchProgress(CurrentBonusCategory, opened + 1);
}

void LevelManager::AskFetchProgress(BonusCategory category, int maxProgress) {
  auto page = UIManager::Instance()->SetGuiState(GuiState::SpecialLevelFetchProgress);
  if (auto offer = page.As<UI::BonusFetchProgressController>()) offer->Initialize(category, maxProgress);
}

void LevelManager::LoadLevelOutsideGameFlowAsync(const std::string& questionName, Ref<SceneObject> root,
                                                 std::function<void(Ref<SceneObject>)> callback) {
  // The name and the callback are captured by value, because the level may arrive after this call
  // has returned.
  Assets::Make(questionName, root, [questionName, callback](Ref<SceneObject> level) {
    if (level) {
      level->layer = Layers::Number(Layer::Questions);
      // Without this the play would stay 0, and solving the sample would be reported to
      // LevelManager as a real success.
      if (auto script = level->Get<BaseCellManager>()) script->KeepOutOfPlay();
      PellucorGames::Jorbitt::LogManager::GetLogger("LevelManager")
          .Info("Loaded " + questionName + " outside level flow");
    }
    // Also called with an empty level, so that the caller learns of a failed load.
    callback(level);
  });
}

bool LevelManager::TryGetSpecialMapButtonSprite(int levelNo, Ref<Sprite>& activeSprite, Ref<Sprite>& passiveSprite) {
  // Both stay empty when the answer is false.
  activeSprite = passiveSprite = nullptr;
  auto profile = ProfileManager::Instance();
  // A profile that is ready decides which question lies at this level; until then the remote
  // configuration does.
  auto question =
      profile->IsReady() ? profile->GetQuestionOnRoad(levelNo) : RemoteConfigManager::GetQuestionId(levelNo);
  auto catalogue = SpecialChapterConfig();
  int episode = 0;
  if (Configs::SpecialChapterConfig::IsRazovuJourneyLevel(question, episode)) {
    activeSprite = catalogue->RazovuJourneyActiveMapButtonSpriteRevised;
    passiveSprite = catalogue->RazovuJourneyPassiveMapButtonSpriteRevised;
    return true;
  }
  if (!Configs::SpecialChapterConfig::IsTazzelsJourneyLevel(question)) return false;
  activeSprite = catalogue->TazzelsJourneyActiveMapButtonSpriteRevised;
  passiveSprite = catalogue->TazzelsJourneyPassiveMapButtonSpriteRevised;
  return true;
}

}  // namespace Core::Managers
