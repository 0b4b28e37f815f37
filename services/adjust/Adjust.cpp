/*
 * Plays the attribution SDK. Until there are settings and the network is on, questions wait in a
 * list here and events in that of EventSdk. Start and SetOffline both lead to GoOn, which runs the
 * questions first and then sends the events. The answers themselves go through Answer and so come
 * in a later frame.
 */
#include "services/adjust/Adjust.hpp"

#include "services/StandInData.hpp"

ENUMERATION(AdjustLogLevel, Verbose, Debug, Info, Warn, Error, Assert, Suppress)
ENUMERATION(AdjustEnvironment, Sandbox, Production)
RECORD(AdjustAttribution, network, adgroup, campaign, creative, clickLabel, trackerName, trackerToken, costType,
       costAmount, costCurrency, fbInstallReferrer)

namespace {

// Most players come by themselves.
AdjustAttribution Organic() { return {.network = "Organic", .trackerName = "Organic", .trackerToken = "organic"}; }

}  // namespace

Adjust::Adjust() : EventSdk("Adjust"), attribution(Organic()) {}
Adjust& Adjust::Instance() {
  static auto& adjust = *new Adjust;
  return adjust;
}
void Adjust::Reset() {
  EventSdk::Reset();
  settings.reset(), questions.clear(), isOffline = false, attribution = Organic();
}

void Adjust::Start(const AdjustSettings& given) {
  Record("Start", given.environment, given.logLevel);
  // Must be set before GoOn, which returns at once without settings.
  settings = given;
  GoOn();
  Answer([this] { TellNewAttribution(); }, 1);
}

void Adjust::Ask(std::function<void()> question) {
  if (settings && !isOffline) question();
  else questions.push_back(std::move(question));
}

void Adjust::GoOn() {
  if (!settings || isOffline) return;
  for (auto& question : std::exchange(questions, {})) question();
  // A change of mode sends nothing by itself: events held back by it leave here or with the next
  // Take.
  SendWaiting();
}

// Once, until another advertisement wins the player back.
void Adjust::TellNewAttribution() {
  auto stored = StandInData::ReadTexts("Adjust");
  // The token told last is kept on disk. On a first run it is "", which differs from "organic", so
  // that is told; at the next start both are equal and nothing happens.
  if (Fails() || !attribution || stored.Get("tracker", "") == attribution->trackerToken) return;
  stored.Set("tracker", attribution->trackerToken);
  // Written before the callback runs, so a fault in there does not make the next start tell it
  // again. Without a callback it counts as told, too.
  StandInData::WriteTexts("Adjust", stored);
  if (settings && settings->attributionChanged) settings->attributionChanged(*attribution);
}

void Adjust::GetAdid(std::function<void(const std::string&)> answer) {
  Record("GetAdid");
  Ask([this, answer] {
    // A failing service gives no answer here, whereas GetAttribution answers with nullopt.
    if (Fails()) return;
    Answer([answer] { answer(StandInData::InstallationId("Adjust")); }, 1);
  });
}

void Adjust::GetAttribution(std::function<void(const std::optional<AdjustAttribution>&)> answer) {
  Record("GetAttribution");
  // Mode and attribution are read when the answer is delivered, so a change while it is under way
  // still counts.
  Ask([this, answer] { Answer([this, answer] { answer(Fails() ? std::nullopt : attribution); }, 1, true); });
}

void Adjust::TrackEvent(const AdjustEvent& event) {
  Record("TrackEvent", event.token);
  // A copy, as revenue and currency belong to what is sent and not to the caller's event.
  auto parameters = event.callbackParameters;
  if (event.revenue) {
    parameters.Set("revenue", Value(*event.revenue).ToText());
    parameters.Set("currency", event.currency);
  }
  Take(event.token, parameters);
  Report(event);
}

void Adjust::Report(const AdjustEvent& event) {
  AdjustReport report;
  // Success is settled when the event is tracked, even if the report then waits for the start.
  report.isEvent = true, report.success = !Fails(), report.willRetry = Fails();
  report.message = Fails() ? "no connection" : "", report.eventToken = event.token;
  // The callback is looked up on delivery, so an event tracked before Start is reported to the one
  // that Start brings.
  Ask([this, report] {
    Answer([this, report] {
      if (settings && settings->reported) settings->reported(report);
    });
  });
}

void Adjust::TrackAdRevenue(const AdjustAdRevenue& revenue) {
  Record("TrackAdRevenue", revenue.source);
  Take("ad_revenue", {{"source", revenue.source},
                      {"revenue", Value(revenue.revenue).ToText()},
                      {"currency", revenue.currency},
                      {"network", revenue.network},
                      {"unit", revenue.unit},
                      {"placement", revenue.placement}});
}

void Adjust::TrackThirdPartySharing(const AdjustSharing& sharing) {
  Record("TrackThirdPartySharing", sharing.partner, sharing.options, sharing.settings);
}

void Adjust::SetOffline(bool on) {
  Record(on ? "SwitchToOfflineMode" : "SwitchBackToOnlineMode");
  isOffline = on;
  // Does nothing when going offline or before the start.
  GoOn();
}
