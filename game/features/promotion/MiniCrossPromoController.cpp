/*
 * Shows one promoted game on a tile and opens it when the tile is tapped. Initialize wires the
 * button and makes the first pick; RefreshPromoImage later swaps the game through ShowAnother, at
 * most once per interval. The pick stays in members, which OpenPromoGame reads on a tap.
 */
#include "game/features/promotion/MiniCrossPromoController.hpp"

#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"

namespace Core::UI {

FIELDS(MiniCrossPromoController, promoRoot, variant, promoButton, refreshTriggerMinDuration)

using Managers::CrossPromoManager;

void MiniCrossPromoController::Initialize() {
  // Without this a second Initialize would make one tap open the game twice.
  promoButton->click.RemoveAll(this);
  promoButton->click.Add(this, &MiniCrossPromoController::OpenPromoGame);
  // The default date lies far back, so the refresh below isn't held off.
  lastPromoChangeTimeStamp = {};
  RefreshPromoImage();
}

void MiniCrossPromoController::RefreshPromoImage() {
  if (Date::Now() - lastPromoChangeTimeStamp < TimeSpan::FromSeconds(refreshTriggerMinDuration)) return;
  // Set before the attempt, so a failed one also has to wait: with 3 seconds, calls at 0, 2 and 4
  // seconds pick at 0 and 4.
  lastPromoChangeTimeStamp = Date::Now();
  try {
    ShowAnother();
  } catch (const std::exception& fault) {
    LogOf(*this).Error(fault.what());
    object->SetActive(false);
  }
}

void MiniCrossPromoController::ShowAnother() {
  auto& promotion = *CrossPromoManager::Instance();
  float share = 0;
  int index = promotion.ValidateIndex(promotion.GetPromotedAdIdWithRate(share));
  crossPromoGame = promotion.GetGame(index);
  LogOf(*this).DebugFormat("Picked {0} probability {1}%", crossPromoGame.Name, share * 100);
  if (!promotion.GetCrossPromoGameConfig(index).TryInstantiateMini(promoRoot, instantiatedPromo, currentPromo))
    LogOf(*this).Error("Could not instantiate new cross promo");
  if (!Managers::RemoteConfigManager::FirebaseConfig()->IsCrossPromoEnabled) object->SetActive(false);
}

void MiniCrossPromoController::OpenPromoGame() {
  // Counted before the check, so a tap on a tile without a game is reported too.
  Managers::AnalyticsManager::OnCrossPromoClick(variant);
  if (!instantiatedPromo) return LogOf(*this).Error("There is no game to open.");
  CrossPromoManager::OpenGame(crossPromoGame, EnumName(variant) + "-" + currentPromo.Key);
}

}  // namespace Core::UI
