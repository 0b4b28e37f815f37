/*
 * Brings a popup's paper to the height it needs, rolled out over several frames or at once. The
 * target comes from the number of active buttons or from the default height, and ends up in the
 * float overload of SetHeight, which stores it. From there either Roll or SetHeightInstant leads
 * to SetHeightFinal, which writes the exact target.
 */
#include "game/ui/widgets/PaperRollController.hpp"

#include "engine/time/Time.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace Core::UI {

FIELDS(PaperRollController, _minHeight, _buttonHeight, _defaultHeight, _rectTransform, _paperRollHead, _paperRollEnd,
       _buttonObjects, _refreshHeightByLayout, _isRollAnimationActive)

using Managers::RemoteConfigManager;

namespace {

constexpr int StandardSpeed = 6000;  // units per second

void Play(Ref<Skeleton> skeleton, const char* animation) {
  if (skeleton) skeleton->SetAnimation(1, animation, false);
}

}  // namespace

void PaperRollController::RefreshHeight() {
  // The cast to int picks the overload that takes a number of buttons; the result type of count_if
  // would fit int and float equally well.
  if (_refreshHeightByLayout)
    return SetHeight(
        static_cast<int>(std::count_if(_buttonObjects.begin(), _buttonObjects.end(),
                                       [](const Ref<SceneObject>& button) { return button && button->IsActive(); })));
  auto remote = RemoteConfigManager::AdmostConfig();
  // A ratio of 0.25 and a default height of 1322 let the roll start at 330.5.
  _minHeight = (remote ? remote->RollStartPointRatio : 0.25f) * _defaultHeight;
  _rectTransform->SetHeight(_minHeight);
  SetHeight(_defaultHeight);
}

void PaperRollController::SetHeight(int enabledButtonCount) {
  LogOf(object).DebugFormat("{0} button was enabled.", enabledButtonCount);
  // Three buttons of 158 on a base of 222 give 696.
  SetHeight(_buttonHeight * static_cast<float>(enabledButtonCount) + _minHeight);
}

void PaperRollController::SetHeight(float targetHeight) {
  _targetHeight = targetHeight;
  Play(_paperRollHead, "00_Anim");
  if (!_isRollAnimationActive) return SetHeightInstant();
  float height = _rectTransform->Size().y;
  auto remote = RemoteConfigManager::AdmostConfig();
  // A missing or non-positive remote speed falls back to the standard one, which also keeps the
  // division below from zero.
  int speed = remote && remote->PaperRollOutSpeed > 0 ? remote->PaperRollOutSpeed : StandardSpeed;
  // From 222 to 1322 at 6000 units per second takes about 0.18 seconds.
  Duration = std::abs(targetHeight - height) / static_cast<float>(speed);
  LogOf(object).DebugFormat("{0}", Duration);
  // The top stays where it is.
  _rectTransform->anchoredPosition.y = std::max(height, targetHeight) / 2;
  _handle.Stop();  // two at once would pull the paper to and fro
  _handle = Routines::Start(Roll(targetHeight));
}

void PaperRollController::SetHeightInstant() {
  // Reads the old height, so it has to come before SetHeightFinal.
  _rectTransform->anchoredPosition.y = std::max(_rectTransform->Size().y, _targetHeight) / 2;
  Duration = 0;
  SetHeightFinal();
}

void PaperRollController::SetHeightFinal() {
  _rectTransform->SetHeight(_targetHeight);
  _isInitialized = true;
}

Routine PaperRollController::Roll(float targetHeight) {
  // Taken before the first wait: the height changes with every step, and the Lerp needs a fixed
  // start.
  float start = _rectTransform->Size().y, duration = Duration;
  co_await NextFrame{};
  for (float t = Time::dt; t < duration; t += Time::dt) {
    if (!_rectTransform) co_return;
    _rectTransform->SetHeight(Lerp(start, targetHeight, t / duration));
    co_await NextFrame{};
  }
  if (!_rectTransform) co_return;
  Play(_paperRollEnd, "01_Anim");
  // The loop ends short of the full share, so the exact height is set here.
  SetHeightFinal();
}

void PaperRollController::OnDisabled() {
  // Only a first roll that was cut short is completed here, so that the paper isn't left half
  // open.
  if (_isInitialized) return;
  _handle.Stop();
  SetHeightFinal();
}

}  // namespace Core::UI
