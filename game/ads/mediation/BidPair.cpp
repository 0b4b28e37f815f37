/*
 * Keeps two units of one full-screen format loaded, one with a floor price from the second bidder
 * and one without where possible. Pass looks at both slots; a free one goes through AskFloor,
 * TakeFloor and LoadWith, or straight to LoadWith while the other waits. Take turns the SDK's
 * signals into steps of the slot and calls Pass again, after a failure by way of TryLater. Show
 * picks the dearer slot and puts it into id and ad, with which the base class works.
 */
#include "game/ads/mediation/BidPair.hpp"

#include <cmath>

#include "engine/core/MainThread.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"
#include "game/ads/mediation/NeftaIntegration.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

using Jorbitt::RoutineExtensions::Start;

namespace {

constexpr float LongestQuestion = 10;  // seconds
constexpr int MostDoublings = 6, NothingToShow = -1;

// It only advises: if it cannot be called, the ads go on without it.
template <class... P, class... A>
void CallBidder(void (Nefta::*operation)(P...), const A&... values) {
  Guarded("second bidder", [&] { (Nefta::Instance().*operation)(values...); });
}

}  // namespace

// An ad may have grown too old since it was loaded.
bool BidPair::HasAd(const Slot& slot) const {
  return slot.step == Step::Ready && MaxSdk::Instance().IsReady(kind, slot.id);
}
bool BidPair::IsReady() const { return HasAd(slots[0]) || HasAd(slots[1]); }

void BidPair::Tell(const std::string& status) const {
  LogOf("Zandor-Applovin").Debug((kind == AdKind::Rewarded ? "[NEFTAREWARDEDAD] " : "[NEFTAINTERAD] ") + status);
}

// Loading.

// Several things of one frame may ask for it.
void BidPair::Pass() {
  // The frame number is stored at once, so a second call in the same frame returns. This also ends
  // the circle when a load fails immediately and TryLater calls Pass from within Pass.
  if (std::exchange(lastPass, Time::frame) == Time::frame) return;
  Begin(slots[0], slots[1]);
  Begin(slots[1], slots[0]);
}

void BidPair::Begin(Slot& slot, const Slot& other) {
  // It may have one although it was to be shown: nobody ever answered.
  if (MaxSdk::Instance().IsReady(kind, slot.id)) slot.step = Step::Ready;
  else if (slot.step == Step::Ready) slot.step = Step::Idle;
  // Only an idle slot starts something; one that loads, waits or is being shown is left alone.
  if (slot.step != Step::Idle) return;
  // Only one slot at a time has a floor. In the first Pass slots[0] asks, and slots[1] stays idle
  // because hasAnswer is still false. Once a load has succeeded or something has failed, slots[1]
  // loads without a floor.
  if (other.step != Step::AwaitsFloor) AskFloor(slot);
  else if (hasAnswer) LoadWith(slot, "");
}

void BidPair::AskFloor(Slot& slot) {
  slot.step = Step::AwaitsFloor;
  // The number tells which question an answer belongs to. Bidder and time limit both call take
  // with, say, 1; the first raises the counter to 2, and the later one no longer matches.
  int question = ++slot.question;
  auto mask = kind == AdKind::Rewarded ? Nefta::ForRewarded : Nefta::ForInterstitial;
  // The Ref keeps the pair alive until the answer or the time limit, as slot is held by reference.
  auto take = [self = Ref<BidPair>(this), &slot, question](auto insight) { self->TakeFloor(slot, question, insight); };
  CallBidder(&Nefta::GetInsights, mask, slot.insight, take);
  Later(NoOwner, LongestQuestion, [take] { take(std::nullopt); });  // while the game runs: an ad may last longer
}

void BidPair::TakeFloor(Slot& slot, int question, const std::optional<NeftaInsight>& insight) {
  if (question != slot.question) return;  // answered or given up
  ++slot.question;
  // Without a new insight the last one stays and goes along with the next question; a successful
  // load clears it.
  if (insight) slot.insight = insight;
  auto floor = insight ? Format("{0}", insight->floorPrice) : "";
  NeftaIntegration::ReportFloor(kind, slot.id, insight, floor);
  // No insight counts as a failure. The slot keeps its step during the wait, so the other one may
  // load without a floor.
  if (insight) LoadWith(slot, floor);
  else TryLater(slot);
}

// Until its answer, one with a floor counts as still waiting for it: the other goes without.
void BidPair::LoadWith(Slot& slot, const std::string& floor) {
  auto& sdk = MaxSdk::Instance();
  if (floor.empty()) slot.step = Step::Loading;
  Tell("Loading " + slot.id + (floor.empty() ? " as Default" : " as Optimized with floor: " + floor));
  slot.ad = NewRecord();
  slot.ad->Id = slot.id;
  CallBidder(&Nefta::OnMediationRequest, Type(), slot.id, floor.empty() ? std::nullopt : slot.insight, -1);
  bool isAsked = Guarded("load", [&] {
    // Both parameters are set for each load, because the same unit may have a floor one time and
    // none the next. With a floor the SDK does not retry by itself, and the next attempt comes
    // from TryLater.
    sdk.SetExtraParameter(kind, slot.id, "disable_auto_retries", floor.empty() ? "false" : "true");
    sdk.SetExtraParameter(kind, slot.id, "dM0Gr", floor);
    sdk.Load(kind, slot.id);
  });
  if (!isAsked) TryLater(slot);
}

void BidPair::TryLater(Slot& slot) {
  // A failure is an answer too: it lets the other slot begin in the Pass below.
  hasAnswer = true;
  // The wait doubles with each failure: 2 seconds after the first, 4 after the second, 64 from the
  // sixth on. While one wait is running, further failures neither start another nor raise the
  // count.
  if (!slot.retry.IsActive())
    slot.retry =
        Start(WaitAndTry(&slot == &slots[1], std::exp2(static_cast<float>(std::min(++slot.fails, MostDoublings)))));
  Pass();
}

Routine BidPair::WaitAndTry(int place, float seconds) {
  co_await RealSeconds{seconds};
  slots[place].step = Step::Idle;
  slots[place].retry = {};  // a load that fails at once waits anew
  Pass();
}

// Showing.

void BidPair::Show(const std::string& tag) {
  (void)tag;  // this bidder has no placements
  if (!ad) return FailedToShow.RaiseGuarded();
  for (int i : {0, 1})
    if (slots[i].step == Step::Ready) Begin(slots[i], slots[!i]);  // it may have grown too old meanwhile
  // Prices 0.02 and 0.05 give true, so slots[1] is tried first and slots[0] only if that fails. At
  // equal prices slots[0] goes first.
  bool isSecondBetter = HasAd(slots[1]) && (!HasAd(slots[0]) || slots[1].price > slots[0].price);
  if (TryShow(slots[isSecondBetter]) || TryShow(slots[!isSecondBetter])) return;
  // Posted, so Show returns before the failure is told. It calls the base class directly, because
  // this class's own Take would set a slot to idle although none was shown.
  MainThread::Post([self = Ref<BidPair>(this)] {
    self->AdUnit::Take(AdSignal::DisplayFailed, {.kind = self->kind, .unit = self->id, .error = NothingToShow});
  });
}

bool BidPair::TryShow(Slot& slot) {
  if (!HasAd(slot)) return false;
  Tell("Showing " + slot.id);
  // Step, id and ad are set before the base class shows anything, since it works with the current
  // id and ad.
  slot.step = Step::Shown, slot.price = 0;
  id = slot.id, ad = slot.ad;
  AdUnit::Show("");
  return true;
}

// What the SDK tells.

void BidPair::Take(AdSignal signal, const AdInfo& info) {
  auto& slot = SlotOf(info.unit);
  // Asked before id is changed below. A failure of the other unit returns early, so the current id
  // and ad stay as they are.
  bool isCurrent = info.unit == id;
  if (signal == AdSignal::LoadFailed) {
    CallBidder(&Nefta::OnLoadFailed, slot.id, info.error);
    Tell(Format("Load Failed {0}: {1}", slot.id, info.error));
    NeftaIntegration::ReportOutcome(kind, slot.id, slot.insight, nullptr);
    TryLater(slot);
    if (!isCurrent) return;  // nobody needs to know: it tries again by itself
    if (slot.ad) ad = slot.ad;
    return AdUnit::Take(signal, info);
  }
  // From here id and ad belong to the slot of this signal; OnDisplayed and the base class read
  // them.
  id = slot.id;
  if (slot.ad) ad = slot.ad;
  switch (signal) {
    case AdSignal::Loaded:
      CallBidder(&Nefta::OnLoaded, slot.id, info.revenue);
      Tell(Format("Loaded {0} at: {1}", slot.id, info.revenue));
      NeftaIntegration::ReportOutcome(kind, slot.id, slot.insight, &info);
      // A wait that went on would later set the slot to idle, whatever its step is by then.
      slot.retry.Stop();  // the SDK has tried again by itself
      // With fails back at 0, the next failure waits 2 seconds again.
      slot.step = Step::Ready, slot.insight.reset(), slot.fails = 0, slot.price = info.revenue;
      hasAnswer = true;
      Pass();
      break;
    case AdSignal::Displayed: OnDisplayed(); break;
    case AdSignal::Paid: CallBidder(&Nefta::OnImpression, slot.id, info.revenue); break;
    case AdSignal::Clicked: CallBidder(&Nefta::OnClick, slot.id); break;
    case AdSignal::DisplayFailed:
    // The slot is free after the ad has closed or could not be shown, and Pass fills it at once.
    case AdSignal::Hidden: slot.step = Step::Idle, Pass(); break;
    default: break;
  }
  AdUnit::Take(signal, info);
}

// Take must have set ad before this call, as the event is filled from it.
void BidPair::OnDisplayed() {
  const char* event = kind == AdKind::Rewarded ? "nefta_dynamic_displayed" : "nefta_displayed";
  using namespace NimbrelModule;
  Nimbrel::SendCustom<IFirebaseAnalyticsService>(
      event, NimbrelUtility::Filled({{"ad_platform", ad->MediationSource},
                                     {"ad_source", ad->Source},
                                     {"ad_unit_name", ad->Id},
                                     {"ad_format", ad->Format},
                                     {"ad_ecpm", ad->Ecpm},
                                     {"ad_revenue", ad->Ecpm / 100000},
                                     {"ad_tag", ad->Tag},
                                     {"ad_creative_id", ad->CreativeId},
                                     {"ad_loading_duration", ad->LoadingDuration()},
                                     {"ad_waterfall_latency", ad->WaterfallLatency}}));
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
