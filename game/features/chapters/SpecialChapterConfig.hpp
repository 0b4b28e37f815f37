#pragma once
#include "engine/core/Table.hpp"
#include "engine/draw/Sprite.hpp"
#include "game/config/Chapters.hpp"

namespace Core::Configs {

// The catalogue of bonus chapters: where each opens on the map, its title and its pictures.
class SpecialChapterConfig : public Shared {
 public:
  using Levels = OrderedMap<BonusCategory, int>;

  static List<BonusCategory> AllBonusCategories();
  // Whether it is offered, and its levels are in the game.
  static bool IsEnabled(BonusCategory category);
  bool IsUpdateCachesNeeded = false;  // start levels have to be read again
  const Levels& StartLevels();
  // Of chapters that are shown to the player at a level of their own.
  const Levels& IntroLevels();

  Ref<Sprite> GetSpecialChapterTriviaSprite(BonusCategory category, bool isActive) const;
  Ref<Sprite> GetSpecialChapterTitleRibbon(BonusCategory category) const;
  // False, with a general title, for what is no chapter of its own.
  static bool TryGetTitleTexts(BonusCategory category, std::string& key, std::string& fallback);
  // Goes round the general level pictures; next is the place to go on from.
  Ref<Sprite> GetGenericLevelSprite(BonusCategory category, int currentIndex, int& next) const;

  // Questions that tell the two characters' journeys.
  static bool IsRazovuJourneyLevel(const std::string& questionNo, int& journeyLevelIndex);
  static bool IsTazzelsJourneyLevel(const std::string& questionNo);
  Ref<Sprite> RazovuJourneyActiveMapButtonSpriteRevised, RazovuJourneyPassiveMapButtonSpriteRevised,
      TazzelsJourneyActiveMapButtonSpriteRevised, TazzelsJourneyPassiveMapButtonSpriteRevised;

  void OnValidate() override;

 private:
  OrderedMap<BonusCategory, Ref<Sprite>> introActiveSprites, introPassiveSprites;
  OrderedMap<std::string, Ref<Sprite>> introRibbons;
  List<Ref<Sprite>> blackFridayLevelSprites;
  Levels startLevels, introLevels;

  COMPONENT(SpecialChapterConfig, Shared)
};

}  // namespace Core::Configs
