/*
 * Counts contacts between things in stepSize and starts the finale once it reaches
 * questionStepSize. Three of the levels fix the dropped thing where it lies, and one of these also
 * notes each contact as proof for a typed number. The puzzle moves the piece into the slot
 * instead, counts it only if the pictures match, and otherwise sends it back and ends with a
 * failure. The order within the pair decides which object is fixed, so it must suit the side the
 * listener is on.
 */
#include "game/levels/framework/kinds/DropCellManagers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/kinds/Finale.hpp"
#include "game/levels/framework/toolkit/FliesHome.hpp"

FIELDS(CollisionInputCellManager, effectedObject, finalTransitionTime)
FIELDS(DragTargetCollisionCellManager, finalTranstionStartTime, finalTranstionEndTime, effectedObject, dropSfxSource)
FIELDS(PuzzleCellManager, finalTranstionStartTime, finalTranstionEndTime, effectedObject, rotationSfx, firstSfxSource)
FIELDS(IllusionCellManager, answer, finalTranstionStartTime, finalTranstionEndTime, effectedObject, preSteps)

namespace {

// Place has four such steps, 4 x 0.5 = 2 seconds. FailureTime in SendBack is just as long, so
// change the two together.
constexpr float PlacingTime = 0.5f;

void LogPair(const BaseCellManager& level, const List<Ref<SceneObject>>& pair) {
  LogOf(level).Info("Player: " + pair[0]->name + " Target: " + pair[1]->name);
}

// It stays where it was dropped.
void KeepThere(Ref<SceneObject> piece) {
  Freeze(piece);
  Transitions::BeginSetBelow(piece);
}

}  // namespace

// Sprites are compared by name, so a piece fits every slot with an equally named picture. A
// missing image or sprite on either side gives false, even if both lack it.
bool ShowTheSame(const SceneObject& one, const SceneObject& other) {
  auto image = one.Get<Image>(), otherImage = other.Get<Image>();
  return image && otherImage && image->sprite && otherImage->sprite && image->sprite->name == otherImage->sprite->name;
}

void CollisionInputCellManager::NextStepWithInteraction(const List<Ref<SceneObject>>& gos) {
  constexpr float FinaleStart = 1;
  if (stepSize < questionStepSize) {
    // A call without a pair fixes nothing but still counts as a step.
    if (gos.Count() == 2) LogPair(*this, gos), KeepThere(gos[0]);
    ++stepSize;
  }
  if (stepSize == questionStepSize) StartFinale(*this, effectedObject, FinaleStart, finalTransitionTime);
}

void DragTargetCollisionCellManager::NextStepWithInteraction(const List<Ref<SceneObject>>& gos) {
  if (stepSize < questionStepSize) {
    if (gos.Count() == 2) {
      if (dropSfxSource) dropSfxSource->Play();
      // Here the second of the pair is fixed, since the listener's own object is the receiver.
      KeepThere(gos[1]);
    }
    ++stepSize;
  }
  if (stepSize == questionStepSize) StartFinale(*this, effectedObject, finalTranstionStartTime, finalTranstionEndTime);
}

void PuzzleCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  if (firstSfxSource) firstSfxSource->Play();
}

void PuzzleCellManager::NextStepWithInteraction(const List<Ref<SceneObject>>& gos) {
  if (stepSize < questionStepSize && gos.Count() == 2) {
    LogPair(*this, gos);
    auto piece = gos[0], slot = gos[1];
    bool fits = ShowTheSame(*piece, *slot);
    // Only a fitting slot is frozen; after a wrong piece it stays open for the right one.
    if (fits) Freeze(piece), Freeze(slot), Transitions::BeginSet(slot);
    auto way = Place(piece, slot);
    // The count rises at once, so the finale's start time runs from the last drop and not from the
    // end of the 2 seconds of placing.
    if (fits) ++stepSize;
    else SendBack(piece, way);
  }
  if (stepSize == questionStepSize) StartFinale(*this, effectedObject, finalTranstionStartTime, finalTranstionEndTime);
}

// Moves, turns, swells and settles.
Ref<Sequence> PuzzleCellManager::Place(Ref<SceneObject> piece, Ref<SceneObject> slot) {
  constexpr float Swelling = 1.2f;
  auto smoothly = [](Ref<Tween> tween) { return tween->SetEase(Ease::InOutSine); };
  return Sequence::Make(piece)
      ->Append(smoothly(Tweens::MoveLocal(piece, slot->LocalPosition(), PlacingTime)))
      ->AppendCallback([clip = rotationSfx] { Transitions::PlaySound(clip); })
      ->Append(smoothly(Tweens::Rotate(piece, slot->LocalAngles(), PlacingTime)))
      ->Append(smoothly(Tweens::Scale(piece, piece->localScale * Swelling, PlacingTime)))
      ->Append(smoothly(Tweens::Scale(piece, slot->localScale, PlacingTime)));
}

void PuzzleCellManager::SendBack(Ref<SceneObject> piece, Ref<Sequence> way) {
  constexpr float Pause = 1, FailureTime = 2;
  // The angles are read now, before the sequence has turned the piece, so they are its own and not
  // the slot's. It turns back to them from 3 to 3.5 seconds after the drop.
  way->AppendInterval(Pause)->Append(Tweens::Rotate(piece, piece->LocalAngles(), PlacingTime));
  auto drag = piece->Get<Drag>();
  // Until the piece has settled in the slot, a finger must not pull against the sequence.
  if (drag) drag->SetEnabled(false);
  LaterScaled(this, FailureTime, [this, piece, drag] {
    Transitions::BeginSetBelow(piece);
    if (drag) drag->SetEnabled(true);
    if (auto flight = piece->Get<FliesHome>()) flight->TurnBack();  // past its own slot, too
    EndWithFailure();
  });
}

void IllusionCellManager::NextStepWithInteraction(const List<Ref<SceneObject>>& gos) {
  if (stepSize < questionStepSize && gos.Count() == 2) {
    LogPair(*this, gos);
    KeepThere(gos[0]);
    // Contacts are noted by their order, not by which thing was moved: the first sets preSteps[0],
    // the second preSteps[1].
    if (stepSize < preSteps.Count()) preSteps[stepSize] = true;
    else LogOf(object).Error("preSteps has no place for this contact");
    ++stepSize;
  }
  if (stepSize == questionStepSize) StartFinale(*this, effectedObject, finalTranstionStartTime, finalTranstionEndTime);
}

// Input that is no number is ignored, and a wrong number fails at once. The right number with
// preSteps at {true, false} only asks for the proof and costs nothing; with an empty list it wins
// directly.
void IllusionCellManager::NextStepWithValues(const List<std::string>& values) {
  int number;
  if (!TryGetInputValue(number, values)) return;
  if (number != answer) return EndWithFailure();
  bool isProved = std::all_of(preSteps.begin(), preSteps.end(), [](bool isDone) { return isDone; });
  if (isProved) StartFinale(*this, effectedObject, finalTranstionStartTime, finalTranstionEndTime);
  else DisplayShowYourProofText();
}
