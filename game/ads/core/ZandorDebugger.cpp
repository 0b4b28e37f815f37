/*
 * Builds the debug rows and buttons of the ad module from one table of formats. The required part
 * adds a row for the service and, once per run, subscribes to each facade so that the table keeps
 * the latest ad and revenue. The optional part walks the same table and gives each format its
 * settings, state, cap, records and buttons. Rows hold callbacks that read the current values when
 * asked, and these refer to table entries, so the table must stay as it was built. A row's
 * priority is its format's hundred plus a fixed place.
 */
#include <climits>

#include "game/ads/core/Zandor.hpp"

namespace PellucorGames::ZandorModule {

namespace {

// Priorities within a format's hundred.
constexpr int StatePlace = 3, CappedStatePlace = 6, CapPlace = 9, RecordPlace = 40, ThresholdPlace = 49,
              ButtonPlace = 60;

// Turns 30 and 50 into "30,50", so that a whole list fits in one row.
Value Joined(const List<int>& values) {
  List<std::string> texts;
  for (int value : values) texts.push_back(std::to_string(value));
  return Join(texts, ",");
}

}  // namespace

// One entry of the table. The callbacks keep its address, so it must not be moved or copied
// elsewhere once rows or handlers exist.
struct ZandorDebugger::Format {
  // Also the start of field names such as BannerEcpmEventThresholds, so it must match the spelling
  // in ZandorConfig.
  std::string name;
  // The first number of the format's hundred, taken by its RetryAttempt row.
  int priority;
  // Being a reference, it lets callbacks that hold a const Format still call Load, Show or Hide.
  AdFacade& facade;
  // Fields of the configuration, by their places behind the priority.
  OrderedMap<int, std::string> settings;
  // Empty for AppOpen, whose rows are thus plain IsLoading or Source, while the other formats put
  // their name in front.
  std::string prefix;  // of the other rows
  // Decides whether there are Hide and Destroy buttons.
  bool staysOnScreen = false;
  // The latest may be of different ads.
  Ref<AdDTO> ad = nullptr;
  // Arrives by another event than the ad, so either can be present without the other.
  Ref<AdRevenueDTO> revenue = nullptr;

  // None: it may be shown at any time.
  CappedAd* Capped() const { return dynamic_cast<CappedAd*>(&facade); }
};

// Built at the first call and then kept for the whole run, which gives the entries the fixed
// addresses that the callbacks rely on. Adding or removing entries later could leave those
// references dangling.
List<ZandorDebugger::Format>& ZandorDebugger::Formats() {
  static List<Format> formats{{"Banner",
                               100,
                               Zandor::Banner(),
                               {{1, "AutoLoadBannerAfterInit"}, {2, "AutoShowBannerAfterLoad"}},
                               "Banner",
                               true},
                              {"Interstitial",
                               200,
                               Zandor::Interstitial(),
                               {{1, "AutoLoadInterstitialAfterInit"},
                                {2, "AutoLoadInterstitialAfterClose"},
                                {3, "FirstInterstitialShowCap"},
                                {4, "InterstitialShowCap"}},
                               "Interstitial"},
                              {"RewardedVideo",
                               300,
                               Zandor::RewardedVideo(),
                               {{1, "AutoLoadRewardedVideoAfterInit"}, {2, "AutoLoadRewardedVideoAfterClose"}},
                               "RewardedVideo"},
                              {"AppOpen",
                               400,
                               Zandor::AppOpen(),
                               {{2, "AutoLoadAppOpenAfterInit"},
                                {3, "AutoLoadAppOpenAfterClose"},
                                {4, "FirstAppOpenShowCap"},
                                {5, "AppOpenShowCap"}},
                               ""},
                              {"Mrec", 500, Zandor::Mrec(), {{1, "AutoLoadMrecAfterInit"}}, "Mrec", true}};
  return formats;
}

void ZandorDebugger::InitializeRequiredParameters() {
  ModuleDebugger::InitializeRequiredParameters();
  // There is no row until a service is registered. typeid looks through the base class to the
  // actual one, and the last part of the split drops the namespaces.
  if (auto service = Zandor::Service())
    AddRequiredView(
        Split(NameOf(typeid(*service)), "::").back(), [service] { return Value(service->Ready()); }, nullptr,
        INT_MIN + 5);
  // Static because the handlers have no owner and stay for good. Without it, a second call would
  // subscribe them again. The service row comes before this exit and is added at each call.
  static bool isListening = false;
  if (std::exchange(isListening, true)) return;
  for (auto& format : Formats()) {
    // Refers to the entry of the static table, not to a copy, so the rows see what is stored here.
    format.facade.AdDataObtained.Add(NoOwner, [&format](const Ref<AdDTO>& ad) { format.ad = ad; });
    format.facade.RevenueDataObtained.Add(
        NoOwner, [&format](const Ref<AdDTO>&, const Ref<AdRevenueDTO>& revenue) { format.revenue = revenue; });
  }
}

void ZandorDebugger::InitializeOptionalParameters() {
  // Priorities 1, 100 to 599 and 600 onwards keep the general rows apart from those of the
  // formats.
  AddOptionalButton("OpenDebugMenu", Zandor::OpenDebugMenu, 1);
  for (auto& format : Formats()) AddFormat(format);
  // The one view with a setter; the others pass nullptr in its place and can only be read.
  AddOptionalView(
      "TestTag", [this] { return Value(_testTag); }, [this](const Value& tag) { _testTag = tag.Get<std::string>(); },
      600);
  AddOptionalButton(
      "ClearTestTag", [this] { _testTag.clear(); }, 601);
  AddOptionalView(
      "FirstSession", [] { return Value(Zandor::FirstSession()); }, nullptr, 602);
  // The priority is the key of the map, so two settings with the same number would leave just one
  // row.
  for (auto& [priority, field] : OrderedMap<int, std::string>{{608, "CumulativeEcpmEvents"},
                                                              {609, "MaxEcpmThreshold"},
                                                              {611, "SendEcpmEventsToAdjust"},
                                                              {612, "SendAdRevenueEventsToAdjust"},
                                                              {613, "SendEcpmEventsToFirebase"},
                                                              {614, "SendAdRevenueEventsToFirebase"},
                                                              {617, "OpenMediationDebuggerOnTestDevices"}})
    AddSetting(field, priority);
}

void ZandorDebugger::AddSetting(const std::string& field, int priority) {
  AddOptionalView(
      field,
      [field] {
        // Looks the field up by name at each reading, so a changed setting shows without building
        // the rows again.
        auto value = Read(Zandor::Settings(), FieldOf(Zandor::Settings(), field));
        return value.Is<List<int>>() ? Joined(value.Get<List<int>>()) : value;
      },
      nullptr, priority);
}

// Interstitial, if capped, fills 200 with the retries, 201 to 204 with settings, 206 to 208 with
// state, 209 to 211 with the cap, 240 to 248 with records, 249 and 250 with thresholds, and 260
// onwards with buttons. A new row must fit into these gaps.
void ZandorDebugger::AddFormat(const Format& format) {
  AddOptionalView(
      format.name + "RetryAttempt", [&format] { return Value(format.facade.RetryAttempt); }, nullptr, format.priority);
  for (auto& [place, field] : format.settings) AddSetting(field, format.priority + place);
  AddState(format, format.priority + (format.Capped() ? CappedStatePlace : StatePlace));
  if (format.Capped()) AddCap(format);
  AddRecords(format);
  AddSetting(format.name + "EcpmEventThresholds", format.priority + ThresholdPlace);
  AddSetting(format.name + "CumulativeRevenueEventThresholds", format.priority + ThresholdPlace + 1);
  AddButtons(format);
}

void ZandorDebugger::AddState(const Format& format, int firstPriority) {
  // The outer lambda raises firstPriority by reference, but the row keeps only the entry and the
  // member pointer, as the local variables are gone when it is read.
  auto add = [&](const char* name, bool AdState::*is) {
    AddOptionalView(
        format.prefix + name, [&format, is] { return Value(format.facade.State().*is); }, nullptr, firstPriority++);
  };
  add("IsLoading", &AdState::isLoading);
  add("IsLoaded", &AdState::isLoaded);
  add("IsShowing", &AdState::isShowing);
}

void ZandorDebugger::AddCap(const Format& format) {
  int priority = format.priority + CapPlace;
  // Null for a format without a cap, so AddFormat checks before calling this.
  auto ad = format.Capped();
  AddOptionalView(
      format.prefix + "IsCapped", [ad] { return Value(ad->IsCapped()); }, nullptr, priority);
  // A cooldown that has run out can be negative; -12.5 is shown as 0.
  AddOptionalView(
      format.prefix + "Cooldown", [ad] { return Value(static_cast<float>(std::max(ad->Cooldown(), 0.0))); }, nullptr,
      priority + 1);
  AddOptionalView(
      format.prefix + "NextShowTime", [ad] { return Value(TextOf(ad->NextShowTime())); }, nullptr, priority + 2);
}

// Nothing is shown before there was an ad.
void ZandorDebugger::AddRecords(const Format& format) {
  // Both helpers below count this up, so the order of the calls is the order of the numbers. Nine
  // records end at place 48; a tenth would land on ThresholdPlace.
  int priority = format.priority + RecordPlace;
  auto addOfAd = [&](const char* name, std::function<Value(const AdDTO&)> read) {
    AddOptionalView(
        format.prefix + name, [&format, read] { return Value(format.ad ? TextOf(read(*format.ad)) : ""); }, nullptr,
        priority++);
  };
  auto addOfRevenue = [&](const char* name, double (AdRevenueDTO::*read)() const) {
    AddOptionalView(
        format.prefix + name,
        [&format, read] { return Value(format.revenue ? TextOf(((*format.revenue).*read)()) : ""); }, nullptr,
        priority++);
  };
  addOfAd("Source", [](const AdDTO& ad) { return ad.Source; });
  addOfRevenue("Revenue", &AdRevenueDTO::Revenue);
  addOfAd("LoadingDuration", [](const AdDTO& ad) { return ad.LoadingDuration(); });
  addOfAd("WaterfallLatency", [](const AdDTO& ad) { return ad.WaterfallLatency; });
  addOfAd("Id", [](const AdDTO& ad) { return ad.Id; });
  addOfAd("Tag", [](const AdDTO& ad) { return ad.Tag; });
  addOfAd("CreativeId", [](const AdDTO& ad) { return ad.CreativeId; });
  addOfRevenue("Ecpm", &AdRevenueDTO::Ecpm);
  addOfRevenue("EcpmInDollar", &AdRevenueDTO::EcpmInDollar);
}

void ZandorDebugger::AddButtons(const Format& format) {
  int priority = format.priority + ButtonPlace;
  AddOptionalButton(
      format.prefix + "Load", [&format] { format.facade.Load(); }, priority);
  // Reads the tag when pressed, so a tag entered after the rows were built is used.
  auto show = [this, &format] { format.facade.Show(_testTag); };
  // A rewarded video is shown with one callback for a watched video and one for an aborted one,
  // which the common Show of the facade does not take.
  auto showRewarded = [this] {
    Zandor::RewardedVideo().Show([] { LogOf("Zandor").Info("Rewarded Video watched"); },
                                 [] { LogOf("Zandor").Info("Rewarded Video aborted"); }, _testTag);
  };
  if (format.name == "RewardedVideo") AddOptionalButton(format.prefix + "Show", showRewarded, priority + 1);
  else AddOptionalButton(format.prefix + "Show", show, priority + 1);
  if (!format.staysOnScreen) return;
  AddOptionalButton(
      format.prefix + "Hide", [&format] { format.facade.Hide(); }, priority + 2);
  AddOptionalButton(
      format.prefix + "Destroy", [&format] { format.facade.Destroy(); }, priority + 3);
}

}  // namespace PellucorGames::ZandorModule
