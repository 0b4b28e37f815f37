/*
 * Fills a large promotion place with one of the other games and hides it when there is nothing to
 * show. The game comes from a level, from the weighted draw or from a given index, and all three
 * ways end in Initialize(int). That method checks the index, fetches links and templates, and
 * leaves bigCrossPromoInfos as the record of what is on display. A tap on the button reads that
 * record again to label the click for the tracker.
 */
#include "game/features/promotion/BigCrossPromoController.hpp"

#include "engine/core/Needed.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/GameSettings.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/promotion/CrossPromoManager.hpp"

namespace Core::UI {

FIELDS(BigCrossPromoController, crossPromoRoots, variant, promoButton, overriddenTokensByGames)

using Managers::CrossPromoManager;
using Managers::RemoteConfigManager;
using TrackerLinks::GetImpressionByToken, TrackerLinks::GetLinkByToken;

void BigCrossPromoController::OnStarted() { promoButton->click.Add(this, &BigCrossPromoController::OpenPromoGame); }

void BigCrossPromoController::InitializeWithLevel(int levelIndex) {
  _levelIndex = levelIndex;
  useLevelInTag = true;
  auto& promotion = CrossPromoManager::Instance()->CrossPromo();
  int gameIndex = promotion.DefaultGameIndex;
  // The remote test replaces the promotion's own rows completely: while it is enabled, a level it
  // refuses is not looked up in them.
  if (RemoteConfigManager::AdmostConfig()->crossPromoTestEnabled) {
    Models::CrossPromo::OtherGame game;
    int index = 0;
    IsCrossPromoTime = RemoteConfigManager::Instance()->TryGetCrossPromoIndex(levelIndex, game, index);
    if (IsCrossPromoTime) gameIndex = index;
  } else {
    auto row = std::find_if(promotion.Row.begin(), promotion.Row.end(),
                            [levelIndex](auto& entry) { return entry.Level == levelIndex; });
    IsCrossPromoTime = row != promotion.Row.end();
    if (IsCrossPromoTime) gameIndex = row->GameIndex;
  }
  if (!IsCrossPromoTime) return;
  Initialize(gameIndex);
  // The level may be due while the chosen game has no medium template, so the answer is corrected
  // once the panel has been filled.
  IsCrossPromoTime = HasGame();
}

void BigCrossPromoController::Initialize() {
  float share = 0;
  Initialize(CrossPromoManager::Instance()->GetPromotedAdIdWithRate(share));
  LogOf(*this).DebugFormat("Picked {0} probability {1}%", CrossPromoGame.Name, share * 100);
}

void BigCrossPromoController::Initialize(int gameIndex) {
  auto& promotion = *CrossPromoManager::Instance();
  int index = promotion.ValidateIndex(gameIndex);
  CrossPromoGame = promotion.GetGame(index);
  // The name is kept and both links are rebuilt from the token; the remaining members stay empty.
  if (auto token = overriddenTokensByGames.Find(CrossPromoGame.Name))
    CrossPromoGame = {CrossPromoGame.Name, GetLinkByToken(*token), GetImpressionByToken(*token), {}, {}, {}};
  // The remote data may promote nothing, and the catalogue may have nothing to show of a game.
  if (CrossPromoGame.Name.empty()) bigCrossPromoInfos.clear();
  else
    promotion.GetCrossPromoGameConfig(index).TryInstantiateMedium(crossPromoRoots, bigCrossPromoInstances,
                                                                  bigCrossPromoInfos);
  // TryInstantiateMedium empties the infos when it finds no template, so this also hides a place
  // that was filled before.
  object->SetActive(HasGame());
}

void BigCrossPromoController::OpenPromoGame() {
  Managers::AnalyticsManager::OnCrossPromoClick(variant);
  // Level 12 with the keys "b" and "a" gives the label "12-a-b"; without a level the name of the
  // place comes first.
  auto place = useLevelInTag ? std::to_string(_levelIndex) : EnumName(variant);
  CrossPromoManager::OpenGame(CrossPromoGame,
                              place + "-" + Models::CrossPromoInfo::SortKeysAndConcat(bigCrossPromoInfos));
}

// The wording of a promotion's button.
class CrossPromoPlayButtonController : public Component {
 public:
  void OnCreated() override {
    letsPlayText->SetActive(false);
    getTheGameText->SetActive(true);
  }

 private:
  Ref<SceneObject> letsPlayText, getTheGameText;

  COMPONENT(CrossPromoPlayButtonController, Component)
};
FIELDS(CrossPromoPlayButtonController, (letsPlayText, Needed()), (getTheGameText, Needed()))

}  // namespace Core::UI
