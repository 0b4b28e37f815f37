#pragma once
#include "game/levels/framework/toolkit/TouchQueue.hpp"
#include "game/minigames/watersort/Holder.hpp"

// Pours coloured water from glass to glass until every colour has one of its own, or, with a recipe, until one glass
// holds exactly that.
class WaterSortGameController : public Component {
 public:
  Event<float> OnSuccessDelegate;  // with the seconds that its ending takes
  Event<> OnDecided;               // by a pour that is still to be seen

  // The number of a level among the plain ones or those with a recipe.
  void SetLevelData(int index, bool isExtended);
  void ResetGame();
  void OnClickHolder(Ref<Holder> holder) { _tapped.Add({holder, nullptr}); }
  // Offers the extra glass for a video.
  void OnHint();
  // Where so many glasses stand, in steps of the layout.
  static List<Vector2> PositionsForHolders(int count, bool isExtended);

  // What one glass has to hold; nothing where colours are sorted.
  const List<LiquidData>& Recipe() const { return _winningLiquids; }
  bool HasRecipe() const { return !_winningLiquids.empty(); }
  const List<Ref<Holder>>& Holders() const { return _holders; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  struct Tap {
    Ref<Holder> holder, dragged;  // onto it, if any
  };

  void LoadLevel();
  void ShowStands(const List<Vector2>& places);
  void ShowRecipe();
  Ref<Holder> HolderAt(Vector2 place) const;
  void OnLetGo(Ref<Finger> finger);
  void Choose(Ref<Holder> holder);
  void Drop(Ref<Holder> source, Ref<Holder> target);
  bool MayPour(const Holder& source, const Holder& target) const;
  void Pour(Ref<Holder> source, Ref<Holder> target);
  void PauseGame();
  void CheckAndGameOver();
  bool IsSolved(Ref<Holder>& winning) const;
  bool IsSorted() const;
  void OverTheGame(Ref<Holder> winningHolder);
  Routine ShowWin(Ref<Holder> winningHolder);
  void ShowRewardedFromColorWaterSortGamePlay();
  void AfterRewardedAdWatched();

  bool hasRewardedHolder = false;
  Ref<Holder> _holderTemplate;
  Ref<SceneObject> _holderParent;
  List<Ref<SceneObject>> _stands;  // one for each row
  Vector2 _layoutStep{96, 81};
  WaterColorSortLevel _levelHolderData;  // where there is no other
  List<WaterColorSortLevel> _levelList, _extendedLevelList;
  List<LevelColumn> _winningHolders;  // the recipes of the extended levels
  Ref<SceneObject> _winParticles, _smilingFace, _extendedVersionObjects;
  List<Ref<Image>> _winningHolderLiquids;  // the recipe's picture, a square for each unit
  Vector2 _successHolderLocation;

  WaterColorSortLevel _selectedLevelData;
  LevelColumn _winningHolderData;
  List<LiquidData> _winningLiquids;
  List<Ref<Holder>> _holders;
  TouchQueue<Tap> _tapped;
  Ref<Holder> _putDown;  // by the last tap
  Handle _pour;
  bool IsTransfer = false, _isRewardGiven = false, _isOver = false;

  COMPONENT(WaterSortGameController, Component)
};
