/*
 * Runs one banner or rectangle of the mediation SDK from its request to its removal. A load goes
 * from LoadNow through Request, with a bid first where the config names a slot, to Create; the
 * SDK's answers come back through Take. The SDK knows the view by its id, so showing, hiding and
 * resizing need no ad object here. isDestroyed is true until the first load and again after
 * Destroy, and meanwhile Take lets no signal through.
 */
#include "game/ads/mediation/AdView.hpp"

#include <strings.h>

#include "engine/app/Screen.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/foundation/DateTimeUtility.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

AdState AdView::State() const {
  auto state = AdUnit::State();
  state.isDestroyed = isDestroyed;
  return state;
}

void AdView::LoadNow() {
  // BeginRecords comes last, so no new records are begun while an ad is loading or there.
  if (isLoading || isLoaded || !BeginRecords()) return;
  if (isShowing) MaxSdk::Instance().HideView(id);  // the old ad, after its change failed
  // Clearing isDestroyed opens Take for the answer to this load.
  isLoading = true, isShowing = isDestroyed = false;
  LoadedStatusChanged.RaiseGuarded();
  LimitLoad(Guarded("load", [this] { Request(); }));
}

void AdView::Request() {
  auto& config = ApplovinMediationService::ServiceConfig();
  if (auto slot = config.AmazonSlotOf(kind, id)) RequestAfterBid(*slot, config.AmazonBannerSize, [this] { Create(); });
  else Create();
}

void AdView::Create() {
  if (kind == AdKind::Banner) CreateBanner();
  else MaxSdk::Instance().CreateView(kind, id, AdPosition::Centered);
  MaxSdk::Instance().SetViewCustomData(id, CustomData());
}

void AdView::CreateBanner() {
  auto& sdk = MaxSdk::Instance();
  auto& config = ApplovinMediationService::ServiceConfig();
  auto position = config.BannerPlacement();
  float density = sdk.ScreenDensity(), offset = static_cast<float>(config.androidBannerVerticalOffset);
  screenWidth = Screen::SafeArea().width / density;
  if (offset == 0) {
    sdk.CreateView(kind, id, position);
  } else {
    // The offset is in pixels, the SDK counts in pixels divided by density. With density 2 and
    // offset 100, a top banner lies 50 down; at the foot of a safe area 2000 high, a banner 50
    // high gets (2000 - 100) / 2 - 50 = 900.
    float down = 0;
    if (position <= AdPosition::TopRight) down = offset / density;
    if (position >= AdPosition::BottomLeft)
      down = (Screen::SafeArea().height - offset) / density - sdk.AdaptiveBannerHeight(screenWidth);
    sdk.CreateView(kind, id, Vector2{0, down});
    sdk.SetViewWidth(id, screenWidth);
  }
  if (!config.AdaptiveBanner) sdk.SetExtraParameter(kind, id, "adaptive_banner", "false");
  sdk.SetViewColor(id, config.BannerBackgroundColor);
}

// Also before anything has loaded: then it appears as soon as it can.
void AdView::Show(const std::string& tag) {
  if (!tag.empty()) MaxSdk::Instance().SetViewPlacement(id, tag);
  Draw();
  isShowing = true;
  Shown.RaiseGuarded(ad);
}

void AdView::Draw() {
  auto& sdk = MaxSdk::Instance();
  if (kind == AdKind::Banner) {
    // One network's banners come in fixed widths.
    constexpr float WideBanner = 780, NarrowBanner = 320, MostOfScreen = 0.95f;
    float width = screenWidth;
    // A screen 400 wide gives max(380, 320) = 380, one 800 wide max(760, 780) = 780. Before the
    // first ad the network is empty and the full width stays.
    if (strcasecmp(network.c_str(), "google admob") == 0)
      width = std::max(MostOfScreen * screenWidth, screenWidth >= WideBanner ? WideBanner : NarrowBanner);
    sdk.HideView(id);
    sdk.SetViewWidth(id, width);
  }
  sdk.ShowView(id);
}

void AdView::Hide() {
  MaxSdk::Instance().HideView(id);
  isShowing = false;
  Hidden.RaiseGuarded();
}

void AdView::Destroy() {
  MaxSdk::Instance().DestroyView(id);
  isShowing = isLoaded = isLoading = false, isDestroyed = true;
  Destroyed.RaiseGuarded();
}

void AdView::Drop() {
  // The listeners go first, so that Hide and Destroy below raise their events to nobody.
  for (auto event : {&Hidden, &Destroyed}) event->RemoveAll();
  MaxSdk::Instance().signalled.RemoveAll(this);
  Hide(), Destroy();
}

void AdView::Take(AdSignal signal, const AdInfo& info) {
  if (isDestroyed) return;  // while it was loading
  // isShowing stays as it is, and by that LoadNow knows that an old view must be hidden.
  if (signal == AdSignal::LoadFailed) isLoaded = false;
  if (signal != AdSignal::Loaded) return AdUnit::Take(signal, info);
  network = info.network;
  // The new ad may come from another network and need another width.
  if (isShowing && kind == AdKind::Banner) Draw();
  // Set before the base class goes on, so that whoever reacts to the signal finds the ad loaded.
  isLoaded = true;
  AdUnit::Take(signal, info);
  ad->StartLoadingTime = Jorbitt::Utilities::DateTimeUtility::UtcNow();  // the next one comes without being asked for
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
