/*
 * Shows promotional films of other games in an order drawn by weight from the remote
 * configuration. Order draws when the list is empty: weights become codes, codes become creatives,
 * and KeepOrder decides whether the stored place in the list still holds. Show takes the next
 * creative, puts the other canvases to sleep and blocks the music. OnReturn undoes this and
 * postpones the next interstitial. The codes and the place live in Preferences and so outlast a
 * run, while the drawn order lives in memory.
 */
#include "game/ads/core/OfflineAds.hpp"

#include <algorithm>

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/features/promotion/FakeAdController.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Managers {

using Configs::FakeAdConfig;
using Models::CrossPromo::PromoGameType;
using PellucorGames::ZandorModule::Zandor;
namespace PromoGameTypeExtensions = Models::CrossPromo::PromoGameTypeExtensions;

namespace {

constexpr const char *OrderKey = "PlayerPrefsOfflineAdsShowOrder", *IndexKey = "PlayerPrefsCurrentOfflineAdIndex",
                     *MusicBlock = "FakeAd";

struct Weighted {
  std::string code;
  int weight;
};

// Pairs of a game's code and its weight. Of a code that is given twice the first weight holds.
List<Weighted> ReadWeights(const std::string& text) {
  List<Weighted> pool;
  auto pieces = SplitEntries(text, ",");
  // "a,5,b,3,a,9" gives a with 5 and b with 3. A last piece without a partner is ignored, and a
  // pair with a bad weight is logged and skipped without shifting the pairs after it.
  for (int i = 0; i + 1 < pieces.Count(); i += 2) {
    int weight = 0;
    if (!ParseInt(pieces[i + 1], weight) || weight < 1) LogOf("Zandor").Error("Error in " + text);
    else if (std::none_of(pool.begin(), pool.end(), [&](auto& other) { return other.code == pieces[i]; }))
      pool.push_back({pieces[i], weight});
  }
  return pool;
}

// Draws without replacement: a heavier game tends to come earlier, but each game comes exactly
// once.
List<std::string> DrawCodes(List<Weighted> pool) {
  List<std::string> codes;
  while (!pool.empty()) {
    double total = 0;
    for (auto& entry : pool) total += entry.weight;
    // With weights 5, 3, 2 and r = 7 the first leaves 2 and the second -1, so the second is drawn.
    // The loop stops at the last entry at the latest, so rounding can't carry it past the end.
    double r = Random::Real01() * total;
    int drawn = 0;
    while (drawn < pool.Count() - 1 && (r -= pool[drawn].weight) > 0) ++drawn;
    codes.push_back(pool[drawn].code);
    pool.RemoveAt(drawn);
  }
  return codes;
}

// The films of one game stay together, in the order of their paths. A code whose game the
// configuration doesn't have is dropped.
List<OfflineAds::Creative> CreativesOf(const List<std::string>& codes, const FakeAdConfig& config) {
  List<OfflineAds::Creative> creatives;
  for (auto& code : codes) {
    auto game = PromoGameTypeExtensions::GetId(code);
    if (!config.Exists(game)) continue;
    for (int i = 0; i < config.GetAd(game)->OfflineAdPaths.Count(); ++i) creatives.push_back({game, i});
  }
  return creatives;
}

}  // namespace

const List<OfflineAds::Creative>& OfflineAds::Order() {
  if (order.empty()) Draw();
  return order;
}

void OfflineAds::Draw() {
  auto config = RemoteConfigManager::OfflineAdConfig();
  // The list stays empty, so the next call of Order tries again.
  if (!config) return order.clear();
  List<std::string> codes;
  if (config->OfflineAdId.empty())
    for (auto game : config->AllAds()) codes.push_back(PromoGameTypeExtensions::ToKey(game));
  else codes = DrawCodes(ReadWeights(config->OfflineAdId));
  order = CreativesOf(codes, *config);
  KeepOrder(order, codes, *config);
}

// The player's place holds as long as the same games have the same number of films.
void OfflineAds::KeepOrder(const List<Creative>& drawn, const List<std::string>& codes, const FakeAdConfig& config) {
  // The stored codes are expanded with the current configuration, so a game that has left it no
  // longer counts.
  auto kept = CreativesOf(SplitEntries(Preferences::GetText(OrderKey), ","), config);
  auto isKept = [&](const Creative& one) {
    return std::any_of(kept.begin(), kept.end(), [&](auto& other) { return other.game == one.game; });
  };
  bool isSame = !kept.empty() && kept.Count() == drawn.Count() && std::all_of(drawn.begin(), drawn.end(), isKept);
  // With no codes the stored order and place stay as they are.
  if (isSame || codes.empty()) return;
  auto text = Join(codes, ",");
  Preferences::SetText(OrderKey, text);
  Preferences::SetInt(IndexKey, 0);
  LogOf("Zandor").Debug("Cache string is updated:\n" + text);
}

void OfflineAds::Show() {
  auto screens = UI::UIManager::Instance();
  // Order must be asked before the place is read, since drawing may reset it.
  if (isShowing || !screens || Order().empty()) return;
  int next = Preferences::GetInt(IndexKey, -1) + 1;
  // Wraps round: with 5 creatives and 4 stored, next is 5 and becomes 0.
  if (next < 0 || next >= order.Count()) next = 0;
  auto picture = Assets::Load<SceneObject>("Wexmoor/FakeAdController");
  auto canvas = screens->AdCanvas;
  auto ad = picture && canvas ? Copy(picture, canvas->object)->Get<UI::FakeAdController>() : nullptr;
  if (!ad) return LogOf("Zandor").Error("There is no screen for offline ads.");
  // Nothing is changed until the screen exists, so a failure leaves the place, the canvases and
  // the music alone.
  Preferences::SetInt(IndexKey, next);
  SetOthersAsleep(true);
  isShowing = true;
  AudioManager::Instance()->SetMusicBlock(MusicBlock);
  auto [game, index] = order[next];
  LogOf("Zandor").DebugFormat("Displaying {0} {1}", EnumName(game), index);
  // The callback holds a reference to this object, so it is still there when the player closes the
  // film.
  ad->SetAd(canvas, game, index, [self = Ref<OfflineAds>(this)] { self->OnReturn(); });
  Changed.RaiseGuarded();
}

void OfflineAds::SetOthersAsleep(bool on) {
  if (on) {
    // Canvases already asleep aren't collected, or the return would wake what somebody else has
    // put to sleep.
    for (auto& canvas : UI::UIManager::Instance()->AllCanvases())
      if (canvas && canvas != UI::UIManager::Instance()->AdCanvas && !canvas->object->IsSleeper())
        sleepers.push_back(canvas);
  }
  for (auto& canvas : sleepers)
    if (canvas) canvas->object->SetAsleep(on);
  if (!on) sleepers.clear();
}

void OfflineAds::OnReturn() {
  // A second call does nothing, so the music block and the interstitial's time are handled once
  // for each film.
  if (!std::exchange(isShowing, false)) return;
  SetOthersAsleep(false);
  if (auto screens = UI::UIManager::Instance()) screens->ShieldUpperCorners();
  AudioManager::Instance()->RemoveMusicBlock(MusicBlock);
  // The film counts like an interstitial: the next one has to wait the full cap from now.
  auto cap = TimeSpan::FromSeconds(Zandor::Settings().InterstitialShowCap);
  Zandor::Interstitial().SetNextShowTime(PellucorGames::Jorbitt::Utilities::DateTimeUtility::UtcNow() + cap);
  Changed.RaiseGuarded();
}

}  // namespace Core::Managers
