/*
 * Writes a number into a text and lets a rise count up, while a fall or the first value appears at
 * once. Show and KeepBack both set a goal, the number less what is held back, and OnFrame moves
 * the shown value towards it.
 */
#include "game/ui/widgets/RunningNumber.hpp"

#include "engine/time/Time.hpp"

namespace Core::UI {

FIELDS(RunningNumber)

namespace {

constexpr float RunSeconds = 0.5f;

}  // namespace

void RunningNumber::Show(Ref<TextGraphic> text, int number) {
  if (!text) return;
  auto running = text->object->Get<RunningNumber>();
  if (!running) return text->SetText(std::to_string(number));
  running->number = number;
  running->SetGoal(number - running->keptBack);
}

void RunningNumber::KeepBack(int amount) {
  // Before the first Show only the amount is kept, as there is no number yet.
  if (std::exchange(keptBack, amount) != amount && isKnown) SetGoal(number - keptBack);
}

// What was spent is gone at once.
void RunningNumber::SetGoal(int newGoal) {
  goal = newGoal;
  auto end = static_cast<float>(goal);
  if (!std::exchange(isKnown, true) || end <= shown) return Write(end);
  // From 100 to 150 it runs at 100 a second. A new goal midway gets its own half second.
  perSecond = (end - shown) / RunSeconds;
}

void RunningNumber::OnFrame() {
  auto end = static_cast<float>(goal);
  if (shown < end) Write(std::min(end, shown + perSecond * Time::dt));
}

void RunningNumber::Write(float value) {
  shown = value;
  object->Get<TextGraphic>()->SetText(std::to_string(static_cast<int>(value)));
}

}  // namespace Core::UI
