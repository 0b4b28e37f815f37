/*
 * Covers the game with a card in place of an ad and holds the game still until one of the card's
 * buttons is pressed. Show puts up the card, then takes focus and pauses; Hide undoes this in
 * reverse. The held card also marks that an ad is showing, so IsReady refuses a second one.
 */
#include "services/applovin/FullscreenAds.hpp"

#include "engine/app/App.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Widgets.hpp"

ENUMERATION(FullscreenAd, Interstitial, Rewarded)

FullscreenAds& FullscreenAds::Instance() {
  static auto& ads = *new FullscreenAds;
  return ads;
}

// A failing network has ads that it then can't show.
bool FullscreenAds::IsReady(FullscreenAd) const {
  return !card && (mode == ServiceMode::Normal || mode == ServiceMode::Failing);
}

void FullscreenAds::Show(FullscreenAd format, const std::string& placement, std::function<void(bool)> onHidden) {
  Record("Show", format, placement);
  if (!IsReady(format) || Fails()) return Answer([onHidden] { onHidden(false); });
  card = Copy(Assets::Load<SceneObject>("StandIns/AdCard"), nullptr);
  Scenes::KeepOnOverlay(card);
  card->Child("Card/Reward")->SetActive(format == FullscreenAd::Rewarded);
  App::SetFocus(false);
  App::SetPaused(true);
  for (bool isWatched : {true, false})
    card->Child(isWatched ? "Card/Reward" : "Card/Close")->Get<Button>()->click.Add(card, [this, isWatched, onHidden] {
      // Hide comes first, so that onHidden finds the game running again and no card held, and can
      // show another ad at once.
      Hide();
      onHidden(isWatched);
    });
}

void FullscreenAds::Hide() {
  Destroy(std::exchange(card, nullptr));
  App::SetPaused(false);
  App::SetFocus(true);
}
