#pragma once
#include <map>

#include "engine/scene/Component.hpp"

namespace PellucorGames::UlvastModule {

// A long list of ranks, of which only those in sight have a row. It slides from one rank to another.
class BoardViewController : public Component {
 public:
  int boardLength = 200;  // ranks

  Event<Ref<SceneObject>, int, bool> OnItemDisplayedInSlider;  // a row, its rank, and whether it came or went
  Event<> OnSlidingComplete;

  // Puts the rank into the middle, as far as the list reaches. Only the final one completes the sliding.
  void Focus(int rank, bool isFinalRank, float duration);

  void OnCreated() override;

 private:
  Routine Slide(float target, bool isFinalRank, float duration);
  void Finish(bool isFinalRank);
  int KeepInside(int rank) const;
  float GetTargetLocalPosition(int rank) const;
  void MoveTo(float height);
  void GetOverlappedIndexes();
  void CheckBorders();
  void GetItem(int rank);
  void ReleaseItem(int rank);
  void ReleaseAll();
  void CreateItem();

  int preload = 6;                 // rows made in advance, or as many as a slide needs
  bool limitWithPreloaded = true;  // and no others
  int displayedItemCount = 5;
  Ref<SceneObject> boardItemTemplate, viewArea, contentArea, cacheParent;
  float unitItemHeight = 0, viewAreaConstant = 0;
  List<Ref<SceneObject>> pool;
  std::map<int, Ref<SceneObject>> allocatedItems;
  int minIndexOverlapped = 1, maxIndexOverlapped = 0;
  Handle sliding;

  COMPONENT(BoardViewController, Component)
};

}  // namespace PellucorGames::UlvastModule
