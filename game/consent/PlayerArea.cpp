/*
 * Puts the player in a chosen area by presetting both the regulation look-up's answer and the
 * consent platform's variant and template ids, so that the two tell the same story.
 */
#include "game/consent/PlayerArea.hpp"

#include "game/consent/DataUsageConsentManager.hpp"
#include "services/usercentrics/Usercentrics.hpp"

using namespace PellucorGames::DataUsageConsentModule;

void LetPlayerBeIn(Core::Area area) {
  // With Result already set, GetResultAsync hands it back at once and sends no request. A look-up
  // that is not a RegulationLookupServiceBase keeps its own answer.
  if (auto lookup = DataUsageConsentManager::Config()->DataRegulationLookupService.As<RegulationLookupServiceBase>())
    lookup->Result = area;
  auto& platform = Usercentrics::Instance();
  platform.variant = area == Core::Area::EuropeEconomicArea ? CmpVariant::TCF
                     : area == Core::Area::California       ? CmpVariant::CCPA
                                                            : CmpVariant::Default;
  platform.templateIds = {"tmpl-admost",    "ocv9HNX_g",   "cE0B0wy4Z",   "diWdt4yLB",      "Jy6PlrM3",
                          "weoN4Lb_MjWLuu", "S1_9Vsuj-Q",  "t-TPeXsRi",   "QcD9GVNXZ",      "tMLzMavbHZoxW0",
                          "6-qobRfu",       "Skj79NodobQ", "HJSPc4ids-Q", "gUbemZYaQwqxss", "fHczTMzX8"};
}
