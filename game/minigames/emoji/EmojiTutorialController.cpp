/*
 * Moves a hand and fills a line between two buttons that belong together. Initialize turns the
 * choices into parts, and both the looping tutorial and single hints go through TryStartHint,
 * which takes the first part not completed and starts Demonstrate for it. SetCompleted changes a
 * part's flag from outside, and a running demonstration reads it each frame. Hand and line are
 * shared, so one demonstration runs at a time.
 */
#include "game/minigames/emoji/EmojiTutorialController.hpp"

#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/AppConstants.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::AppConstants::PlayerPrefKeyEmojiTutorialPlayed;
using Core::Utility::PrefsExt::GetBool, Core::Utility::PrefsExt::SetBool;

FIELDS(EmojiTutorialController, (tutorialHand, Needed()), (line, Needed()))

bool EmojiTutorialController::IsTutorialPlayed() { return GetBool(PlayerPrefKeyEmojiTutorialPlayed); }
void EmojiTutorialController::SetIsTutorialPlayed(bool on) { SetBool(PlayerPrefKeyEmojiTutorialPlayed, on); }

// choices[i] is the index in right of the partner of left[i]: with {2, 0, 1}, left 0 goes with
// right 2. It needs an entry for each left button.
void EmojiTutorialController::Initialize(List<Ref<EmojiButtonController>> left, List<Ref<EmojiButtonController>> right,
                                         const List<int>& choices) {
  for (int i = 0; i < left.Count(); ++i)
    activeParts.push_back({i, choices[i], left[i]->LinePivot(), right[choices[i]]->LinePivot()});
  // A hint asked for before there were parts starts now. The exchange clears the wish, so it is
  // served once.
  if (std::exchange(isHintInQueue, false)) TryStartHint();
  if (!IsTutorialPlayed()) StartTutorial();
}

// Demonstrate keeps a reference into activeParts, so the routines are stopped before the list is
// cleared.
void EmojiTutorialController::OnDisabled() {
  tutorialHandle.Stop();
  hintHandle.Stop();
  isActive = false;
  activeParts.clear();
  SetOpacity(0);
}

// Marked as played at the start, so leaving halfway does not bring it back.
void EmojiTutorialController::StartTutorial() {
  isActive = true;
  SetIsTutorialPlayed(true);
  tutorialHandle = Start(PlayTutorial());
  Core::UI::GameScreenController::SetIsHintUsedInThisLevel(true);
}

// Has no end of its own: when all parts are completed it asks again every half second, in case one
// is reopened, until OnDisabled stops it.
Routine EmojiTutorialController::PlayTutorial() {
  constexpr float Pause = 0.5f;
  for (;;) {
    if (TryStartHint()) co_await hintHandle;
    else co_await Seconds{Pause};
  }
}

bool EmojiTutorialController::TryStartHint(bool respectTutorial) {
  if (respectTutorial && isActive) return false;
  if (!activeParts.empty()) return TryStartHint();
  // Without parts the wish is kept for Initialize, though the caller still gets false.
  isHintInQueue = true;
  LogOf(*this).Info("Hint is in queue.");
  return false;
}

bool EmojiTutorialController::TryStartHint() {
  for (size_t i = 0; i < activeParts.size(); ++i) {
    if (activeParts[i].isCompleted) continue;
    hintHandle.Stop();
    hintHandle = Start(Demonstrate(static_cast<int>(i)));
    return true;
  }
  return false;
}

void EmojiTutorialController::SetCompleted(int left, int right, bool on) {
  for (auto& part : activeParts)
    if (part.left == left && part.right == right) part.isCompleted = on;
}

void EmojiTutorialController::PlaceLine(const EmojiTutorialPart& part) {
  Vector2 from = part.from->WorldPosition(), way = Vector2(part.to->WorldPosition()) - from;
  line->object->SetWorldPosition(from);
  // The way is measured in the world, the width in the object's own units, hence the division by
  // the scale.
  line->object->SetWidth(way.Length() / object->WorldScale().x);
  line->object->SetLocalAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
}

void EmojiTutorialController::SetOpacity(float opacity) { tutorialHand->color.a = line->color.a = opacity; }

// As soon as the player has drawn this line, the hand leaves.
Routine EmojiTutorialController::Demonstrate(int index) {
  constexpr float Pause = 1, FadeTime = 0.5f, WayTime = 0.5f, Rest = 0.25f;
  SetOpacity(0);
  co_await Seconds{Pause};
  auto& part = activeParts[static_cast<size_t>(index)];
  // The player may have drawn this line during the pause.
  if (part.isCompleted) co_return;
  PlaceLine(part);
  line->fillAmount = 0;
  tutorialHand->object->SetWorldPosition(part.from->WorldPosition());
  for (float t = 0; t < FadeTime && !part.isCompleted; t += Time::dt) {
    tutorialHand->color.a = t / FadeTime;
    co_await NextFrame{};
  }
  SetOpacity(1);
  // The line is full after 0.5 s, and the hand rests at its end for the other 0.25 s. At 0.25 s
  // both are halfway.
  for (float t = 0; t < WayTime + Rest && !part.isCompleted; t += Time::dt) {
    line->fillAmount = std::min(t / WayTime, 1.0f);
    tutorialHand->object->SetWorldPosition(
        Lerp(part.from->WorldPosition(), part.to->WorldPosition(), line->fillAmount));
    co_await NextFrame{};
  }
  for (float t = 0; t < FadeTime; t += Time::dt) {
    SetOpacity(1 - t / FadeTime);
    co_await NextFrame{};
  }
  SetOpacity(0);
}
