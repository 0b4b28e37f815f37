/*
 * Runs the moving and tappable parts of the win panel. The claim button and the thumbs pass taps
 * on as events, so that paying and rating are decided by whoever listens. The confetti needs no
 * caller: it gathers its flakes when enabled and moves them each frame.
 */
#include "game/levels/win/WinWidgets.hpp"

#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(WinRwClaimController, rwRewardText, rwClaimButton, freeRwClaimBadge, regularRwClaimBadge, claimGroup,
       openGiftGroup)
FIELDS(CongratulatePanelController, congratulateText, ThumbsUpButtonClickListener, ThumbsDownButtonClickListener)

using PellucorGames::GlimmetModule::LocalizationUtility::FixRtlForRichText;

void WinRwClaimController::OnCreated() {
  rwClaimButton->click.Add(this, [this] { OnRwClaimButtonClick.Raise(); });
}
void WinRwClaimController::SetInteractable(bool on) {
  rwClaimButton->interactable = on;
  // Switching it on also brings a hidden button back; switching it off leaves it in sight.
  if (on) object->SetActive(true);
}
void WinRwClaimController::SetActiveGroup(bool isGiftCaseActive) {
  Show(claimGroup, !isGiftCaseActive);
  Show(openGiftGroup, isGiftCaseActive);
}
void WinRwClaimController::OnFreeRwClaimEnabledChanged(bool isFree) {
  Show(freeRwClaimBadge, isFree);
  Show(regularRwClaimBadge, !isFree);
}

void CongratulatePanelController::Initialize(const std::string& congratulation, int levelIndex) {
  _levelIndex = levelIndex;
  FixRtlForRichText(congratulateText, congratulation);
}
void CongratulatePanelController::Rate(Event<>& event) {
  // Both thumbs store the same flag, which tells that a rating was given; which one it was travels
  // only in the event. Index 8 writes the key of level 7.
  Utility::PrefsExt::SetBool(Format("level_{0:000}_rate", _levelIndex - 1), true);
  event.Raise();
}

// Lets its children fall and tumble, again and again from above.
class ConfettiRain : public Component {
 public:
  void OnEnabled() override {
    // Gathered anew each time, so children added while the rain is enabled stay still until the
    // next time.
    flakes.clear();
    for (int i = 0; i < object->ChildCount(); ++i)
      flakes.push_back({object->Child(i), Random::Real(260, 620), Random::Real(-220, 220), Random::Real(0, 6)});
  }

  void OnFrame() override {
    auto half = object->Size() * 0.5f;
    for (auto& flake : flakes) {
      auto& place = flake.object->anchoredPosition;
      flake.time += Time::dt;
      place.y -= flake.fall * Time::dt;
      place.x += Sway * std::cos(flake.time * 2) * Time::dt;
      // Moves up by the whole fall height, not to a fixed place, which keeps the flakes' spacing.
      // With a half height of 400, a flake at -485 rises by 960 to 475.
      if (place.y < -half.y - Margin) place.y += 2 * (half.y + Margin);
      flake.object->SetLocalAngles({0, 0, flake.time * flake.turn});
    }
  }

 private:
  static constexpr float Sway = 90, Margin = 80;
  struct Flake {
    Ref<SceneObject> object;
    float fall, turn, time;
  };
  List<Flake> flakes;

  COMPONENT(ConfettiRain, Component)
};
FIELDS(ConfettiRain)

}  // namespace Core::UI
