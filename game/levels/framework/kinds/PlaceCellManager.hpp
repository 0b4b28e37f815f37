#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// Something that can be dragged. It fits the places that have its sign; if none has, it only misleads.
struct LoosePiece {
  Ref<SceneObject> piece;
  std::string sign;
  int after = 0;                // how many must lie where they belong before it
  Ref<SceneObject> shyOf;       // fits only while this piece is well away from both their homes, or has found its place
  bool isCentred = true;        // off: it stays where it was let go, or its transition moves it
  bool isFree = false;          // let go elsewhere it stays there
  Ref<SceneObject> transition;  // once it lies where it belongs
};

struct PiecePlace {
  Ref<SceneObject> place;
  std::string sign;
  float reach = 0;              // 0: half its height
  int room = 1;                 // pieces that it takes
  bool whenLetGo = false;       // not what is only carried past
  Ref<SceneObject> transition;  // once it has taken one
  Ref<SceneObject> refusal;     // when it is offered something else
};

// Things are dragged where they belong; what is let go elsewhere goes back. A place that has a Drag, or stands on
// something that has one, can also be brought to them. The ending calls NextStep.
class PlaceCellManager : public BaseCellManager {
 public:
  void OnStarted() override;
  void OnFrame() override;

 protected:
  bool IsComplete() const;

  List<LoosePiece> pieces;
  List<PiecePlace> places;
  int halfway = 0;  // so many pieces lie where they belong
  Ref<SceneObject> halfwayTransitions, finalTransitions;

 private:
  struct Way {
    Vector2 home;
    bool isPlaced = false;
  };

  Vector3 MiddleOf(const SceneObject& thing) const;
  // From its middle to the place's reach; 0 or less within that.
  float WayTo(const PiecePlace& place, const LoosePiece& piece) const;
  bool IsAway(const SceneObject& thing, Vector2 shyOne) const;
  bool Takes(const PiecePlace& place, int piece) const;
  void Put(int piece, int place);
  void OnLetGo(int piece);

  List<Way> ways;   // one for each piece
  List<int> taken;  // by each place
  int placed = 0;

  COMPONENT(PlaceCellManager, BaseCellManager)
};
