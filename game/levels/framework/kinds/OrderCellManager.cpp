#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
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
    if (isStraightened) Straighten();
    Transitions::BeginSet(finalTransitions);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& piece : SortedPieces()) places.Add(piece.piece->anchoredPosition);
  }
  void OnFrame() override {
    if (!isCheckedOnDemand && Row() == wanted && !IsOneAboveAnother()) CheckRow();
  }

 private:
  List<OrderedPiece> SortedPieces() const {
    auto row = pieces;
    std::stable_sort(row.begin(), row.end(), [](auto& a, auto& b) { return PlaceOf(a) < PlaceOf(b); });
    return row;
  }
  std::string Row() const {
    std::string signs;
    for (auto& piece : SortedPieces()) signs += piece.sign;
    return signs;
  }
  // On neither side of it, that is.
  bool IsOneAboveAnother() const {
    auto row = SortedPieces();
    auto isAbove = [](auto& a, auto& b) { return PlaceOf(a) == PlaceOf(b); };
    return std::adjacent_find(row.begin(), row.end(), isAbove) != row.end();
  }
  // Squeezed in between others, a piece may cover its neighbour.
  void Straighten() {
    constexpr float Time = 0.3f;
    auto row = SortedPieces();
    for (int i = 0; i < row.Count(); ++i) {
      row[i].piece->Get<Drag>()->EndDrag();
      Tweens::MoveAnchored(row[i].piece, places[i], Time);
    }
  }
  static float PlaceOf(const OrderedPiece& piece) { return piece.piece->WorldPosition().x; }

  List<OrderedPiece> pieces;
  std::string wanted;
  bool isCheckedOnDemand = false;  // a button calls CheckRow
  bool isStraightened = false;     // in the end they stand where the first row stood
  Ref<SceneObject> finalTransitions;
  List<Vector2> places;  // from left to right
  bool isSolved = false;

  COMPONENT(OrderCellManager, BaseCellManager)
};
FIELDS(OrderCellManager, pieces, wanted, isCheckedOnDemand, isStraightened, finalTransitions, CheckRow)
