/*
 * A thin front for ratings: the clicked flag lives in the preferences, a rate given in the game
 * goes to analytics, and the prompt and the store page are left to Vossel and DataConsentManager.
 * CallNativePopup hands onDismiss on, and Vossel runs it even when nothing is shown.
 */
#include "game/features/appstore/RateManager.hpp"

#include "game/analytics/AnalyticsManager.hpp"
#include "game/features/appstore/Vossel.hpp"
#include "game/features/settings/DataConsentManager.hpp"
#include "game/foundation/PrefsExt.hpp"

namespace Core::Managers {

FIELDS(RateManager)

namespace {
constexpr const char* ClickedKey = "PlayerPrefKeyRateUsClicked";
}

bool RateManager::IsRateUsClicked() { return Utility::PrefsExt::GetBool(ClickedKey); }
void RateManager::SetIsRateUsClicked(bool on) { Utility::PrefsExt::SetBool(ClickedKey, on); }
void RateManager::OnRateClickInGame(int rate) { AnalyticsManager::OnRateClick(rate); }
void RateManager::CallNativePopup(std::function<void()> onDismiss) {
  PellucorGames::VosselModule::Vossel::RequestJudgement(std::move(onDismiss));
}
void RateManager::NavigateToStore() { DataConsentManager::NavigateToStore(); }

}  // namespace Core::Managers
