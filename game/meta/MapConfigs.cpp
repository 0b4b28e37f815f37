/*
 * Lays out the pages of the map, builds them with their characters and decides which levels carry
 * a gift or a lucky wheel. MapConfig::Initialize has to run before InstantiateMapPiece, because it
 * fills the lists of heights, first levels and first characters by which a page is placed and
 * filled. Maps and characters are loaded by path on demand, and claimed gifts are remembered in
 * Preferences.
 */
#include "game/meta/MapConfigs.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/MapPieceController.hpp"
#include "game/meta/TopCrossPromoController.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::Configs {

FIELDS(MapCharacterData, Character)
RECORD(MapCharacterInfo, CharacterIndex, MapCharacterTemplate, CharacterPath, InfoCardKey)
FIELDS(MapCharactersConfig, Characters)
FIELDS(MapData, Map, NextMaps, _ratio)
FIELDS(MapConfig, topCrossPromo, singleMapRatio)
RECORD(GiftRow, Min, GiftIndex)
RECORD(Gift, Amount, GiftType)
RECORD(MapGifts, Rows, Gifts)
FIELDS(MapGiftsConfig, MapGiftsJson)

using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

Ref<SceneObject> MapCharacterInfo::Character() {
  // Kept after the first load. A failed load leaves data empty, so the next call tries again, and
  // the methods built on this one return null.
  if (!data) data = Assets::Load<MapCharacterData>(CharacterPath);
  return data ? data->Character : nullptr;
}
Ref<UI::MapCharacterController> MapCharacterInfo::MapCharacterController() {
  auto character = Character();
  return character ? character->Get<UI::MapCharacterController>() : nullptr;
}
Ref<Sprite> MapCharacterInfo::CharacterSprite() {
  auto controller = MapCharacterController();
  return controller ? controller->InfoImage : nullptr;
}
Ref<SkeletonData> MapCharacterInfo::Figure() {
  auto character = Character();
  // Looks through inactive children as well, so a figure that is switched off is still found.
  auto figure = character ? character->GetDown<Skeleton>(WithInactive) : nullptr;
  return figure ? figure->data : nullptr;
}
Ref<SceneObject> MapCharacterInfo::InstantiateCharacter(Ref<SceneObject> parent) {
  auto character = Character();
  return character ? Copy(character, parent) : nullptr;
}

// Gives each character its place in the list and one of its card keys. If a kind with two keys
// appears three times, earlier is 0, 1 and 2, and the keys taken are 0, 1 and 0.
void MapCharactersConfig::AssignIndex() {
  std::map<std::string, int> seen;
  for (int i = 0; i < Characters.Count(); ++i) {
    auto& character = Characters[i];
    // The kind is the last part of the path. Without a slash rfind gives npos, and adding 1 wraps
    // to 0, so the whole path is taken.
    auto kind = character.CharacterPath.substr(character.CharacterPath.rfind('/') + 1);
    int earlier = seen[kind]++;
    auto controller = character.MapCharacterController();
    if (!controller || controller->InfoCardKeys.empty()) {
      LogOf(*this).Error(kind + " has no specified index.");
      continue;
    }
    character.CharacterIndex = i;
    character.InfoCardKey = controller->InfoCardKeys[earlier % controller->InfoCardKeys.Count()];
  }
}

float MapData::GetRatio(float referenceWidth) {
  // 0 stands for not yet computed. Once stored, the value no longer depends on the width that is
  // passed.
  if (_ratio != 0) return _ratio;
  if (!Map) return LogOf(*this).Error("Map Data has no Map inside."), 1;
  // This is the height the map has when stretched to the reference width: for 1000 and a map of
  // 500 by 800 it is 1000 / 500 * 800 = 1600.
  return _ratio = referenceWidth / Map->Size().x * Map->Size().y;
}

Ref<SceneObject> MapData::MapOf(int page) const {
  // The pages take turns. With two NextMaps, pages 0, 1, 2 and 3 get Map, the first, the second
  // and Map again.
  int turn = page % (NextMaps.Count() + 1);
  return turn == 0 ? Map : NextMaps[turn - 1];
}

// One more than the levels need, so that the map never ends with them.
int MapConfig::CountPages(int levels) const {
  // With 10 levels on each page and 25 levels, sum goes 10, 20, 30 and count ends at 3, so 4 pages
  // come out. The loop relies on pages that add levels, or it would not end.
  int count = 0, sum = 0;
  // If the first page alone holds them, no further page is added.
  if (GetLevelCount(0) >= levels) return 1;
  while (sum <= levels) sum += GetLevelCount(count++);
  return count + 1;
}

void MapConfig::Initialize(Ref<SceneObject> viewRect, Vector2& scrollableRectSize, int& totalMapCount) {
  // Set before OnReady is raised, so that a listener can already reach the config. The page lists
  // are filled after that.
  Instance = this;
  IsReady = true;
  OnReady.RaiseGuarded();
  totalMapCount = mapPageCount = CountPages(ProfileManager::Instance()->LevelCount());
  // The size is read right below, so a pending layout has to be carried out first.
  if (auto canvas = Canvas::Of(viewRect)) canvas->LayoutNow();
  _viewRectSize = viewRect->Size();
  // Initialize may run again, and old entries would shift the index of each page.
  MapHeights.clear(), CumulativeMapHeights.clear(), MapMinLevels.clear(), MapMinCharacterIndexes.clear();
  float height = 0;
  // Levels count from 1 and characters from 0. With 10 levels and 2 characters on each page, page
  // 2 starts at level 21 and character 4.
  for (int page = 0, level = 1, character = 0; page < mapPageCount; ++page) {
    MapHeights.push_back(_viewRectSize.x / ReferenceWidth * GetMapRatio(page));
    // Holds the upper end of each page, its own height included.
    CumulativeMapHeights.push_back(height += MapHeights.back());
    MapMinLevels.push_back(level);
    MapMinCharacterIndexes.push_back(character);
    level += GetLevelCount(page), character += GetCharacterCount(page);
  }
  scrollableRectSize = {_viewRectSize.x, height};
}

Ref<UI::MapPieceController> MapConfig::InstantiateMapPiece(Ref<SceneObject> parent, int index, int minLevelIndex) {
  // The index must be below the page count from Initialize, since the height lists are read with
  // it.
  auto data = Assets::Load<MapData>(GetMapPath(index));
  if (!data || !data->Map) return LogOf(*this).Error("There is no map page " + GetMapPath(index)), nullptr;
  auto page = Copy(data->MapOf(index), parent);
  page->name = Format("Map{0}", index);
  page->SetSize({_viewRectSize.x, MapHeights[index]});
  // The middle of the page's own stretch: with pages 800 high, page 1 lies at 1600 - 400 = 1200.
  page->anchoredPosition = {0, CumulativeMapHeights[index] - MapHeights[index] / 2};
  auto piece = page->Get<UI::MapPieceController>();
  if (!piece) return nullptr;

  auto manager = LevelManager::Instance();
  int known = manager->MaxCharacterCount(), wanted = piece->MapCharacterButtons().Count();
  // With no known characters slot % known would divide by zero, so wanted drops to 0 and the loop
  // below does not run.
  if (known == 0 && wanted > 0) LogOf(*this).Error("There are no map characters."), wanted = 0;
  List<MapCharacterInfo*> characters;
  // Slots run on across the pages. With 5 known characters and a page that starts at slot 4 and
  // wants three, slot 4 is a character itself, and slots 5 and 6 repeat characters 0 and 1.
  for (int slot = MapMinCharacterIndexes[index]; characters.Count() < wanted; ++slot) {
    auto& character = manager->GetCharacterByIndex(slot % known);
    if (slot < known) {
      characters.push_back(&character);
      continue;
    }
    // They come again from the first on.
    auto& repeated = repeatedCharacters[slot];
    // A repeat gets its own record, so that its index differs from the original's. The list keeps
    // pointers to these records, so they must not move while others are added.
    repeated.CharacterIndex = slot;
    repeated.CharacterPath = character.CharacterPath, repeated.InfoCardKey = character.InfoCardKey;
    characters.push_back(&repeated);
  }
  piece->InitializeSubElements(minLevelIndex, ProfileManager::Instance()->LevelCount(), characters, parent);
  return piece;
}

Ref<UI::TopCrossPromoController> MapConfig::InstantiateTopCrossPromo(Ref<SceneObject> parentScroll,
                                                                     Ref<SceneObject> lastButton,
                                                                     Ref<SceneObject> contentRect) {
  auto piece = Copy(topCrossPromo, parentScroll)->Get<UI::TopCrossPromoController>();
  // Refreshed before its Ratio is read for the position below.
  piece->Fitter->Refresh();
  piece->object->SetLocalPosition({0, lastButton->LocalPosition().y + piece->Fitter->Ratio * piece->Spacing, 0});
  piece->ActiveHeight = -contentRect->ToLocal(lastButton->WorldPosition()).y;
  return piece;
}

// Gifts.

namespace {

// Claims are found again by these keys, so a changed format would make claimed gifts look
// unclaimed.
std::string GiftKey(int level) { return Format("PlayerPrefKeyMapGiftsLevel{0:0000}", level); }
std::string WheelKey(int level) { return "PlayerPrefKeyLuckyWheelLevel" + std::to_string(level); }

}  // namespace

const MapGifts& MapGiftsConfig::Gifts() {
  if (!mapGifts) mapGifts = FromJson<MapGifts>(MapGiftsJson);
  // If the JSON cannot be read, an empty set takes its place. It is then not parsed again, and
  // TryGetGift finds no row.
  if (!mapGifts) mapGifts = std::make_shared<MapGifts>();
  return *mapGifts;
}

// Unless past gifts are allowed, the level must not lie before OpenedLevel. A profile that is not
// ready counts as no.
bool MapGiftsConfig::PastLevelCheck(int level) {
  if (RemoteConfigManager::AdmostConfig()->isPastGiftsAccessible) return true;
  auto profile = ProfileManager::Instance();
  return profile->IsReady() && level >= profile->Get<int>("OpenedLevel");
}
bool MapGiftsConfig::IsGiftClaimed(int level) { return Preferences::GetInt(GiftKey(level)) == 1; }
bool MapGiftsConfig::IsLuckyWheelClaimed(int level) { return Preferences::GetInt(WheelKey(level)) == 1; }
void MapGiftsConfig::SetGiftClaimed(int level) { Preferences::SetInt(GiftKey(level), 1); }
void MapGiftsConfig::SetLuckyWheelClaimed(int level) { Preferences::SetInt(WheelKey(level), 1); }

bool MapGiftsConfig::CheckGift(int level) {
  // True for levels 7, 17, 27 and so on, while the gift is reachable and unclaimed.
  return (level == 7 || (level > 10 && level % 10 == 7)) && PastLevelCheck(level) && !IsGiftClaimed(level);
}
bool MapGiftsConfig::CheckLuckyWheel(int level) {
  // True for 11, 21, 31 and so on; level 1 is kept out by the first condition.
  return level > 10 && level % 10 == 1 && PastLevelCheck(level) && !IsLuckyWheelClaimed(level);
}

bool MapGiftsConfig::TryGetGift(int level, Gift& gift) {
  // Cleared first, so a failed call does not leave an older gift with the caller.
  gift = {};
  if (!CheckGift(level)) return false;
  const GiftRow *row = nullptr, *first = nullptr;
  for (auto& one : Gifts().Rows) {
    // Takes the row with the greatest Min below the level. With Min 0, 10 and 20, level 17 gets
    // the row of 10. A Min equal to the level does not count yet.
    if (one.Min < level && (!row || one.Min > row->Min)) row = &one;
    if (one.Min == 0 && !first) first = &one;
  }
  if (!row) row = first;
  if (!row || row->GiftIndex.empty())
    return LogOf(*this).Error("There is no gift for the level " + std::to_string(level)), false;
  // Drawn anew at each call, so two calls for one level can differ. An index listed twice in a row
  // is twice as likely.
  int index = row->GiftIndex[Random::Below(row->GiftIndex.Count())];
  // The index comes from the configuration, so it is checked at both ends before use.
  if (index < 0 || index >= Gifts().Gifts.Count())
    return LogOf(*this).ErrorFormat("{0} is bigger than defined gift count.", index), false;
  // Getting the gift does not claim it; that takes SetGiftClaimed.
  gift = Gifts().Gifts[index];
  return true;
}

}  // namespace Core::Configs
