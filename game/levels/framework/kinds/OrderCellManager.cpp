#include "engine/animation/Transition.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

struct OrderedPiece {
  Ref<SceneObject> piece;
  std::string sign;  // the same for pieces that may change places
};
RECORD(OrderedPiece, piece, sign)

// Pieces are dragged into a row until it reads, from left to right, as it should. The ending calls NextStep.
class OrderCellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    if (isSolved || Row() != wanted) return;
    isSolved = true;
    Transitions::BeginSet(finalTransitions);
  }

 private:
  std::string Row() const {
    auto row = pieces;
    std::stable_sort(row.begin(), row.end(), [](auto& a, auto& b) { return PlaceOf(a) < PlaceOf(b); });
    std::string signs;
    for (auto& piece : row) signs += piece.sign;
    return signs;
  }
  static float PlaceOf(const OrderedPiece& piece) { return piece.piece->WorldPosition().x; }

  List<OrderedPiece> pieces;
  std::string wanted;
  Ref<SceneObject> finalTransitions;
  bool isSolved = false;

  COMPONENT(OrderCellManager, BaseCellManager)
};
FIELDS(OrderCellManager, pieces, wanted, finalTransitions)
