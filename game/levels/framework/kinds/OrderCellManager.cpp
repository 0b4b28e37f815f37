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
    if (isStraightened) Straighten(SortedPieces());
    Transitions::BeginSet(finalTransitions);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& piece : SortedPieces()) places.Add(piece.piece->anchoredPosition);
    if (!isStraightened) return;
    for (auto& each : pieces) {
      auto piece = each.piece;
      auto drag = piece->Get<Drag>();
      drag->begin.Add(this, [this, piece] { Tweens::KillAll(piece), liftedAt = piece->anchoredPosition; });
      drag->end.Add(this, [this, piece] { OnLetGo(piece); });
    }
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
  // Whoever is let go on another takes its place.
  void OnLetGo(Ref<SceneObject> piece) {
    constexpr float Beside = 0.45f;  // of the way to the next place
    if (isSolved) return;
    Vector2 there = piece->anchoredPosition;
    piece->anchoredPosition.x += std::copysign(Beside * (places[1].x - places[0].x), there.x - liftedAt.x);
    auto row = SortedPieces();
    piece->anchoredPosition = there;
    Straighten(row);
  }
  // Squeezed in between others, a piece may cover its neighbour.
  void Straighten(const List<OrderedPiece>& row) {
    constexpr float Time = 0.3f;
    for (int i = 0; i < row.Count(); ++i) {
      row[i].piece->Get<Drag>()->EndDrag();
      Tweens::MoveAnchored(row[i].piece, places[i], Time);
    }
  }
  static float PlaceOf(const OrderedPiece& piece) { return piece.piece->WorldPosition().x; }

  List<OrderedPiece> pieces;
  std::string wanted;
  bool isCheckedOnDemand = false;  // a button calls CheckRow
  bool isStraightened = false;     // let go, they stand where the first row stood
  Ref<SceneObject> finalTransitions;
  List<Vector2> places;  // from left to right
  Vector2 liftedAt;
  bool isSolved = false;

  COMPONENT(OrderCellManager, BaseCellManager)
};
FIELDS(OrderCellManager, pieces, wanted, isCheckedOnDemand, isStraightened, finalTransitions, CheckRow)
