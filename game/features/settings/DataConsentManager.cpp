/*
 * Leads the player out of play to the legal pages, the social page, the store page or the share
 * sheet. The methods keep no state; Share and NavigateToStore get the same address from StorePage.
 */
#include "game/features/settings/DataConsentManager.hpp"

#include "engine/app/AppInfo.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/GameSettings.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/share/ShareSheet.hpp"

namespace Core::Managers {

FIELDS(DataConsentManager)

using PellucorGames::PrivacyPolicyModule::PrivacyPolicy;

namespace {
// The two halves are joined with nothing between them, so the configured part must end exactly
// where the app's identifier starts.
std::string StorePage() { return GameSettings::Get().StoreDetailsPage + AppInfo::Identifier(); }
}  // namespace

void DataConsentManager::OpenPrivacyPolicy() { PrivacyPolicy::DisplayPrivacyPolicy(); }
void DataConsentManager::OpenTermsOfServices() { PrivacyPolicy::DisplayTermsAndConditions(); }

void DataConsentManager::FollowUs() {
  AnalyticsManager::OnFollowUsClick();
  LinkOpener::Instance().OpenLink(GameSettings::Get().SocialNetworkPage);
}

void DataConsentManager::Share() {
  AnalyticsManager::OnShareClick();
  ShareSheet::Instance().Share("Hey! Have fun with this game. Download it here: " + StorePage());
}

void DataConsentManager::NavigateToStore() { CrossPromoManager::OpenPage(StorePage()); }

void DataConsentManager::OnPrivacyPolicyPopupClose() {
  // Without a ready game or a UIManager there is no screen to refresh, and the close passes
  // silently.
  if (GameManager::IsReady && UI::UIManager::Instance()) UI::UIManager::Instance()->UpdateActiveUi();
}

}  // namespace Core::Managers
