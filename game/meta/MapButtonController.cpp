/*
 * Draws one level button of the map and reports taps on it. Initialize sets the number, the
 * markers and the click handler; SetCurrent and SetActive then choose the look and leave a flag
 * behind that decides whether a tap raises the event or just plays the inactive effect.
 */
#include "game/meta/MapButtonController.hpp"

#include "game/meta/SubContentFitter.hpp"
#include "game/ui/widgets/ButtonSfxController.hpp"

namespace Core::UI {

FIELDS(MapButtonController, _activeButtonSprite, _passiveButtonSprite, _currentButtonSprite, _entryButton,
       _activeButtonImage, _levelNoText, _giftTemplate, _luckyWheelTemplate, _glowEffect, _nextLevelVFX,
       _nextLevelPivot)

namespace {

constexpr float OpeningSeconds = 1, PulseAmount = 1.1f;

}  // namespace

void MapButtonController::Initialize(int levelNo, bool hasGift, bool hasLuckyWheel, bool hasGlow) {
  _levelNo = levelNo;
  _levelNoText->SetText(std::to_string(levelNo));
  Refresh(hasGift, hasLuckyWheel, hasGlow);
  // Added here and not in Refresh, which can run many times for the same button.
  _entryButton->click.Add(this, &MapButtonController::OnClick);
}

void MapButtonController::Refresh(bool hasGift, bool hasLuckyWheel, bool hasGlow) {
  SetIsGiftActive(hasGift);
  SetIsLuckyWheelActive(hasLuckyWheel);
  if (_glowEffect) _glowEffect->SetActive(hasGlow);
}

void MapButtonController::SetSpecialSprite(Ref<Sprite> activeSprite, Ref<Sprite> passiveSprite,
                                           Ref<Sprite> currentSprite) {
  if (activeSprite) _activeButtonSprite = activeSprite;
  if (passiveSprite) _passiveButtonSprite = passiveSprite;
  if (currentSprite) _currentButtonSprite = currentSprite;
}

void MapButtonController::SetCurrent() {
  // Without a sprite for the current level it takes the plain open look. SetActive then also sets
  // isLevelOpen, so the level can still be tapped.
  if (!_currentButtonSprite) return SetActive(true, false);
  isLevelOpen = true;
  Show(_currentButtonSprite);
}

void MapButtonController::SetActive(bool isActive, bool isSkipped) {
  isLevelOpen = isActive;
  Show(isActive && !isSkipped ? _activeButtonSprite : _passiveButtonSprite);
}

// The current look is larger than the others.
void MapButtonController::Show(Ref<Sprite> look) {
  // The same look again leaves the image and its size alone.
  if (_activeButtonImage->sprite == look) return;
  _activeButtonImage->sprite = look;
  _activeButtonImage->SetNativeSize();
}

void MapButtonController::OnClick() {
  if (!isLevelOpen) return ButtonSfxController::PlayInactiveEffect(object, {1, 1}, true, PulseAmount);
  OnEntryButtonClick.Raise(_levelNo);
  ButtonSfxController::PlayEffect(object, {1, 1}, true, PulseAmount);
}

// Copies the template the first time the marker is switched on. The reference keeps that copy in
// the member, so later calls just toggle it, and switching off a marker that was not made yet
// creates nothing.
void MapButtonController::SetMarker(Ref<SceneObject> markerTemplate, Ref<SceneObject>& marker, bool on) {
  if (on && !marker && markerTemplate) {
    marker = Copy(markerTemplate, object);
    // The copy has a new parent, so its content is fitted again.
    if (auto fitter = marker->Get<Utility::SubContentFitter>()) fitter->Refresh();
  }
  if (marker) marker->SetActive(on);
}

void MapButtonController::OpenLevel() {
  // Without an effect the pivot stays as it is, too.
  if (!_nextLevelVFX) return;
  auto effect = Copy(_nextLevelVFX, object);
  effect->SetActive(true);
  // The copy is removed after OpeningSeconds, here 1, together with hiding the pivot; the template
  // itself is not touched.
  Later(this, OpeningSeconds, [this, effect] {
    if (_nextLevelPivot) _nextLevelPivot->SetActive(false);
    Destroy(effect);
  });
}

}  // namespace Core::UI
