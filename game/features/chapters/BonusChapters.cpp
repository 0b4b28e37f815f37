/*
 * Lists the special chapters for their screens and finds the chapter that a map level promotes.
 * CategoryInfos builds the list of a main category when it is first asked for and keeps it in
 * categoryInfos until RefreshCategoryInfos clears it. CheckBonusAtLevel looks for a chapter
 * through PeekForBonusAtLevel, stores its name in the preferences and raises
 * OnSpecialLevelUnlocked. The lists, the promotion and the map button sprites all draw on the one
 * SpecialChapterConfig.
 */
#include "game/features/chapters/BonusChapters.hpp"

#include "engine/data/Preferences.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/foundation/Module.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::Managers {

namespace {

constexpr const char* PromotedChapterKey = "PlayerPrefPromotedChapter";
constexpr int NMBonusCategoryLevelCount = 1, ChallengeBonusCategoryLevelCount = 3, DefaultBonusCategoryLevelCount = 10;

std::map<BonusMainCategory, List<BonusCategoryInfo>> categoryInfos;  // as far as they were asked for

// The enum name is part of the saved key, so renaming a category would lose the unlocks already
// stored.
std::string UnlockKey(BonusCategory category) { return "PlayerPrefsRewardedUnlock" + EnumName(category); }

// The last of its family in the list is part 1.
void CountParts(List<BonusCategoryInfo>& infos) {
  // Each entry adds one for every later member of its family and one for itself. Three of a family
  // at places 0, 1 and 2 so become parts 3, 2 and 1. The counts are added to what is there, so a
  // list must pass through here only once.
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

List<BonusCategoryInfo> GetBonusCategoriesInOrder(BonusMainCategory mainCategory) {
  // ListOf never gives BlackFriday, so without this line its list would be empty; it shows the
  // chapters of Default.
  if (mainCategory == BonusMainCategory::BlackFriday) mainCategory = BonusMainCategory::Default;
  List<std::pair<int, BonusCategory>> opened;
  for (auto& [category, level] : BonusChapters::SpecialChapterConfig()->StartLevels())
    if (BonusChapters::ListOf(category) == mainCategory) opened.push_back({level, category});
  // The stable sort puts higher levels first and keeps the order of equal ones, so reversing
  // beforehand turns ties around. A at 20, B at 20 and C at 30 come out as C, B, A.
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
  CountParts(infos);
  return infos;
}

// The level is that of the matching entry, so a challenge placed before
// challengeLevelsUnlockStartLevel is refused. Nightmares need both of their switches on.
bool MayPromote(BonusCategory category, int level) {
  auto nightmare = RemoteConfigManager::NightmareLevelConfig();
  auto challenge = RemoteConfigManager::ChallengeLevelConfig();
  if (!Configs::SpecialChapterConfig::IsEnabled(category)) return false;
  if (BonusCategoryInfo::IsNightmare(category) &&
      !(nightmare->nightmareLevelsEnabled && nightmare->nightmareLevelsIntroForced))
    return false;
  if (BonusCategoryInfo::IsChallenge(category) &&
      !(level >= challenge->challengeLevelsUnlockStartLevel && challenge->challengeLevelsIntroForced))
    return false;
  // Only a progress of exactly -1 lets a chapter be promoted; one that stands at 0 or more is
  // passed over.
  return ProfileManager::Instance()->GetBonusProgress(EnumName(category)) == -1;
}

}  // namespace

BonusMainCategory BonusChapters::ListOf(BonusCategory category) {
  if (BonusCategoryInfo::IsChallenge(category)) return BonusMainCategory::Challenge;
  return BonusCategoryInfo::IsNightmare(category) ? BonusMainCategory::Nightmare : BonusMainCategory::Default;
}

BonusCategory BonusChapters::FindUnfinishedChapter() {
  // The first match in the order of AllBonusCategories wins. A default chapter has 10 levels, so a
  // progress of 9 is unfinished and 10 is finished; -1 counts as unfinished too.
  for (auto category : Configs::SpecialChapterConfig::AllBonusCategories())
    if (Configs::SpecialChapterConfig::IsEnabled(category) &&
        ProfileManager::Instance()->GetBonusProgress(EnumName(category)) < BonusCategoryLevelCount(category))
      return category;
  return BonusCategory::None;
}

int BonusChapters::BonusCategoryLevelCount(BonusCategory category) {
  if (BonusCategoryInfo::IsNightmare(category)) return NMBonusCategoryLevelCount;
  return BonusCategoryInfo::IsChallenge(category) ? ChallengeBonusCategoryLevelCount : DefaultBonusCategoryLevelCount;
}

// The catalogue in the order of the chapter screens.

Ref<Configs::SpecialChapterConfig> BonusChapters::SpecialChapterConfig() {
  // Loaded at the first call and then shared. If no asset is found a new config with its defaults
  // takes its place.
  static const auto config = [] {
    auto found = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::SpecialChapterConfig>();
    return found ? found : New<Configs::SpecialChapterConfig>();
  }();
  return config;
}

void BonusChapters::RefreshCategoryInfos() {
  SpecialChapterConfig()->IsUpdateCachesNeeded = true;
  // References handed out by CategoryInfos point into this map and end here. Adding another
  // category leaves them valid, since std::map does not move its entries.
  categoryInfos.clear();
}

const List<BonusCategoryInfo>& BonusChapters::CategoryInfos(BonusMainCategory mainCategory) {
  auto found = categoryInfos.find(mainCategory);
  if (found == categoryInfos.end())
    found = categoryInfos.emplace(mainCategory, GetBonusCategoriesInOrder(mainCategory)).first;
  return found->second;
}
const List<BonusCategoryInfo>& BonusChapters::CategoryInfos(BonusCategory category) {
  return CategoryInfos(ListOf(category));
}

// Chapters that the player reaches on the map.

bool BonusChapters::PeekForBonusAtLevel(int levelIndex, BonusCategory& promotedChapter) {
  auto catalogue = SpecialChapterConfig();
  auto find = [&](const Configs::SpecialChapterConfig::Levels& levels, auto isWanted) {
    for (auto& [category, level] : levels)
      if (level == levelIndex && isWanted(category) && MayPromote(category, level))
        return promotedChapter = category, true;
    return false;
  };
  // Set before the search, so that the caller has a defined value even when nothing is found;
  // CheckBonusAtLevel passes in an uninitialized one.
  promotedChapter = BonusCategory::None;
  auto& intros = catalogue->IntroLevels();
  // Intro levels come first, and a chapter that has one is not matched by its start level. With an
  // intro at 15 and a start at 20 it can be promoted at 15, but not at 20.
  return find(intros, [](BonusCategory) { return true; }) ||
         find(catalogue->StartLevels(), [&](BonusCategory category) { return !intros.Has(category); });
}

void BonusChapters::CheckBonusAtLevel(int levelIndex) {
  BonusCategory category;
  if (!PeekForBonusAtLevel(levelIndex, category)) return;
  // SetPromotedChapter clears isPromotedFirstTime, so the flag must be set after it. Both stand
  // before the event, where handlers can read them.
  SetPromotedChapter(EnumName(category));
  isPromotedFirstTime = true;
  OnSpecialLevelUnlocked.Raise(category);
}

std::string BonusChapters::PromotedChapter() { return Preferences::GetText(PromotedChapterKey); }
void BonusChapters::SetPromotedChapter(const std::string& chapter) {
  Preferences::SetText(PromotedChapterKey, chapter);
  isPromotedFirstTime = false;
}
bool BonusChapters::IsBonusCategoryUnlockedWithRwOrPay(BonusCategory category) {
  // The presence of the key decides, not its value.
  return Preferences::Has(UnlockKey(category));
}
void BonusChapters::SetBonusCategoryUnlockedWithRwOrPay(BonusCategory category) {
  Preferences::SetInt(UnlockKey(category), 1);
}

bool BonusChapters::TryGetSpecialMapButtonSprite(int levelNo, Ref<Sprite>& activeSprite, Ref<Sprite>& passiveSprite) {
  // Cleared first, so that a level without a special button leaves no earlier sprites with the
  // caller.
  activeSprite = passiveSprite = nullptr;
  auto profile = ProfileManager::Instance();
  // Before the profile is ready the question for the level comes from the remote config, so the
  // map can already be drawn.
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
