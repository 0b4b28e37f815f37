/*
 * Turns a wheel of chapters, blinks its lights and brings it to rest in the middle of a chapter
 * that is not finished. While _isSpinning is set, OnFrame turns the wheel; StopSpinning clears it
 * and hands the turning to the Stop routine, which slows down, looks for a chapter, centres it,
 * reveals it and then raises the event. Every movement goes through SetRotation, which keeps
 * _activeIndex in step with the angle. Initialize has to come first, as it gives the segments
 * their chapters.
 */
#include "game/features/trivia/WheelBehaviour.hpp"

#include <cmath>

#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

FIELDS(WheelItemBehaviour, (_icon, Needed()), (_tickIcon, Needed()), (_selectedAnim, Needed()))
using RotationData = WheelBehaviour::RotationData;
RECORD(RotationData, RotationStart, RotationEnd, Item)
FIELDS(WheelBehaviour, (_audioSource, Needed()), (_confetti, Needed()), (_light1, Needed()), (_light2, Needed()),
       (_rotatingWheel, Needed()), (_activeItemText, Needed()), (_questionMarkText, Needed()), _rotatingItems,
       _rotationSpeed, _lightSetDuration)

namespace {

// Slowing down ends at this speed, and the search for an unfinished chapter goes no faster.
constexpr float SlowestTurn = 100;  // degrees a second
constexpr float FrameSeconds = 1 / 60.0f, BreathSeconds = 0.5f, CentreSeconds = 0.2f, RevealSeconds = 2;
constexpr Color Grey{0.62109375f, 0.62109375f, 0.62109375f, 1}, White{1, 1, 1, 1};

// Brings an angle into the range from 0 up to but not including 360. The inner fmod keeps the
// sign, so 360 is added before the second: -30 gives 330, and 390 gives 30.
float Normalised(float angle) {
  float rest = std::fmod(std::fmod(angle, 360.0f) + 360, 360.0f);
  return rest < 0 ? 0 : rest;
}

}  // namespace

void WheelItemBehaviour::SetIsFinished(bool on) {
  _tickIcon->SetActive(on);
  _icon->color = on ? Grey : White;
}

// The start belongs to the segment and the end does not, so neighbours don't share an angle. A
// segment from 350 to 20 reaches over 0: 355 passes the first test and 10 the second.
bool RotationData::Has(float angle) const {
  return RotationStart < RotationEnd ? RotationStart <= angle && angle < RotationEnd
                                     : RotationStart <= angle || angle < RotationEnd;
}
// The width is normalised first, for segments that reach over 0: from 350 to 20 it is 30, and 350
// + 15 gives 5.
float RotationData::Middle() const { return Normalised(RotationStart + Normalised(RotationEnd - RotationStart) / 2); }

bool WheelBehaviour::Initialize(const List<Configs::RushChapterData>& chapters,
                                const List<TriviaChapterType>& finished) {
  if (chapters.Count() != _rotatingItems.Count()) return LogOf(*this).Error("Incorrect number of items"), false;
  for (int i = 0; i < chapters.Count(); ++i) {
    auto& segment = _rotatingItems[i];
    segment.Data = chapters[i];
    segment.Item->SetIcon(segment.Data.SpriteIcon);
    segment.Item->SetIsFinished(finished.Contains(segment.Data.Type));
  }
  _confetti->SetActive(false);
  return true;
}

void WheelBehaviour::OnFrame() {
  BlinkLights();
  if (_isSpinning) Turn(_rotationSpeed);
}

void WheelBehaviour::BlinkLights() {
  _lightTimer -= Time::dt;
  if (_lightTimer >= 0) return;
  // The second light takes the old state of the first, so exactly one of them is on after each
  // change.
  bool wasOn = _light1->IsActive();
  _light1->SetActive(!wasOn);
  _light2->SetActive(wasOn);
  _lightTimer = _lightSetDuration;
}

void WheelBehaviour::SetRotation(float angle) {
  _currentRotation = Normalised(angle);
  _rotatingWheel->SetLocalAngles({0, 0, _currentRotation});
  for (auto& segment : _rotatingItems) {
    if (!segment.Has(_currentRotation)) continue;
    // The same chapter is still below the pointer, so there is no sound. Tick and vibration come
    // only when a border is crossed.
    if (std::exchange(_activeIndex, segment.Data.Type) == segment.Data.Type) return;
    _audioSource->Play();
    return Managers::AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Light);
  }
}

// The result is used without a check for a miss, so some segment must hold _activeIndex. That is
// so once SetRotation has met a segment.
const RotationData& WheelBehaviour::Active() const {
  return *std::find_if(_rotatingItems.begin(), _rotatingItems.end(),
                       [this](auto& segment) { return segment.Data.Type == _activeIndex; });
}

void WheelBehaviour::StartSpinning() {
  if (std::exchange(_isSpinning, true)) return;
  _activeItemText->object->SetActive(false);
  _questionMarkText->color.a = 1;
  _questionMarkText->object->SetActive(true);
}

void WheelBehaviour::StopSpinning(float duration) {
  // Clearing the flag ends the turning in OnFrame, so the routine alone moves the wheel, and a
  // second call starts no second routine.
  if (std::exchange(_isSpinning, false)) Start(Stop(duration));
}

Routine WheelBehaviour::Stop(float duration) {
  co_await SlowDown(duration);
  co_await FindUnfinished();
  co_await Seconds{BreathSeconds};
  co_await Centre();
  Reveal();
  co_await Seconds{RevealSeconds};
  OnStoppedSpinning.Raise(_activeIndex);
}

// Until it only crawls. A long frame may have taken it further.
Routine WheelBehaviour::SlowDown(float duration) {
  // The speed falls in a straight line with the time left. From 400 degrees a second over 2
  // seconds it reaches 100 after 1.5 seconds, and the loop ends there. A wheel that starts at 100
  // or less skips it, and so does a duration of 0, which keeps the division sound.
  for (float left = duration, speed = _rotationSpeed; left > 0 && speed > SlowestTurn;) {
    left -= Time::dt;
    speed = _rotationSpeed * std::max(left, 0.0f) / duration;
    Turn(speed);
    co_await EndOfFrame{};
  }
}

// Over a finished chapter it crawls on, and a little way into the next one.
Routine WheelBehaviour::FindUnfinished() {
  if (!Active().Item->IsFinished()) co_return;
  float speed = std::min(SlowestTurn, _rotationSpeed);
  // Ends only if some chapter is unfinished, which the caller has to make sure of before the spin.
  for (; Active().Item->IsFinished(); co_await EndOfFrame{}) Turn(speed);
  // Roughly 10 to 20 frames of a sixtieth, about 0.17 to 0.33 seconds. At 100 degrees a second
  // that is some 17 to 33 degrees past the border.
  for (float left = FrameSeconds * Random::Range(10, 20); left > 0; left -= Time::dt) {
    Turn(speed);
    co_await EndOfFrame{};
  }
}

// The shorter way to the middle of what is below the pointer.
Routine WheelBehaviour::Centre() {
  float start = _currentRotation, way = Normalised(Active().Middle() - start);
  // From 10 to a middle at 350 the way is 340, which becomes -20, so the wheel turns back a little
  // instead of nearly all the way round.
  if (way > 180) way -= 360;
  for (float passed = 0; passed < CentreSeconds;) {
    passed += Time::dt;
    // Capped at 1, so a long last frame still ends exactly on the middle, with the question mark
    // fully faded.
    float share = std::min(passed / CentreSeconds, 1.0f);
    _questionMarkText->color.a = 1 - share;
    SetRotation(start + share * way);
    co_await EndOfFrame{};
  }
}

void WheelBehaviour::Reveal() {
  auto& chapter = Active();
  _questionMarkText->object->SetActive(false);
  _activeItemText->SetText(Managers::LocalizationManager::Get(chapter.Data.TitleKey, chapter.Data.TitleFallback));
  _activeItemText->object->SetActive(true);
  chapter.Item->SetSelected(true);
  _confetti->SetActive(true);
}

}  // namespace Core::UI
