/*
 * Decides which game is promoted and opens its page through the tracker. The remote config
 * supplies the list of games, a map from game index to catalogue code, and the weights for a
 * random draw; an index counts only when list, map and catalogue agree on it. A tap goes from
 * OpenGame through OpenUrl to SendImpression, which reports the impression first and opens the
 * page afterwards. CrossPromoTest is a separate way to choose, by level distance, and works on the
 * games passed to it.
 */
#include "game/features/promotion/CrossPromoManager.hpp"

#include "engine/data/Random.hpp"
#include "game/config/GameSettings.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/ui/UIManager.hpp"
#include "services/http/Http.hpp"
#include "services/links/LinkOpener.hpp"

namespace Core::Managers {

FIELDS(CrossPromoManager)

using Models::CrossPromo::OtherGame;

namespace {

constexpr double ImpressionLimit = 10;  // seconds
constexpr const char* LogTag = "CrossPromoManager";

// "K2,0,K3,1": entries in pairs; one without its partner does not count.
List<std::pair<std::string, std::string>> ReadPairs(const std::string& text) {
  List<std::pair<std::string, std::string>> pairs;
  auto entries = SplitEntries(text, ",");
  for (int i = 0; i + 1 < entries.Count(); i += 2) pairs.push_back({entries[i], entries[i + 1]});
  return pairs;
}

}  // namespace

void CrossPromoManager::Initialize(IBaseManagerService*) {
  auto config = RemoteConfigManager::FirebaseConfig();
  SetCrossPromoRateSettings(config ? config->NewCrossPromoRates : "");
}

// Read early, and once more when the remote values are there.
const CrossPromoManager::Record& CrossPromoManager::CrossPromo() {
  if (crossPromo) return *crossPromo;
  // The return below relies on the callback having run once before this call comes back. A later
  // run assigns the same optional again, so references handed out earlier then show the new
  // values.
  RemoteConfigManager::Instance()->NowAndWhenReady([this] {
    auto config = RemoteConfigManager::FirebaseConfig();
    crossPromo = config ? config->CrossPromoGames : Record();
  });
  return *crossPromo;
}

const OrderedMap<int, std::string>& CrossPromoManager::CrossPromoCodeIndex() {
  auto config = RemoteConfigManager::FirebaseConfig();
  if (std::exchange(hasCodeIndex, true) || !config) return crossPromoCodeIndex;
  // "K2,0,K3,1" maps 0 to K2 and 1 to K3. Pairs whose number can't be read are skipped, and the
  // first code given for an index wins.
  for (auto& [code, number] : ReadPairs(config->CrossPromoGameIndex))
    if (int32_t index = 0; ParseInt(number, index) && !crossPromoCodeIndex.Has(index))
      crossPromoCodeIndex.Set(index, code);
  return crossPromoCodeIndex;
}

const Models::CrossPromoGameConfig& CrossPromoManager::GetCrossPromoGameConfig(int gameIndex) {
  // Lives on between calls, because the reference returned may point into it when no catalogue
  // could be loaded.
  static const auto empty = New<Models::CrossPromoConfig>();
  auto catalogue = Models::CrossPromoConfig::Instance();
  return (catalogue ? catalogue : empty)->GetGame(CrossPromoCodeIndex().Get(gameIndex, ""));
}

// Has a code that the catalogue knows.
bool CrossPromoManager::IsAccepted(int gameIndex) {
  auto code = CrossPromoCodeIndex().Find(gameIndex);
  auto catalogue = Models::CrossPromoConfig::Instance();
  return gameIndex >= 0 && gameIndex < CrossPromo().Games.Count() && code && catalogue &&
         catalogue->ValidateGameCode(*code);
}

int CrossPromoManager::DefaultGameIndex() {
  int index = CrossPromo().DefaultGameIndex;
  // The fallback 0 is not checked against codes or catalogue.
  return IsAccepted(index) ? index : 0;
}

int CrossPromoManager::ValidateIndex(int gameIndex) {
  // Here 0 is no usable index, since there are no games; GetGame therefore tests IsCrossPromoValid
  // itself before it indexes the list.
  if (!IsCrossPromoValid()) return 0;
  return IsAccepted(gameIndex) ? gameIndex : DefaultGameIndex();
}

OtherGame CrossPromoManager::GetGame(int gameIndex) {
  return IsCrossPromoValid() ? CrossPromo().Games[ValidateIndex(gameIndex)] : OtherGame();
}

// Replaces all weights. "0,3,2,1" gives game 0 the weight 3 and game 2 the weight 1; unreadable
// pairs, weights below 1 and indexes outside the list are dropped.
void CrossPromoManager::SetCrossPromoRateSettings(const std::string& text) {
  crossPromoRates.Clear();
  for (auto& [first, second] : ReadPairs(text)) {
    int32_t index = 0, weight = 0;
    if (!ParseInt(first, index) || !ParseInt(second, weight) || weight <= 0) continue;
    if (index < 0 || index >= CrossPromo().Games.Count()) continue;
    if (crossPromoRates.Has(index)) LogFault(InvalidArgument("two rates are given for the game " + first), LogTag);
    else crossPromoRates.Set(index, weight);
  }
  // If no pair was usable, the default game gets the only weight and wins the draw. With neither
  // text nor games the rates stay empty.
  if (crossPromoRates.Count() == 0 && (!text.empty() || IsCrossPromoValid()))
    crossPromoRates.Set(CrossPromo().DefaultGameIndex, 1);
}

// Each game owns a stretch as long as its weight. With weights 3 and 1 the total is 4: a draw of
// 2.5 lies in the first stretch (0 to 3), and the ratio becomes 0.75. Without rates the default
// index is returned with a ratio of 0.
int CrossPromoManager::GetPromotedAdIdWithRate(float& ratio) {
  ratio = 0;
  int candidate = CrossPromo().DefaultGameIndex;
  int64_t total = 0, sum = 0;
  for (auto& [index, weight] : crossPromoRates) total += weight;
  float drawn = Random::Real(0, static_cast<float>(total));
  for (auto& [index, weight] : crossPromoRates) {
    candidate = index;
    auto low = static_cast<float>(sum), high = static_cast<float>(sum += weight);
    // A draw of exactly 0 lies in no stretch, so the loop runs out and the last game remains the
    // candidate.
    if (low < drawn && drawn <= high) break;
  }
  auto weight = crossPromoRates.Find(candidate);
  if (total >= 1 && candidate >= 0 && weight) ratio = static_cast<float>(*weight) / static_cast<float>(total);
  return candidate;
}

void CrossPromoManager::OpenGame(const OtherGame& game, const std::string& label) {
  auto click = TrackerLinks::GetLink(game.Link, label);
  OpenUrl(click, TrackerLinks::GetLink(game.Impression, label));
  LogOf(LogTag).Info("Opening Cross Promo URL: " + click);
}

void CrossPromoManager::OpenUrl(const std::string& clickUrl, const std::string& impressionUrl) {
  // The flag stays set while an impression is under way, so further taps are dropped instead of
  // opening the page twice.
  if (std::exchange(_sendImpression, true)) return;
  Routines::Start(SendImpression(clickUrl, impressionUrl));
}

// The addresses are taken by value because the routine goes on after OpenUrl has returned, when
// references to its arguments could dangle.
Routine CrossPromoManager::SendImpression(std::string clickUrl, std::string impressionUrl) {
  auto& log = LogOf(LogTag);
  log.Debug("Clicked cross promo link: " + clickUrl + ". Sending impression...");
  try {
    co_await WithTimeout(Http::Instance().Get(impressionUrl, ImpressionLimit), ImpressionLimit);
  } catch (const std::exception&) {
    // The page opens all the same.
  }
  // Cleared before the page opens, so that a failure in OpenPage can't block later taps.
  _sendImpression = false;
  log.Debug("Impression sent: " + impressionUrl + ". Opening " + clickUrl + "...");
  OpenPage(clickUrl);
}

void CrossPromoManager::OpenPage(const std::string& address) {
  // The link is tried in any case; the message appears if opening fails or if the address is known
  // to lead nowhere.
  bool isOpen = LinkOpener::Instance().OpenLink(address) && !LinkOpener::LeadsNowhere(address);
  if (auto screens = UI::UIManager::Instance(); !isOpen && screens) screens->ShowLocalizedMessageBox("ComingSoon");
}

// Reads start, distance and an optional end: "10,5,50" stands for the levels 10, 15, 20 and so on
// up to 50. The caller has to make sure that the Admost config exists.
CrossPromoTest::StartFinishTest CrossPromoTest::ReadRange() {
  StartFinishTest range;
  auto entries = SplitEntries(RemoteConfigManager::AdmostConfig()->crossPromoStartRangeFinish, ",");
  if (entries.Count() < 2 || entries.Count() > 3)
    return LogOf(LogTag).Error("CrossPromoStartRangeFinish input format is faulty. Expect 2 or 3 values."), range;
  bool isRead = ParseInt(entries[0], range.StartIndex) && ParseInt(entries[1], range.SkipCount);
  // At least 1, because the caller divides by it.
  range.SkipCount = std::max(1, range.SkipCount);
  if (entries.Count() < 3 || !ParseInt(entries[2], range.EndIndex)) {
    auto levels = RemoteConfigManager::LevelConfig();
    // Without a readable third value the range runs to the last level index, one below the level
    // count.
    range.EndIndex = (levels ? levels->MaxLevelCount() : 0) - 1;
  }
  range.IsValid = isRead && range.EndIndex >= range.StartIndex && range.EndIndex > 0;
  return range;
}

bool CrossPromoTest::TryGetCrossPromoIndex(int level, const List<OtherGame>& games, OtherGame& game, int& gameIndex) {
  // Reset first, so every refusal leaves an empty game and index 0.
  game = {}, gameIndex = 0;
  auto config = RemoteConfigManager::AdmostConfig();
  if (!config) return false;
  auto range = ReadRange();
  List<int> indexes;
  for (auto& entry : SplitEntries(config->crossPromoGameIndex, ","))
    if (int32_t index = 0; ParseInt(entry, index)) indexes.push_back(index);
  if (!config->crossPromoTestEnabled || !range.IsValid || indexes.empty()) return false;
  // Computed in 64 bits, so that extreme remote values can't overflow the subtraction.
  int64_t way = int64_t(level) - range.StartIndex;
  if (way < 0 || level > range.EndIndex || way % range.SkipCount != 0) return false;
  // With the range "10,5,50" and the game indexes "1,0", level 10 has turn 0 and shows game 1,
  // level 15 shows game 0, and level 20 starts over. Level 12 was refused above, as 2 is no
  // multiple of 5.
  int turn = static_cast<int>(way / range.SkipCount % indexes.Count());
  for (int i = 0; i < indexes.Count(); ++i) {
    // An index outside the games passes its turn to the next one in the list, wrapping round at
    // the end.
    int index = indexes[(turn + i) % indexes.Count()];
    if (index < 0 || index >= games.Count()) continue;
    game = games[index], gameIndex = index;
    return true;
  }
  return false;
}

}  // namespace Core::Managers
