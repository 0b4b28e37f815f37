/*
 * Marks a found clue with a copy of a shared tick, hung under the button whose authored click
 * calls the given operation. As a child the tick moves with its thing, but its scale and angles
 * are worked out against the thing's, so that ticks look alike. A marker component on each tick
 * lets RemoveTicks find them again.
 */
#include "game/levels/framework/toolkit/FoundClues.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"

namespace {

// By it all ticks are found again.
class ClueTick : public Component {
  COMPONENT(ClueTick, Component)
};
FIELDS(ClueTick)

Ref<SceneObject> FindCaller(const Ref<Component>& script, const std::string& operation, int number) {
  auto isCall = [&](auto& binding) {
    // Script, operation and number must all agree; NoNumber leaves the argument out of it. The
    // first button that fits is taken.
    return binding->target == script && binding->operation->name == operation &&
           (number == NoNumber || binding->argument.ToText() == std::to_string(number));
  };
  for (auto& button : script->object->GetAllDown<Button>(WithInactive)) {
    auto calls = button->click.Authored();
    if (std::any_of(calls.begin(), calls.end(), isCall)) return button->object;
  }
  return nullptr;
}

}  // namespace

void TickClue(const Ref<Component>& script, const std::string& operation, int number, int found, int count) {
  constexpr float MostBeside = 110, PopTime = 0.3f;  // things may be much larger than what is seen of them
  auto thing = FindCaller(script, operation, number);
  if (!thing) return;
  auto tick = Copy(Assets::Load<SceneObject>("Shared/FoundClue"), thing);
  tick->Add<ClueTick>();
  Vector2 half = thing->Size() / 2, middle = thing->LocalCorner() + half;
  // From the middle towards the corner, but no farther than the limit on each axis: half a size of
  // 150 by 40 gives an offset of 110 by 40.
  tick->SetLocalPosition(middle + Vector2{std::min(half.x, MostBeside), std::min(half.y, MostBeside)});
  tick->SetWorldAngles({});
  auto thingScale = thing->WorldScale(), levelScale = script->object->WorldScale();
  // Divides out the thing's own scale: in a level at scale 1, a thing at scale 2 gives its tick
  // 0.5.
  Vector3 scale{levelScale.x / thingScale.x, levelScale.y / thingScale.y, 1};
  tick->localScale = scale * 0.2f;
  Tweens::Scale(tick, scale, PopTime)->SetEase(Ease::OutBack);
  auto words = tick->GetDown<RichText>(WithInactive);
  words->text = Format("{0}/{1}", found, count);
  auto counter = words->object->Parent();
  counter->SetActive(count > 1);
  auto place = tick->WorldPosition();  // beside a thing at the screen's edge it can still be read
  // The counter's right half must fit: on a screen 1000 wide, a counter of 80 at level scale 1
  // keeps its middle at 960 or less.
  place.x = std::min(place.x, static_cast<float>(Screen::width) - counter->Size().x / 2 * levelScale.x);
  tick->SetWorldPosition(place);
}

void RemoveTicks(const Ref<SceneObject>& level) {
  for (auto& tick : level->GetAllDown<ClueTick>(WithInactive)) Destroy(tick->object);
}
