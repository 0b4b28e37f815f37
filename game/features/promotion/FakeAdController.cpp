/*
 * Plays an offline ad: a film, then its end card with a way to the store. SetAd picks the data and
 * starts loading; OnAdLoaded prepares the unit and starts the film, and the end card follows after
 * the film's length or on an early exit. _phaseIndex tells the two phases apart, and two delayed
 * calls drive them, one for the end card and one for the exit button. Closing the end card
 * destroys the ad and runs the callback given to SetAd.
 */
#include "game/features/promotion/FakeAdController.hpp"

#include "engine/animation/VideoPlayer.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Needed.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/GameSettings.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/InternetConnectionManager.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

using Managers::AnalyticsManager;
using Models::CrossPromo::PromoGameType;
using PellucorGames::Jorbitt::GlobalEventsManager;

// One film with its end card.
class OfflineAdUnitController : public Component {
 public:
  double VideoLength() const { return _player->clip->length; }

  // Brings the unit into its starting state whatever the loaded object had switched on, with the
  // card hidden and the film visible.
  void ResetToInitial() {
    _endCard->SetActive(false);
    _player->object->SetActive(true);
    _rawImage->object->SetActive(true);
    _player->loop = false;
    // The film brings its own music, heard by whoever wants music.
    _player->SetTrackVolume(0, Managers::AudioManager::Instance()->IsBgMusicOn() ? 1 : 0);
  }

  // As wide as the canvas; on a longer screen it is enlarged until it covers that.
  void CreateRenderTexture(Ref<Canvas> canvas) {
    // Works in canvas units. A canvas 1080 by 2400 pixels with scale 2 is 540 by 1200; a film of
    // 720 by 1280 becomes 540 by 960 and is enlarged by 1200 / 960 = 1.25.
    float width = canvas->PixelWidth() / canvas->ScaleFactor();
    float height = width * static_cast<float>(_player->clip->height) / static_cast<float>(_player->clip->width);
    // Frees the previous texture before the player's target is replaced, since afterwards nothing
    // here would refer to it.
    ReleaseTexture();
    _player->target = New<RenderTexture>(std::trunc(width), std::trunc(height));
    _rawImage->texture = _player->target;
    _rawImage->object->SetSize({width, height});
    // Never below 1, so on a shorter screen the film keeps the full width and runs over the
    // height.
    float cover = std::max(1.0f, canvas->PixelHeight() / canvas->ScaleFactor() / height);
    _rawImage->object->localScale = {cover, cover, 1};
  }

  void DisplayEndCard() {
    _player->Pause();
    _endCard->SetActive(true);
  }

  void OnDestroyed() override { ReleaseTexture(); }

 private:
  void ReleaseTexture() {
    // Also called on destruction, when the player may be gone or may never have been given a
    // texture.
    if (_player && _player->target) _player->target->Release();
  }

  Ref<RawImage> _rawImage;
  Ref<VideoPlayer> _player;
  Ref<SceneObject> _endCard;

  COMPONENT(OfflineAdUnitController, Component)
};
FIELDS(OfflineAdUnitController, (_rawImage, Needed()), (_player, Needed()), (_endCard, Needed()))

FIELDS(FakeAdController, (_exitButton, Needed()), (_storeButton, Needed()), (_root, Needed()), _config,
       _exitButtonDelay, _endCardExitButtonDelay)

void FakeAdController::OnCreated() {
  _exitButton->click.Add(this, &FakeAdController::OnExitButtonClick);
  _storeButton->click.Add(this, &FakeAdController::OnStoreButtonClick);
  // Or it would act on the screen that the ad covers.
  GlobalEventsManager::SetActiveUI(TypeName());
  UIManager::OnBackButtonClicked.Add(this, &FakeAdController::OnBack);
  AnalyticsManager::OnFeatureDisplay(FeatureType::OfflineAds);
}

void FakeAdController::OnDestroyed() {
  // Gives back the active UI that OnCreated claimed; the manager itself may already be gone.
  if (auto screens = UIManager::Instance()) screens->UpdateActiveUi();
  Assets::Release(_handle);
}

void FakeAdController::SetAd(Ref<Canvas> canvas, PromoGameType id, int currentIndex, std::function<void()> callback) {
  _canvas = canvas, _promoGameType = id, _callbackAction = std::move(callback);
  if (!_config) _config = Managers::RemoteConfigManager::OfflineAdConfig();
  auto ad = _config ? _config->GetAd(id) : nullptr;
  // An unknown game falls back to one fixed ad. _promoGameType keeps the requested id, so logs and
  // tracker labels still name that one.
  if (!ad && _config) ad = _config->GetAd(PromoGameType::Kelvora2);
  if (ad) _data = *ad;
  if (_config) ReadExitDelays();
  DisplayAd(currentIndex);
}

// "5,3" holds the exit button back for 5 seconds in the film and 3 on the end card. Without
// exactly two entries the component's own values stay; an unreadable entry counts as 0.
void FakeAdController::ReadExitDelays() {
  auto delays = SplitEntries(_config->OfflineAdExitButtonDelay, ",");
  if (delays.Count() != 2) return;
  auto read = [](const std::string& text) {
    int32_t seconds = 0;
    return ParseInt(text, seconds) ? seconds : 0;
  };
  _exitButtonDelay = read(delays[0]), _endCardExitButtonDelay = read(delays[1]);
}

// Loading.

void FakeAdController::DisplayAd(int currentIndex) {
  _phaseIndex = Film;
  if (!_data || _data->OfflineAdPaths.empty()) {
    LogOf(*this).Error("There is no ad of " + EnumName(_promoGameType));
    return DisplayExitButton();
  }
  // The list is known not to be empty here, so the clamp has a valid range; an index past the end
  // shows the last ad.
  int index = std::clamp(currentIndex, 0, _data->OfflineAdPaths.Count() - 1);
  auto address = _data->OfflineAdPaths[index];
  DisplayExitButtonAfter(static_cast<float>(_exitButtonDelay));  // for a storage that never answers
  // Loading may outlast the ad, so the callback checks whether the controller still exists before
  // it uses it.
  Assets::Make(address, _root, [self = Ref<FakeAdController>(this), address, index](Ref<SceneObject> unit) {
    if (self) self->OnAdLoaded(unit, address, index);
    else Assets::Release(unit);  // too late
  });
}

void FakeAdController::OnAdLoaded(Ref<SceneObject> unit, const std::string& address, int index) {
  // Kept apart from _adUnit, so that OnDestroyed releases the loaded object even when it lacks the
  // expected component.
  _handle = unit;
  _adUnit = unit ? unit->Get<OfflineAdUnitController>() : nullptr;
  if (!_adUnit) {
    LogOf(*this).Error("Couldn't load the ad at path: " + address);
    return DisplayExitButton();
  }
  _adUnit->ResetToInitial();
  _adUnit->CreateRenderTexture(_canvas);
  // Whoever has left a film that was slow to come sees its end card at once.
  OnVideoDisplayReturn(_phaseIndex == Film, _adUnit->VideoLength());
  AnalyticsManager::OnOfflineAdShown(EnumName(_promoGameType), index);
}

// Film and end card.

void FakeAdController::OnVideoDisplayReturn(bool success, double clipLength) {
  if (!success) return DisplayEndCard();
  auto length = static_cast<float>(clipLength);
  // A film shorter than the delay shows the button when it ends: 3 seconds of film with a delay of
  // 5 give 3.
  DisplayExitButtonAfter(std::min(length, static_cast<float>(_exitButtonDelay)));
  endCardCall = LaterScaled(this, length, [this] { DisplayEndCard(); });
}

void FakeAdController::DisplayEndCard() {
  _phaseIndex = EndCard;
  // An exit during the film comes before this call is due; left running, it would enter the end
  // card again and hide the exit button once more.
  endCardCall.Stop();
  DisplayExitButtonAfter(static_cast<float>(_endCardExitButtonDelay));
  // There is no unit yet if the player left while it was loading; OnAdLoaded then sees the changed
  // phase and goes straight to the card.
  if (_adUnit) _adUnit->DisplayEndCard();
}

void FakeAdController::DisplayExitButtonAfter(float seconds) {
  // Only one countdown may run: the one started in DisplayAd would otherwise show the button too
  // early in the film or on the card.
  exitButtonCall.Stop();
  _exitButton->object->SetActive(false);
  exitButtonCall = LaterScaled(this, seconds, [this] { DisplayExitButton(); });
}

// Buttons.

void FakeAdController::OnExitButtonClick() {
  // The first exit only skips the film; it takes a second one, on the end card, to close the ad.
  if (_phaseIndex == Film) return DisplayEndCard();
  Destroy(object);
  AnalyticsManager::OnFeatureClose(FeatureType::OfflineAds);
  // Taken out before it is called, so it can't run a second time.
  if (auto callback = std::exchange(_callbackAction, nullptr)) callback();
}

void FakeAdController::OnBack(const std::string& activeUi) {
  // The back key counts only while this ad is the active UI and its exit button is visible, so it
  // can't cut the delay short.
  if (activeUi == TypeName() && _exitButton->object->IsActive()) OnExitButtonClick();
}

void FakeAdController::OnStoreButtonClick() {
  if (!_data) return LogOf(*this).Error("Data is null.");
  if (_data->LinkKey.empty()) return LogOf(*this).Error("Link is empty.");
  // A fault on the way to the store is logged and the ad stays open, so the player can still leave
  // by the exit button.
  try {
    OpenStore();
  } catch (const std::exception& fault) {
    LogOf(*this).Error(fault.what());
  }
}

void FakeAdController::OpenStore() {
  using Managers::CrossPromoManager, TrackerLinks::GetLink;
  using Models::Analytics::Variants::CrossPromoPlace;
  AnalyticsManager::OnCrossPromoClick(CrossPromoPlace::fakead);
  auto label =
      EnumName(CrossPromoPlace::fakead) + "-" + Models::CrossPromo::PromoGameTypeExtensions::ToKey(_promoGameType);
  auto click = GetLink(_data->Link(), label);
  bool isOnline = PellucorGames::Jorbitt::InternetConnectionManager::IsReachable();
  // Offline, or when the config says so, the page opens directly with no impression sent.
  // Otherwise OpenUrl reports the impression first, with the same label as the click.
  if (!isOnline || _config->OfflineAdGoToMarket) CrossPromoManager::OpenPage(_data->OfflineLink());
  else CrossPromoManager::OpenUrl(click, GetLink(_data->Impression(), label));
  LogOf(*this).Info("Opening Cross Promo URL: " + click);
  AnalyticsManager::OnFeatureSuccess(FeatureType::OfflineAds);
}

}  // namespace Core::UI
