/*
 * Moves the level cursor and runs the pointer at the screen edge. At rest the pivot bobs in an
 * endless loop while the object stands still. For a walk the loop is killed, the object itself
 * moves, and the bobbing starts again on arrival. The edge pointer gets the same face, and its tap
 * is passed on as an event of the cursor.
 */
#include "game/meta/LevelCursorController.hpp"

#include "game/ui/widgets/ButtonSfxController.hpp"

namespace Core::UI {

FIELDS(MissingLevelCursorView, CharacterIcon, button)
FIELDS(MissingLevelCursorController, topPadding, bottomPadding)
FIELDS(LevelCursorController, transitionAmount, cursorPivot, missingLevelCursor, activeCharacterImage)

namespace {

// HopSeconds is for one way, so up and down take 3 seconds together.
constexpr float HopSeconds = 1.5f, PulseAmount = 1.1f;

}  // namespace

// The pointer at the edge.

void MissingLevelCursorController::AddHandlers() {
  view->button->click.Add(this, [this] {
    OnClick.Raise();
    ButtonSfxController::PlayEffect(view->ContentRoot, {1, 1}, true, PulseAmount);
  });
}

void MissingLevelCursorController::Open(bool missingAtTop) {
  // Placed first, so that it opens at the right edge.
  Place(missingAtTop);
  ViewController::Open();
}

// It points to the edge, and the face stays upright.
void MissingLevelCursorController::Place(bool atTop) {
  auto root = view->ContentRoot;
  root->anchorMin = root->anchorMax = {0.5f, atTop ? 1.0f : 0.0f};
  // The offset leads inward from either edge: by default 480 down from the top or 430 up from the
  // bottom.
  root->anchoredPosition = {0, atTop ? -topPadding : bottomPadding};
  root->SetWorldAngles({0, 0, atTop ? 0.0f : 180.0f});
  if (view->CharacterIcon) view->CharacterIcon->object->SetWorldAngles({});
}

void MissingLevelCursorController::SetCharacter(Ref<Sprite> characterSprite) {
  if (view->CharacterIcon) view->CharacterIcon->sprite = characterSprite;
}

// The cursor.

void LevelCursorController::OnCreated() {
  if (missingLevelCursor) missingLevelCursor->OnClick.Add(this, [this] { OnMissingLevelCursorClick.Raise(); });
  // If a walk has already begun, its end starts the bobbing.
  if (!isInTransition) Bob();
}

void LevelCursorController::SetCharacter(Ref<Sprite> activeSprite) {
  if (activeCharacterImage) activeCharacterImage->sprite = activeSprite;
  if (missingLevelCursor) missingLevelCursor->SetCharacter(activeSprite);
}

void LevelCursorController::SetMissingState(bool isMissing, bool isMissingAtTop) {
  if (!missingLevelCursor) return;
  if (isMissing) missingLevelCursor->Open(isMissingAtTop);
  else missingLevelCursor->Close();
}

void LevelCursorController::Bob() {
  if (mySequence) mySequence->Kill();
  // Each loop starts from zero, wherever the last one was killed.
  cursorPivot->SetLocalPosition({});
  auto hop = [&](float height) {
    return Tweens::MoveLocal(cursorPivot, {0, height, 0}, HopSeconds)->SetEase(Ease::InOutSine);
  };
  mySequence = Sequence::Make(this)->Append(hop(transitionAmount))->Append(hop(0));
  mySequence->SetLoops(-1);
}

void LevelCursorController::SetIsInTransition(bool on) {
  isInTransition = on;
  if (!on) Bob();
  else if (mySequence) mySequence->Kill();
}

void LevelCursorController::RunLevelTransition(Vector2 firstPosition, Vector2 secondPosition, float seconds) {
  SetIsInTransition(true);
  SetPosition(firstPosition);
  // The killed loop leaves the pivot at some height, which would be carried along the whole walk.
  cursorPivot->SetLocalPosition({});
  walk =
      Tweens::MoveLocal(object, {secondPosition.x, secondPosition.y, 0}, seconds)->OnComplete([this, secondPosition] {
        SetIsInTransition(false);
        SetPosition(secondPosition);
      });
}
void LevelCursorController::ArriveAtOnce() {
  // A walk that has ended, or none at all, is left alone.
  if (walk && walk->IsPlaying()) walk->Complete();
}

}  // namespace Core::UI
