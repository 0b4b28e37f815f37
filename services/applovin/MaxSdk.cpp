/*
 * Plays the part of an ad SDK that loads, shows and renews ads by unit. Load waits in the ad
 * network's queue and then holds an auction; the ad won goes into ready and, if the unit has a
 * view, into that view too. Show takes an ad out of ready and gives it to the single cover, while
 * views draw theirs on strips and are loaded anew when due. Outcomes leave through Tell.
 */
#include "services/applovin/MaxSdk.hpp"

#include "engine/app/App.hpp"
#include "engine/app/Engine.hpp"
#include "engine/app/Screen.hpp"
#include "engine/core/MainThread.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"

ENUMERATION(AdPosition, TopLeft, TopCenter, TopRight, Centered, CenterLeft, CenterRight, BottomLeft, BottomCenter,
            BottomRight)
ENUMERATION(AdSignal, Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Paid, Rewarded, Hidden)

namespace {

constexpr int NoConnection = -1009, NotReady = -24, OtherAdShowing = -23;
constexpr double SlowSeconds = 12;
constexpr float RectangleWidth = 300, RectangleHeight = 250;
constexpr const char* FloorKey = "dM0Gr";

// The names are picked by the number of the kind, so their order must follow that of AdKind.
const char* FormatOf(AdKind kind) {
  constexpr const char* Formats[] = {"BANNER", "INTER", "REWARDED", "APPOPEN", "MREC"};
  return Formats[static_cast<int>(kind)];
}
AdInfo Failure(AdKind kind, const std::string& unit, int error) {
  return {.kind = kind, .unit = unit, .format = FormatOf(kind), .error = error};
}

}  // namespace

MaxSdk::MaxSdk() : StandIn("AppLovin") {
  // The instance is never deleted, so the captured pointer stays valid for as long as frames
  // begin.
  Engine::frameBegan.Add(NoOwner, [this] { ChangeViews(); });
}
MaxSdk& MaxSdk::Instance() {
  static auto& sdk = *new MaxSdk;
  return sdk;
}

void MaxSdk::Reset() {
  StandIn::Reset();
  AdNetwork::Instance().Reset();
  cover.Drop();
  for (auto& [unit, view] : views) view.strip.Drop();
  views.clear(), ready.clear(), loading.clear(), floors.clear();
  configuration = {};
}

void MaxSdk::InitializeSdk() {
  Record("InitializeSdk");
  Answer(
      [this] {
        // Set before the event is raised, so that a listener which asks IsInitialized already gets
        // the new answer.
        configuration = {!Fails(), "Unknown", AdNetwork::Instance().settings.country};
        initialized.RaiseGuarded(configuration);
      },
      0.2f);
}

// Through the queue: while an ad covers the game it keeps what happened.
void MaxSdk::Tell(AdSignal signal, const AdInfo& info) {
  MainThread::Post([this, signal, info] { signalled.RaiseGuarded(signal, info); });
}

void MaxSdk::Load(AdKind kind, const std::string& unit) {
  Record("Load", kind, unit);
  // The insert is also the test: a unit that is still loading is not loaded twice, and the second
  // call gets no signal of its own. Silent mode leaves before it, so the unit is not marked as
  // loading for good.
  if (mode == ServiceMode::Silent || !loading.insert(unit).second) return;
  auto& network = AdNetwork::Instance();
  // A unit with a delay of 1 second takes 13 in slow mode.
  double delay = network.UnitOf(unit).delay + (mode == ServiceMode::Slow ? SlowSeconds : 0);
  network.In(delay, [this, kind, unit] {
    // Without this, later loads of the unit would be ignored and its view would never change
    // again.
    loading.erase(unit);
    auto ad = Fails() ? std::nullopt : AdNetwork::Instance().Auction(kind, unit, FloorOf(unit));
    int error = Fails() ? NoConnection : AdNetwork::Instance().UnitOf(unit).error;
    // Looked up only now, because the view may have been made or destroyed while the load waited.
    auto view = views.find(unit);
    if (ad && view != views.end()) ad->placement = view->second.ad.placement;
    if (ad) ad->format = FormatOf(kind), ready[unit] = *ad;
    // Told before TakeAd, which may tell of Paid, so that the signals are queued in the order of
    // events.
    Tell(ad ? AdSignal::Loaded : AdSignal::LoadFailed, ad ? *ad : Failure(kind, unit, error));
    if (view != views.end()) TakeAd(view->second, ad);
  });
}

double MaxSdk::FloorOf(const std::string& unit) const {
  auto found = floors.find(unit);
  return found == floors.end() ? 0 : found->second;
}

void MaxSdk::SetExtraParameter(AdKind kind, const std::string& unit, const std::string& key, const std::string& value) {
  Record("SetExtraParameter", kind, unit, key, value);
  // A text that is no number, such as "abc", sets the floor to 0, which is also what FloorOf gives
  // for a unit without an entry. Other keys are only recorded.
  if (double floor = 0; key == FloorKey) floors[unit] = ParseDouble(value, floor) ? floor : 0;
}

bool MaxSdk::IsReady(AdKind, const std::string& unit) const {
  auto found = ready.find(unit);
  // The kind plays no part, only the unit. An expired ad stays in the map and counts as not ready
  // until a new load replaces it.
  return IsInitialized() && found != ready.end() && found->second.expiresAt > Clock::SinceStart();
}

void MaxSdk::Show(AdKind kind, const std::string& unit, const std::string& placement, const std::string& customData) {
  Record("Show", kind, unit, placement, customData);
  // The texts are captured by value because they must outlive the call. Readiness is checked after
  // the wait, so an ad can expire in the meantime.
  if (mode == ServiceMode::Slow) AdNetwork::Instance().In(SlowSeconds, [=, this] { Cover(kind, unit, placement); });
  else if (mode != ServiceMode::Silent) Cover(kind, unit, placement);
}

void MaxSdk::Cover(AdKind kind, const std::string& unit, const std::string& placement) {
  // Both refusals leave the unit's ad in ready, so it can still be shown later.
  if (cover.IsOpen()) return Tell(AdSignal::DisplayFailed, Failure(kind, unit, OtherAdShowing));
  if (!IsReady(kind, unit) || Fails()) return Tell(AdSignal::DisplayFailed, Failure(kind, unit, NotReady));
  // Copied before the erase, since the callbacks need the ad until it is hidden. An ad is shown
  // once; the unit then needs another load.
  auto ad = ready[unit];
  ready.erase(unit);
  ad.placement = placement;
  cover.Open(
      ad, [this, ad] { Tell(AdSignal::Clicked, ad); },
      [this, ad](bool isRewarded) {
        if (isRewarded) Tell(AdSignal::Rewarded, ad);
        Tell(AdSignal::Hidden, ad);
      });
  Tell(AdSignal::Displayed, ad), Tell(AdSignal::Paid, ad);
}

void MaxSdk::CreateView(AdKind kind, const std::string& unit, AdPosition position) {
  Record("CreateView", kind, unit, position);
  Create(kind, unit, position, std::nullopt);
}
void MaxSdk::CreateView(AdKind kind, const std::string& unit, Vector2 place) {
  Record("CreateView", kind, unit, place);
  Create(kind, unit, AdPosition::TopLeft, place);
}
void MaxSdk::Create(AdKind kind, const std::string& unit, AdPosition position, std::optional<Vector2> place) {
  // A unit that has a view keeps its ad and whether it is shown. A new view starts hidden and
  // empty, and is drawn only after both ShowView and a successful load.
  auto& view = views[unit];
  view.ad.kind = kind, view.ad.unit = unit, view.position = position, view.place = place;
  // Pixels to units: a safe area 1080 pixels wide at a density of 3 gives a width of 360.
  view.width = kind == AdKind::Mrec ? RectangleWidth : Screen::SafeArea().width / ScreenDensity();
  Load(kind, unit);
}

void MaxSdk::SetViewWidth(const std::string& unit, float width) {
  if (auto view = views.find(unit); view != views.end()) view->second.width = width, Draw(view->second);
}
void MaxSdk::SetViewPlacement(const std::string& unit, const std::string& placement) {
  if (auto view = views.find(unit); view != views.end()) view->second.ad.placement = placement;
}
void MaxSdk::ShowView(const std::string& unit) {
  Record("ShowView", unit);
  if (auto view = views.find(unit); view != views.end()) view->second.isShown = true, Draw(view->second);
}
void MaxSdk::HideView(const std::string& unit) {
  Record("HideView", unit);
  if (auto view = views.find(unit); view != views.end()) view->second.isShown = false, view->second.strip.Drop();
}
void MaxSdk::DestroyView(const std::string& unit) {
  // Drops the strip before its view is erased. A load still under way then finds no view, but
  // still puts its ad into ready.
  HideView(unit);
  views.erase(unit), ready.erase(unit);
}

// A failed change leaves the old ad where it is.
void MaxSdk::TakeAd(View& view, const std::optional<AdInfo>& ad) {
  // Set after a failure too. Otherwise the view would stay due and ChangeViews would start the
  // next load at once instead of waiting out the refresh time.
  view.changesAt = Clock::SinceStart() + AdNetwork::Instance().UnitOf(view.ad.unit).refresh;
  if (!ad) return;
  view.ad = *ad, view.isFilled = true, view.isPaid = false;
  Draw(view);
}

void MaxSdk::Draw(View& view) {
  if (!view.isShown || !view.isFilled) return;
  // The click looks the view up again by its unit, because by then the view may be gone or hold a
  // newer ad.
  view.strip.Draw(view.ad.kind, AreaOf(view), [this, unit = view.ad.unit] {
    if (auto found = views.find(unit); found != views.end()) Tell(AdSignal::Clicked, found->second.ad);
  });
  // Paid is told once for each ad taken: drawing again after a new width or another ShowView finds
  // the flag set, and TakeAd clears it.
  if (!std::exchange(view.isPaid, true)) Tell(AdSignal::Paid, view.ad);
}

// Only what is seen changes. While the game stands still nobody looks.
void MaxSdk::ChangeViews() {
  if (App::IsPaused()) return;
  // Load would turn away a unit that is loading as well, but only after recording the call, so
  // without the check here every frame would add a record.
  for (auto& [unit, view] : views)
    if (view.isShown && view.isFilled && view.changesAt <= Clock::SinceStart() && !loading.contains(unit))
      Load(view.ad.kind, unit);
}

// 480 dpi gives 3. An unknown dpi of 0 gives 1, which keeps the divisions by the density valid.
float MaxSdk::ScreenDensity() const { return Screen::dpi > 0 ? Screen::dpi / 160 : 1; }

// In pixels.
Rect MaxSdk::AreaOf(const View& view) const {
  auto room = Screen::SafeArea();
  float density = ScreenDensity();
  Vector2 size{view.width * density,
               (view.ad.kind == AdKind::Mrec ? RectangleHeight : AdaptiveBannerHeight(view.width)) * density};
  // The place counts down from the top while y counts up from the bottom. In a room of 1000 by
  // 2000 at the origin with density 2, a 300 by 250 rectangle at (10, 20) gets x = 20 and y = 2000
  // - 40 - 500 = 1460.
  if (view.place) {
    Vector2 corner = *view.place * density;
    return {room.x + corner.x, room.y + room.height - corner.y - size.y, size.x, size.y};
  }
  // Left, middle, right, and top to bottom.
  constexpr Vector2 Shares[] = {{0, 1},    {0.5f, 1}, {1, 1},    {0.5f, 0.5f}, {0, 0.5f},
                                {1, 0.5f}, {0, 0},    {0.5f, 0}, {1, 0}};
  // The shares follow the order of AdPosition and divide the space left over. BottomCenter is
  // number 7, {0.5, 0}: a view 600 wide in a room of 1000 starts at x = 200.
  Vector2 share = Shares[static_cast<int>(view.position)];
  return {room.x + (room.width - size.x) * share.x, room.y + (room.height - size.y) * share.y, size.x, size.y};
}

Rect MaxSdk::ViewLayout(const std::string& unit) const {
  auto view = views.find(unit);
  if (view == views.end()) return {};
  auto area = AreaOf(view->second);
  float density = ScreenDensity();
  // Turns y back to count from the top of the whole screen, not of the safe area: with a height of
  // 2000, y = 1460 and a view 500 high, (2000 - 1460 - 500) / 2 = 20.
  return {area.x / density, (static_cast<float>(Screen::height) - area.y - area.height) / density, area.width / density,
          area.height / density};
}
