/*
 * Answers questions about bonus chapters by joining the rows of ChapterTable with sprites held in
 * this shared asset. Start and intro levels are read from the table on first use and kept; the
 * start levels can be read again on request. The sprite and title lookups fall back to a general
 * answer for an unknown category, and the journey checks go by question number alone.
 */
#include "game/features/chapters/SpecialChapterConfig.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "game/config/ChapterTable.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/player/BonusCategoryInfo.hpp"

namespace Core::Configs {

FIELDS(SpecialChapterConfig, RazovuJourneyActiveMapButtonSpriteRevised, RazovuJourneyPassiveMapButtonSpriteRevised,
       TazzelsJourneyActiveMapButtonSpriteRevised, TazzelsJourneyPassiveMapButtonSpriteRevised, introActiveSprites,
       introPassiveSprites, introRibbons, blackFridayLevelSprites)

using Managers::RemoteConfigManager;

namespace {

// Both ends belong to the journey, which makes 24 episodes.
constexpr int JourneyFirstQuestion = 501, JourneyLastQuestion = 524;

}  // namespace

List<BonusCategory> SpecialChapterConfig::AllBonusCategories() {
  List<BonusCategory> categories;
  for (auto& chapter : ChapterTable::Rows())
    if (chapter.IsInCatalogue()) categories.push_back(chapter.category);
  return categories;
}

bool SpecialChapterConfig::IsEnabled(BonusCategory category) {
  // Level 1 stands for the whole chapter: if its file is not found, the chapter is not offered.
  // Emoji also needs its remote switch.
  return (category != BonusCategory::Emoji || RemoteConfigManager::LevelConfig()->emojiLevelsEnabled) &&
         !Assets::Find("Levels/" + RemoteConfigManager::GetBonusQuestionId(category, 1) + "/Level", {".json"}).empty();
}

const SpecialChapterConfig::Levels& SpecialChapterConfig::StartLevels() {
  // The exchange reads the flag and clears it in one go, so one request causes one new reading.
  // While the map is empty the flag is not looked at and stays as it is.
  if (startLevels.Count() > 0 && !std::exchange(IsUpdateCachesNeeded, false)) return startLevels;
  for (auto& chapter : ChapterTable::Rows())
    if (chapter.IsInCatalogue()) startLevels.Set(chapter.category, chapter.startLevel());
  return startLevels;
}

const SpecialChapterConfig::Levels& SpecialChapterConfig::IntroLevels() {
  if (introLevels.Count() > 0) return introLevels;
  for (auto& chapter : ChapterTable::Rows())
    if (chapter.introLevel) introLevels.Set(chapter.category, chapter.introLevel());
  return introLevels;
}

Ref<Sprite> SpecialChapterConfig::GetSpecialChapterTriviaSprite(BonusCategory category, bool isActive) const {
  // A missing passive picture falls through to the active one, and a category with neither gets
  // the Movie picture.
  if (auto passive = introPassiveSprites.Find(category); passive && !isActive) return *passive;
  auto active = introActiveSprites.Find(category);
  return active ? *active : introActiveSprites.Get(BonusCategory::Movie, nullptr);
}

Ref<Sprite> SpecialChapterConfig::GetSpecialChapterTitleRibbon(BonusCategory category) const {
  return introRibbons.Get(BonusCategoryInfo::IsNightmare(category) ? "Nightmare" : "Revised", nullptr);
}

bool SpecialChapterConfig::TryGetTitleTexts(BonusCategory category, std::string& key, std::string& fallback) {
  auto chapter = ChapterTable::Find(category);
  bool isKnown = chapter && chapter->IsInCatalogue();
  key = isKnown ? chapter->titleKey : "Trivia";
  fallback = isKnown ? chapter->title : "Trivia";
  return isKnown;
}

Ref<Sprite> SpecialChapterConfig::GetGenericLevelSprite(BonusCategory category, int currentIndex, int& next) const {
  next = currentIndex;
  if (!BonusCategoryInfo::IsBlackFriday(category)) {
    LogOf(*this).Error("No generic image is defined for selected category " + EnumName(category));
    return nullptr;
  }
  int count = blackFridayLevelSprites.Count();
  if (count == 0) return LogOf(*this).Error("There are no generic images."), nullptr;
  // With 4 pictures, currentIndex 5 gives picture 1 and next 2, and 3 gives picture 3 and next 0.
  // A negative index counts as 0, since % would keep its sign.
  int index = std::max(0, currentIndex) % count;
  next = (index + 1) % count;
  return blackFridayLevelSprites[index];
}

bool SpecialChapterConfig::IsRazovuJourneyLevel(const std::string& questionNo, int& journeyLevelIndex) {
  int32_t number = 0;
  bool isEpisode = ParseInt(questionNo, number) && number >= JourneyFirstQuestion && number <= JourneyLastQuestion;
  // 501 is episode 1 and 524 is episode 24. Other numbers, or text that does not parse, give 0 and
  // false.
  journeyLevelIndex = isEpisode ? number - JourneyFirstQuestion + 1 : 0;
  return isEpisode;
}

bool SpecialChapterConfig::IsTazzelsJourneyLevel(const std::string& questionNo) {
  static const List<std::string> questions{"558", "561", "568", "573", "562", "563"};
  return questions.Contains(questionNo);
}

void SpecialChapterConfig::OnValidate() {
  for (auto category : AllBonusCategories()) {
    auto& active = introActiveSprites[category];
    auto& passive = introPassiveSprites[category];
    if (!active) LogOf(*this).Error(EnumName(category) + " does not have active sprite");
    // The active picture stands in for a missing passive one and is stored, so the reference into
    // the map matters here.
    if (!passive) passive = active;
  }
}

}  // namespace Core::Configs
