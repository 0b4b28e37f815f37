/*
 * Moves a cork with the finger, holding it back by a factor that depends on the pull, until it
 * pops. Step calls Pop once the cork's own way exceeds _maxDistance; let go before that, it is
 * eased home by OnFrame.
 */
#include "game/minigames/cork/CorkDragger.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/time/Time.hpp"

FIELDS(CorkDragger, CorkPopped, _minDistance, _maxDistance, _minResistance, _maxResistance)

void CorkDragger::Step(PointerEvent& event) {
  Drag::Step(event);
  Vector2 pull = currentPosition - _startPosition;
  pull.y = std::max(0.0f, pull.y);  // not into the bottle
  float range = _maxDistance - _minDistance;
  // Equal distances give 0 instead of a division by zero. With the defaults a pull of 250 has the
  // share 0.5 and the factor 0.6, so the cork moves 150.
  float share = range == 0 ? 0 : Clamp((pull.Length() - _minDistance) / range, 0, 1);
  Vector2 way = pull * Clamp(Lerp(_minResistance, _maxResistance, share), 0, 1);
  object->anchoredPosition = _startPosition + way;
  if (way.Length() > _maxDistance) Pop();
}

float CorkDragger::Strain() const {
  return _popped ? 0 : Clamp((object->anchoredPosition - _startPosition).Length() / std::max(1.0f, _maxDistance), 0, 1);
}

// Let go, it slips back.
void CorkDragger::OnFrame() {
  constexpr float Speed = 10, Near = 0.2f;
  Vector2 way = _startPosition - object->anchoredPosition;
  if (!isDragging && !_popped && way.Length() > Near)
    object->anchoredPosition += way * std::min(1.0f, Speed * Time::dt);
}

void CorkDragger::Pop() {
  constexpr float Flight = 2000, FlightTime = 0.75f, Turns = 900;
  // From here on OnFrame leaves the cork to its flight and MayDrag refuses it.
  _popped = true;
  Vector2 way = object->anchoredPosition - _startPosition;
  EndDrag();
  Tweens::MoveAnchored(object, _startPosition + way * (Flight / way.Length()), FlightTime);
  Tweens::RotateBy(object, {0, 0, way.x > 0 ? -Turns : Turns}, FlightTime);
  CorkPopped.Raise();
}
