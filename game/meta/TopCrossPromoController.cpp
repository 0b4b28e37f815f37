/*
 * Runs the promo that stands above the last level. MapController opens and closes it as the map
 * scrolls, going by IsOpen, and reads IsReady to avoid making a second one. A click is reported to
 * analytics and then opens the promo's link.
 */
#include "game/meta/TopCrossPromoController.hpp"

#include "game/analytics/AnalyticsManager.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(TopCrossPromoView, proTexts, button)
FIELDS(TopCrossPromoController, Spacing, nextAppAndroidLink, nextAppAndroidImpression, _promoImage,
       _nonCrossPromoMessage, _crossPromoButton, _crossPromoSprite)

void TopCrossPromoView::SetOpen(float lerp) {
  FadedView::SetOpen(lerp);
  // The texts fade along with the view; their colour itself stays.
  for (auto& part : proTexts) part->color.a = Evaluate(lerp);
}
void TopCrossPromoView::AddHandlers() { Relay(button, *this, OnClick); }
void TopCrossPromoView::RemoveHandlers() { Release(button, *this); }

void TopCrossPromoController::OnValidate() {
  // Reports one missing link as well as two, but stops nothing.
  if (nextAppAndroidLink.empty() || nextAppAndroidImpression.empty())
    LogOf(object).ErrorFormat("Links are empty in {0}: nextAppAndroidLink:{1}, nextAppAndroidImpression:{2}.",
                              object->name, nextAppAndroidLink, nextAppAndroidImpression);
}

void TopCrossPromoController::OnCreated() {
  Fitter = object->Get<Utility::SubContentFitter>();
  ViewController::OnCreated();
  // Static, so it holds for all promos and not just this one.
  IsReady = true;
  ResetController();
  Show(_crossPromoButton, true);
  Show(_nonCrossPromoMessage, false);
  // The picture already on the image stays if no sprite is given.
  if (_promoImage && _crossPromoSprite) _promoImage->sprite = _crossPromoSprite;
}
void TopCrossPromoController::AddHandlers() { view->OnClick.Add(this, &TopCrossPromoController::OnButtonClick); }

void TopCrossPromoController::Open() {
  // Set before the view starts to fade, so a scroll during the fade does not open it again.
  IsOpen = true;
  view->Open();
}
void TopCrossPromoController::Close() {
  IsOpen = false;
  view->Close();
}

void TopCrossPromoController::OnButtonClick() {
  // Comes before the link, as opening one can send the app to the background.
  Managers::AnalyticsManager::OnCrossPromoClick(Models::Analytics::Variants::CrossPromoPlace::endmap);
  Managers::CrossPromoManager::OpenUrl(Link(), Impression());
  LogOf(*this).Info("Opening Cross Promo URL: " + Link());
}

}  // namespace Core::UI
