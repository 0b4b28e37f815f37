/*
 * Shows the state of one picture through the fill of its frame, its line and their colour, and
 * hands pointer events to whoever set the callbacks. The fill follows t, which both Activate and
 * Deactivate continue from where it stands, so a change of mind midway doesn't jump. Colour has a
 * routine and handle of its own.
 */
#include "game/minigames/emoji/EmojiButtonController.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

FIELDS(EmojiButtonController, highlightActivationDuration, lineThickness, (highlight, Needed()), (emojiIcon, Needed()),
       leftPivot, rightPivot, (lineObject, Needed()), lineObjectImages, IsRightAligned, activeColor, failColor,
       activeSound)

void EmojiButtonController::OnCreated() {
  constexpr int FromLeft = 0, FromRight = 1;
  highlight->fillOrigin = IsRightAligned ? FromLeft : FromRight;
  ShowHighlight();
  ResetLine();
  SetIsInWarningState(false);
}

// Half a movement is not gone on with.
void EmojiButtonController::OnDisabled() {
  t = _isActive ? highlightActivationDuration : 0;
  ShowHighlight();
  if (!_isActive) ResetLine();
  SetIsInWarningState(false);
  // The pulse may have been cut off while the icon was enlarged.
  emojiIcon->object->localScale = {1, 1, 1};
}

void EmojiButtonController::OnPointerEnter(PointerEvent& event) {
  // Calling an empty std::function would throw.
  if (OnPointerEnterEvent) OnPointerEnterEvent(event.finger);
}
void EmojiButtonController::OnPointerDown(PointerEvent& event) {
  if (OnPointerDownEvent) OnPointerDownEvent(event.finger);
}

void EmojiButtonController::SetActive(bool on) {
  // Setting the same state again must not restart the movement or its sound.
  if (std::exchange(_isActive, on) == on) return;
  handle.Stop();
  if (object->IsActiveInHierarchy()) handle = Start(on ? Activate() : Deactivate());
}

void EmojiButtonController::ShowHighlight() { highlight->fillAmount = Clamp(t / highlightActivationDuration, 0, 1); }

Routine EmojiButtonController::Activate() {
  constexpr float PulseTime = 0.2f, Growth = 1.1f;
  Start(Core::UI::UIExtensions::ScalePulse(emojiIcon->object, {1, 1, 1}, PulseTime, Growth));
  Transitions::PlaySound(activeSound);
  while (highlight->fillAmount < 1) {
    t += Time::dt;
    ShowHighlight();
    co_await NextFrame{};
  }
  // Takes off what the last frame overshot, so that Deactivate starts from exactly full.
  t = highlightActivationDuration;
}

Routine EmojiButtonController::Deactivate() {
  // Measured once, as the loop shortens the line itself: from 100, a fill of 0.5 leaves 50, and 0
  // hides it.
  float length = lineObject->Size().x;
  while (highlight->fillAmount > 0) {
    t = std::max(0.0f, t - Time::dt);
    ShowHighlight();
    SetLineLength(length * highlight->fillAmount);
    co_await NextFrame{};
  }
}

void EmojiButtonController::SetLineLength(float length) {
  lineObject->SetSize({length, lineThickness});
  lineObject->SetActive(length > 0);
}

void EmojiButtonController::ResetLine() { SetLineLength(0); }

void EmojiButtonController::SetLine(Vector2 endPoint, bool isFinal) {
  auto parent = isFinal ? LinePivot() : object;
  if (lineObject->Parent() != parent) {
    lineObject->SetParent(parent, Keep::Local);
    lineObject->SetSiblingIndex(0);
  }
  lineObject->anchoredPosition = {};
  Vector2 way = endPoint - Vector2(parent->WorldPosition());
  // The distance is in world units, the size in local ones: 200 at a scale of 2 gives 100.
  SetLineLength(way.Length() / object->WorldScale().x);
  lineObject->SetLocalAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
}

void EmojiButtonController::SetColor(Color color) {
  highlight->color = color;
  for (auto& image : lineObjectImages) image->color = color;
}

void EmojiButtonController::SetIsInWarningState(bool on) {
  // A running ShowFail would overwrite the colour in the next frame.
  failing.Stop();
  SetColor(on ? failColor : activeColor);
}

void EmojiButtonController::Fail(float duration) { failing = Start(ShowFail(duration)); }

Routine EmojiButtonController::ShowFail(float duration) {
  for (float passed = 0; passed < duration; passed += Time::dt) {
    SetColor(Lerp(activeColor, failColor, passed / duration));
    co_await NextFrame{};
  }
  // The loop ends short of the full colour, which then stays until SetIsInWarningState is called.
  SetColor(failColor);
}
