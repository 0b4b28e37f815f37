/*
 * Keeps the entry to the building screen in step with the player's level, the current place and
 * the hammers. It waits for BuildingMetaManager before it follows profile and currency changes,
 * while language changes are followed as long as it is enabled. The place and the dot are set in
 * ShowPlace, which reads MapData unchecked and so must not run before the manager is initialized.
 */
#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

using Managers::BuildingMetaCurrencyManager;
using Managers::BuildingMetaManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

// The way from the home screen to the building screen. A dot tells that a step can be paid.
class BuildingMetaButton : public Component {
 public:
  void OnButtonClicked() {
    // The flag starts as true, so taps do nothing until SetUp has run Refresh for the first time.
    if (!_isLevelLocked) UIManager::Instance()->SetGuiState(GuiState::BuildingMeta);
  }

  void OnCreated() override {
    if (auto manager = BuildingMetaManager::Instance()) manager->WhenInitialized(this, [this] { SetUp(); });
  }
  void OnEnabled() override {
    LocalizationManager::OnLanguageChange.Add(this, &BuildingMetaButton::ShowLockedText);
    // The language may have changed while the button was disabled and not listening, so the text
    // is set anew at each enabling.
    ShowLockedText();
    // The player may be back from building.
    if (auto manager = BuildingMetaManager::Instance(); manager && manager->IsInitialized()) ShowPlace();
  }
  void OnDisabled() override { LocalizationManager::OnLanguageChange.RemoveAll(this); }

 private:
  static int StartLevel() { return RemoteConfigManager::LevelConfig()->buildingMetaStartLevel; }

  void SetUp() {
    ProfileManager::OnUserUpdate.Add(this, &BuildingMetaButton::Refresh);
    Refresh();
    if (auto wallet = BuildingMetaCurrencyManager::Instance())
      wallet->CurrencyChanged.Add(this, &BuildingMetaButton::ShowPlace);
  }
  void ShowLockedText() {
    Core::Utility::UtilityExtensions::CheckAndFixRTL(
        _disabledText, LocalizationManager::Instance()->LocalizedUnlockText(StartLevel()));
  }
  void Refresh() {
    // The start level itself is open: if it is 3, a player with OpenedLevel 2 is locked out and
    // one with 3 is let in.
    _isLevelLocked = ProfileManager::Instance()->Get<int>("OpenedLevel") < StartLevel();
    _activeCtrl->SetActive(!_isLevelLocked);
    _disabledCtrl->SetActive(_isLevelLocked);
    ShowPlace();
  }
  void ShowPlace() {
    auto& data = BuildingMetaManager::Instance()->MapData;
    auto place = data->CurrentMap();
    // Without a place the old text stays and the dot goes off.
    if (place) _placeText->SetKey(data->IsAllBuilt() ? "AllBuilt" : place->Name);
    // The test of place comes first, so Cost is not read through null. Cost is the price of a
    // single step: if it is 2, one hammer leaves the dot off and two switch it on.
    _notificationIcon->SetActive(place && !data->IsAllBuilt() &&
                                 BuildingMetaCurrencyManager::HasEnoughCurrency(place->Cost));
  }

  Ref<SceneObject> _activeCtrl, _disabledCtrl, _notificationIcon;
  Ref<TextGraphic> _disabledText;
  Ref<LocalizedText> _placeText;
  bool _isLevelLocked = true;

  COMPONENT(BuildingMetaButton, Component)
};
FIELDS(BuildingMetaButton, _activeCtrl, _disabledCtrl, _notificationIcon, _disabledText, _placeText, OnButtonClicked)

}  // namespace Core::UI
