#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

struct OrderedPiece {
  Ref<SceneObject> piece;
  std::string sign;  // the same for pieces that may change places
  float height = 0;  // where it stands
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
    if (isKeptInRow) StandInRow(SortedPieces());
    Transitions::BeginSet(finalTransitions);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& piece : SortedPieces()) places.Add(piece.piece->anchoredPosition);
    if (!isKeptInRow) return;
    for (auto& piece : pieces) {
      piece.height = piece.piece->anchoredPosition.y;
      auto drag = piece.piece->Get<Drag>();
      drag->begin.Add(this, [moved = piece.piece] { Tweens::KillAll(moved); });
      drag->end.Add(this, [this, moved = piece.piece] { MoveUp(moved); });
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
  // It takes the nearest place, and the others make room.
  void MoveUp(const Ref<SceneObject>& moved) {
    if (isSolved) return;
    auto way = [&](Vector2 place) { return std::fabs(place.x - moved->anchoredPosition.x); };
    auto nearest = std::min_element(places.begin(), places.end(), [&](auto a, auto b) { return way(a) < way(b); });
    auto row = SortedPieces();
    auto piece = std::find_if(row.begin(), row.end(), [&](auto& other) { return other.piece == moved; });
    auto target = row.begin() + (nearest - places.begin());
    if (piece < target) std::rotate(piece, piece + 1, target + 1);
    else std::rotate(target, piece, piece + 1);
    StandInRow(row);
  }
  // What another finger still holds comes later.
  void StandInRow(const List<OrderedPiece>& row) {
    constexpr float Time = 0.25f;
    for (int i = 0; i < row.Count(); ++i)
      if (!row[i].piece->Get<Drag>()->isDragging)
        Tweens::MoveAnchored(row[i].piece, Vector2(places[i].x, row[i].height), Time);
  }
  static float PlaceOf(const OrderedPiece& piece) { return piece.piece->WorldPosition().x; }

  List<OrderedPiece> pieces;
  std::string wanted;
  bool isCheckedOnDemand = false;  // a button calls CheckRow
  bool isKeptInRow = false;        // whatever is let go takes a place there, on its own height
  Ref<SceneObject> finalTransitions;
  List<Vector2> places;  // from left to right
  bool isSolved = false;

  COMPONENT(OrderCellManager, BaseCellManager)
};
FIELDS(OrderCellManager, pieces, wanted, isCheckedOnDemand, isKeptInRow, finalTransitions, CheckRow)
