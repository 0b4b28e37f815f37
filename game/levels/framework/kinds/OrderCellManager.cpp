#include "engine/animation/Transition.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

struct OrderedPiece {
  Ref<SceneObject> piece;
  std::string sign;  // the same for pieces that may change places
};
RECORD(OrderedPiece, piece, sign)

// Pieces are dragged into a row until it reads, from left to right, as it should. The ending calls NextStep.
class OrderCellManager : public BaseCellManager {
 public:
  void CheckRow() {
    if (isSolved) return;
    if (Row() != wanted) return EndWithFailure();
    isSolved = true;
    for (auto& piece : pieces)
      if (auto drag = piece.piece->Get<Drag>()) drag->SetEnabled(false);
    Transitions::BeginSet(finalTransitions);
  }

  void OnFrame() override {
    if (!isCheckedOnDemand && Row() == wanted) CheckRow();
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
  bool isCheckedOnDemand = false;  // a button calls CheckRow
  Ref<SceneObject> finalTransitions;
  bool isSolved = false;

  COMPONENT(OrderCellManager, BaseCellManager)
};
FIELDS(OrderCellManager, pieces, wanted, isCheckedOnDemand, finalTransitions, CheckRow)
