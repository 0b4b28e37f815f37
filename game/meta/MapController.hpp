#pragma once
#include "engine/ui/ScrollView.hpp"
#include "game/meta/LevelCursorController.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/meta/MapPieceController.hpp"
#include "game/meta/TopCrossPromoController.hpp"

namespace Core::UI {

class MapView : public Standalone<EmptyView> {
 public:
  Ref<LevelCursorController> LevelCursor;
  Ref<SceneObject> ScrollContentRect;  // the pages, and over them the cursor
  Ref<ScrollView> scrollRect;

  // What is seen of the map.
  Ref<SceneObject> ContentRootRect();

  COMPONENT(MapView, Standalone<EmptyView>)
};

// The way through all levels, page over page. Pages are made when they come near and then kept.
class MapController : public ViewController<MapView> {
 public:
  Event<int> OnMapButtonClick;
  Event<Ref<Sprite>, const std::string&> OnCharacterButtonClick;
  static inline Event<> AfterNewLevelOpened;

  void ConfigureMap();
  // Goes there at once if it takes no seconds.
  void FocusOnLevel(int levelId, float seconds);
  void ScrollToLastOpenedLevel(float seconds);
  // The cursor walks on from a level that was passed, and AfterNewLevelOpened follows. Not after the last level.
  void PassLevel(int levelId, bool isSkipped);
  void UpdateMapPieces();
  bool TryGetButton(int levelId, Ref<MapButtonController>& button) const;

  void AddHandlers() override;

 private:
  void OnFirstOpened();
  void OnScrolled();
  void KeepOnMap();
  void UpdateNextCharacter();

  void RefreshMapPieces();
  void RefreshCursorVisibility();
  void OpenPieces(int lowest, int highest);
  void InitializeMapPiece(int index);
  void CreateTopCrossPromo();
  void RefreshTopCrossPromo();

  int PieceOf(int levelId) const;
  const Configs::MapButtonInfo* FindLevel(int levelId) const;
  Ref<MapCharacterButtonController> FindCharacter(int characterIndex) const;
  void SetContentHeight(float y);
  Routine LevelFocusRoutine(Vector2 buttonPosition, float seconds);
  void RunLevelTransition(int previousLevel, int lastLevel, float seconds);
  Routine LevelTransitionRoutine(Ref<MapButtonController> next, Ref<MapCharacterButtonController> character,
                                 Vector2 from, Vector2 to, float seconds);

  Ref<Configs::MapConfig> config;
  OrderedMap<int, Ref<MapPieceController>> _availableMapPieces;  // from the lowest one, 0, up
  int minVisibleMapIndex = -1, maxVisibleMapIndex = -1;
  float minVisibleMapConstant = 0, maxVisibleMapConstant = 0;
  float minPossibleScrollHeight = std::numeric_limits<float>::lowest();
  Ref<TopCrossPromoController> _topCrossPromo;
  bool isFirstOpened = false, isActiveLevelVisible = true;
  bool isAdvancing = false;       // a touch brings the cursor to its end at once
  int unlockedProdigyIndex = -1;  // of a character that the next advance shows

  COMPONENT(MapController, ViewController<MapView>)
};

}  // namespace Core::UI
