#pragma once
#include <map>

#include "engine/animation/Skeleton.hpp"
#include "engine/draw/Sprite.hpp"
#include "engine/scene/Component.hpp"

namespace Core::UI {
class MapCharacterController;
class MapPieceController;
class TopCrossPromoController;
}  // namespace Core::UI

// What the scrolling level map is made of.
namespace Core::Configs {

class MapCharacterData : public Shared {
 public:
  Ref<SceneObject> Character;

  COMPONENT(MapCharacterData, Shared)
};

struct MapCharacterInfo {
  int CharacterIndex = 0;
  Ref<SceneObject> MapCharacterTemplate;
  std::string CharacterPath, InfoCardKey;

  Ref<UI::MapCharacterController> MapCharacterController();
  Ref<Sprite> CharacterSprite();
  Ref<SkeletonData> Figure();  // to be seen moving
  Ref<SceneObject> InstantiateCharacter(Ref<SceneObject> parent);

 private:
  Ref<SceneObject> Character();
  Ref<MapCharacterData> data;
};

class MapCharactersConfig : public Shared {
 public:
  static constexpr const char* CHARACTER_PATH_FORMAT = "Characters/{0}";
  List<MapCharacterInfo> Characters;

  // For whoever edits the list: numbers them, and gives each of one kind its own card.
  void AssignIndex();

  COMPONENT(MapCharactersConfig, Shared)
};

// One page's picture.
class MapData : public Shared {
 public:
  Ref<SceneObject> Map;
  List<Ref<SceneObject>> NextMaps;  // take turns with it, so that the country changes
  float GetRatio(float referenceWidth);
  Ref<SceneObject> MapOf(int page) const;

 private:
  float _ratio = 197.65625f;

  COMPONENT(MapData, Shared)
};

// Lays the map out in pages.
class MapConfig : public Shared {
 public:
  static constexpr float ReferenceWidth = 100;

  static inline bool IsReady = false;
  static inline Event<> OnReady;  // before the layout is known
  static inline Ref<MapConfig> Instance;

  // One entry a page.
  List<float> MapHeights, CumulativeMapHeights;
  List<int> MapMinLevels, MapMinCharacterIndexes;

  int GetLevelCount(int page) const { return page == 0 ? 15 : 20; }
  int GetCharacterCount(int page) const { return page == 0 ? 3 : 4; }
  std::string GetMapPath(int page) const { return page == 0 ? "Maps/Single0" : "Maps/Single1"; }
  float GetMapRatio(int) const { return singleMapRatio; }
  int GetMapIndex(int) const { return 0; }

  void Initialize(Ref<SceneObject> viewRect, Vector2& scrollableRectSize, int& totalMapCount);
  Ref<UI::MapPieceController> InstantiateMapPiece(Ref<SceneObject> parent, int index, int minLevelIndex);
  bool HasTopCrossPromo() const { return topCrossPromo.Get(); }
  Ref<UI::TopCrossPromoController> InstantiateTopCrossPromo(Ref<SceneObject> parentScroll, Ref<SceneObject> lastButton,
                                                            Ref<SceneObject> contentRect);

 private:
  int CountPages(int levels) const;

  Ref<SceneObject> topCrossPromo;
  float singleMapRatio = 0;  // height of a page for 100 units of width
  int mapPageCount = 0;
  Vector2 _viewRectSize;
  std::map<int, MapCharacterInfo> repeatedCharacters;  // by slot

  COMPONENT(MapConfig, Shared)
};

struct GiftRow {
  int Min = 0;
  List<int> GiftIndex;
};
struct Gift {
  int Amount = 0, GiftType = 0;  // by the numbers of RewardType
};
struct MapGifts {
  List<GiftRow> Rows;
  List<Gift> Gifts;
};

// Gifts and lucky-wheel spins on the map's levels.
class MapGiftsConfig : public Shared {
 public:
  std::string MapGiftsJson;

  const MapGifts& Gifts();
  static bool PastLevelCheck(int level);
  static bool IsGiftClaimed(int level);
  static bool IsLuckyWheelClaimed(int level);
  static bool CheckGift(int level);
  static bool CheckLuckyWheel(int level);
  bool TryGetGift(int level, Gift& gift);
  static void SetGiftClaimed(int level);
  static void SetLuckyWheelClaimed(int level);

 private:
  std::shared_ptr<MapGifts> mapGifts;

  COMPONENT(MapGiftsConfig, Shared)
};

}  // namespace Core::Configs
