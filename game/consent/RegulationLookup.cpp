/*
 * Turns a web service's JSON answer about the player's place into an Area. The base class does the
 * asking and keeps the outcome in Result, which later calls reuse; the derived classes supply the
 * address and read the answer from RawData. A failure ends as Safe with hasFailed set, so callers
 * can tell a guess from a real answer.
 */
#include "game/consent/RegulationLookup.hpp"

#include "engine/data/Json.hpp"
#include "services/http/Http.hpp"

namespace PellucorGames::DataUsageConsentModule {

FIELDS(IGetAreaResultAsyncHandler)
FIELDS(RegulationLookupServiceBase, host)
FIELDS(HttpRegulationLookupService)
FIELDS(GoogleRegulationLookupService)
RECORD(HttpGDPRInfo, identifier, country, region, ageGateLimit)
RECORD(EEAInfo, is_request_in_eea_or_unknown)

Task<Area> RegulationLookupServiceBase::GetResultAsync() {
  if (!Result && host.empty()) {
    LogOf("DataUsageConsentManager").Info("No host is configured that knows the player's place");
    Result = Area::Safe, hasFailed = true;
  }
  if (Result) return Task<Area>::Done(*Result);
  Task<Area> answer;
  Routines::Start(Ask(answer));
  return answer;
}

Routine RegulationLookupServiceBase::Ask(Task<Area> answer) {
  try {
    auto request = Http::Instance().Get(URL());
    co_await Until{[request] { return request.IsDone(); }};
    // A RawData filled beforehand wins over the body just received.
    if (RawData.empty()) RawData = request.Result().body;
    if (ParseJson(RawData).is_null()) throw BadFormat("there is no answer");
    Result = EvaluateData();
  } catch (const std::exception& fault) {
    LogOf("DataUsageConsentManager").Error("Error while fetching data regulation", fault);
    Result = Area::Safe, hasFailed = true;
  }
  // Both paths above have set Result, so a waiting caller gets an area even after an error.
  answer.Succeed(*Result);
}

Area HttpRegulationLookupService::EvaluateData() {
  auto info = FromJson<HttpGDPRInfo>(RawData);
  // The match is exact: "gdpr" gives EuropeEconomicArea, while "GDPR" falls through to Safe.
  if (info && info->identifier == "gdpr") return Area::EuropeEconomicArea;
  if (info && info->identifier == "ccpa") return Area::California;
  return Area::Safe;
}

Area GoogleRegulationLookupService::EvaluateData() {
  auto info = FromJson<EEAInfo>(RawData);
  return info && info->is_request_in_eea_or_unknown ? Area::EuropeEconomicArea : Area::Safe;
}

}  // namespace PellucorGames::DataUsageConsentModule
