/*
 * Moves one piece between its scattered place, the finger and its slot with short tweens, and
 * keeps IsSolved in step. Slot must be set before Cut or MoveToSlot. SetScatteredPosition stores
 * the place and scale to which ReturnToScatteredPosition later flies back.
 */
#include "game/minigames/jigsaw/JigsawPiece.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"

FIELDS(JigsawPiece, (drag, Needed()), (JigsawImage, Needed()), (Title, Needed()))

namespace {

constexpr float FlightTime = 0.125f, GrowingTime = 0.12f;

}  // namespace

void JigsawPiece::OnCreated() { drag->begin.Add(this, &JigsawPiece::OnDragBegin); }

void JigsawPiece::Cut(Ref<Sprite> picture, Vector2 whole) {
  object->SetSize(Slot->Size());
  JigsawImage->sprite = std::move(picture);
  JigsawImage->object->SetSize(whole);
  // The whole picture is shifted against the slot, so that the slot's part comes to lie in the
  // piece: a slot at (100, -50) puts the picture at (-100, 50).
  JigsawImage->object->SetLocalPosition(-Vector2(Slot->LocalPosition()));
}

void JigsawPiece::SetScatteredPosition(Vector2 place, float scale) {
  Tweens::KillAll(object);
  ScatteredPosition = place, _scatteredScale = scale;
  IsSolved = false;
  drag->interactable = true;
  object->SetLocalPosition(place);
  object->SetLocalAngles({});  // tapped just before, it still tilted
  object->localScale = {scale, scale, 1};
}

void JigsawPiece::OnDragBegin() {
  IsSolved = false;
  Tweens::KillAll(object);
  object->SetSiblingIndex(object->Parent()->ChildCount());
  Tweens::Scale(object, 1, GrowingTime);
}

// Nobody can catch it on its way.
void JigsawPiece::ReturnToScatteredPosition() {
  IsSolved = false;
  drag->interactable = false;
  Tweens::Scale(object, _scatteredScale, FlightTime);
  Tweens::MoveLocal(object, ScatteredPosition, FlightTime)->Snapping()->OnComplete([this] {
    drag->interactable = true;
  });
}

void JigsawPiece::MoveToSlot(std::function<void()> done) {
  // Set before the flight, so the piece counts as solved 0.125 seconds before done is called.
  IsSolved = true;
  Tweens::Move(object, Slot->WorldPosition(), FlightTime)->SetEase(Ease::InCirc)->OnComplete(std::move(done));
}

List<Vector2> JigsawPiece::Corners() const {
  constexpr float Inside = 10;
  // A piece of 200 by 100 gives a half of (90, 40).
  Vector2 half = object->Size() / 2 - Vector2{Inside, Inside};
  List<Vector2> corners;
  for (Vector2 side : {Vector2{-1, -1}, Vector2{1, -1}, Vector2{1, 1}, Vector2{-1, 1}})
    corners.push_back(object->ToWorld(half * side));
  return corners;
}

bool JigsawPiece::Covers(Vector2 point) const {
  // Compared in the piece's own space, so its scale and tilt need no care here. The edge itself
  // counts as covered.
  Vector2 place = object->ToLocal(point), half = object->Size() / 2;
  return std::fabs(place.x) <= half.x && std::fabs(place.y) <= half.y;
}
