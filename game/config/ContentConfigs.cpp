/*
 * Looks up daily bonus rewards and their icons, daily challenge items, promoted games, footer tabs
 * and rush chapters. The look-ups are const and work on the data of their own object; the footer
 * list and the bonus icons also ask RemoteConfigManager on each call, so their answers can change
 * with the remote side. GetItem and GetAd return pointers into the object's own data, which hold
 * only as long as that data stays unchanged.
 */
#include "game/config/ContentConfigs.hpp"

#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "game/config/GameSettings.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace Core::Configs {

RECORD(BonusDayItemInfoModel, RewardType, Amount, RewardKey)
FIELDS(DailyBonusConfig, CoinRewardSprite, HintRewardSprite, SkipRewardSprite, LuckyWheelRewardSprite,
       CoinRewardSpriteRevised, HintRewardSpriteRevised, SkipRewardSpriteRevised, LuckyWheelRewardSpriteRevised,
       DayReward1, DayReward2, DayReward3, DayReward4, DayReward5, DayReward6, DayReward7Array)
RECORD(ChallengeDataItem, TypeInfo, Icon, LargeIcon)
FIELDS(DailyChallengeConfig, _items)
RECORD(FakeAdInfo, OfflineAdPaths, LinkKey, AndStoreId, IosStoreId)
FIELDS(FakeAdConfig, OfflineAdId, OfflineAdMode, OfflineAdGoToMarket, OfflineAdExitButtonDelay, _data)
ENUMERATION(FooterElementType, None, Shop, Home, Special, Settings, Nightmare, DailyChallenge, Challenge, TriviaRush)
RECORD(FooterData, ButtonTemplate)
FIELDS(FooterDataConfig, _data, defaultList)
RECORD(RushChapterData, Type, TitleKey, TitleFallback, SpriteIcon)
FIELDS(TriviaRushConfig, _dataSet)

using Managers::RemoteConfigManager;

List<BonusDayItemInfoModel> DailyBonusConfig::GetReward(int day) const {
  // Days count from 1. The first six have one reward each, wrapped in a list so that callers can
  // treat them like day 7, which may have several.
  switch (day) {
    case 1: return {DayReward1};
    case 2: return {DayReward2};
    case 3: return {DayReward3};
    case 4: return {DayReward4};
    case 5: return {DayReward5};
    case 6: return {DayReward6};
    case 7: return DayReward7Array;
    default: return {};
  }
}

Ref<Sprite> DailyBonusConfig::GetIcon(DailyRewardType rewardType) const {
  bool isRevised = RemoteConfigManager::IsRevisedUI();
  switch (rewardType) {
    case DailyRewardType::Coin: return isRevised ? CoinRewardSpriteRevised : CoinRewardSprite;
    case DailyRewardType::Hint: return isRevised ? HintRewardSpriteRevised : HintRewardSprite;
    case DailyRewardType::Skip: return isRevised ? SkipRewardSpriteRevised : SkipRewardSprite;
    case DailyRewardType::LuckyWheel: return isRevised ? LuckyWheelRewardSpriteRevised : LuckyWheelRewardSprite;
    default: return nullptr;
  }
}

const ChallengeDataItem* DailyChallengeConfig::GetItem(BonusCategory category) const {
  const ChallengeDataItem* found = nullptr;
  for (auto& item : _items) {
    if (item.TypeInfo != category) continue;
    // The search goes on after the first match so that a second item of the same category is
    // noticed and throws.
    if (found) throw InvalidOperation("two daily challenges are " + EnumName(category));
    found = &item;
  }
  return found;
}

std::string FakeAdInfo::Link() const { return TrackerLinks::GetLinkByToken(LinkKey); }
std::string FakeAdInfo::Impression() const { return TrackerLinks::GetImpressionByToken(LinkKey); }

List<PromoGameType> FakeAdConfig::AllAds() const {
  List<PromoGameType> games;
  for (auto& [game, ad] : _data) games.push_back(game);
  return games;
}

const FakeAdInfo* FakeAdConfig::GetAd(PromoGameType id) const {
  auto found = _data.Find(id);
  if (!found) LogOf(*this).Error("Ad for " + EnumName(id) + " is not defined");
  return found;
}

PromoGameType FakeAdConfig::GetRandomAdId() const {
  auto games = AllAds();
  // Taken out before the draw, so that the index is drawn from the games that remain; with none
  // left the answer is None rather than a draw from zero.
  games.Remove(PromoGameType::Kelvora1);
  return games.empty() ? PromoGameType::None : games[Random::Below(games.Count())];
}

List<FooterElementType> FooterDataConfig::GetList() const {
  List<FooterElementType> tabs;
  auto config = RemoteConfigManager::AdmostConfig();
  for (auto& entry : SplitEntries(config ? config->footerOptions : "", ",")) {
    int32_t number = 0;
    // An entry that is no number is passed over, but one that is unknown, has no data or comes
    // twice discards the whole remote list in favour of defaultList.
    if (!ParseInt(entry, number)) continue;
    auto tab = static_cast<FooterElementType>(number);
    if (!IsDefined(tab) || !_data.Has(tab) || tabs.Contains(tab)) return defaultList;
    tabs.push_back(tab);
  }
  // Home goes to the middle, rounded down: 0,7 becomes Shop, Home, TriviaRush, and among three
  // other tabs it takes the second place.
  if (!tabs.Contains(FooterElementType::Home)) tabs.insert(tabs.begin() + tabs.Count() / 2, FooterElementType::Home);
  return tabs;
}

OrderedMap<FooterElementType, FooterData> FooterDataConfig::GetDataList(
    const List<FooterElementType>& footerItemList) const {
  OrderedMap<FooterElementType, FooterData> result;
  // Keeps the order asked for and silently leaves out tabs without data.
  for (auto tab : footerItemList)
    if (auto data = _data.Find(tab)) result.Set(tab, *data);
  return result;
}

List<RushChapterData> TriviaRushConfig::GetSet(const List<TriviaChapterType>& items) const {
  List<RushChapterData> result;
  for (auto type : items) {
    auto found = std::find_if(_dataSet.begin(), _dataSet.end(),
                              [type](const RushChapterData& data) { return data.Type == type; });
    // The result follows the order of items but may be shorter, as a type without a row is logged
    // and left out.
    if (found != _dataSet.end()) result.push_back(*found);
    else LogOf(*this).Error(EnumName(type) + " does not exist");
  }
  return result;
}

}  // namespace Core::Configs
