#pragma once
#include "engine/draw/Sprite.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/CrossPromo.hpp"
#include "game/config/RemoteConfigAsset.hpp"
#include "game/config/Rewards.hpp"

// Content that is set outside the code, and the small look-ups that screens ask of it.
namespace Core::Configs {

using Models::CrossPromo::PromoGameType;

struct BonusDayItemInfoModel {
  DailyRewardType RewardType = DailyRewardType::None;
  int Amount = 0;
  std::string RewardKey;
};

// The seven-day daily bonus.
class DailyBonusConfig : public Shared {
 public:
  Ref<Sprite> CoinRewardSprite, HintRewardSprite, SkipRewardSprite, LuckyWheelRewardSprite;
  Ref<Sprite> CoinRewardSpriteRevised, HintRewardSpriteRevised, SkipRewardSpriteRevised, LuckyWheelRewardSpriteRevised;
  BonusDayItemInfoModel DayReward1, DayReward2, DayReward3, DayReward4, DayReward5, DayReward6;
  List<BonusDayItemInfoModel> DayReward7Array;

  // Empty for a day that is none of the seven.
  List<BonusDayItemInfoModel> GetReward(int day) const;
  Ref<Sprite> GetIcon(DailyRewardType rewardType) const;

  COMPONENT(DailyBonusConfig, Shared)
};

struct ChallengeDataItem {
  BonusCategory TypeInfo = BonusCategory::None;
  Ref<Sprite> Icon, LargeIcon;  // the large one may be missing
  int Index() const { return static_cast<int>(TypeInfo); }
};

class DailyChallengeConfig : public Shared {
 public:
  // None if there is no such item; two of them are a fault.
  const ChallengeDataItem* GetItem(BonusCategory category) const;
  const ChallengeDataItem* GetItem(int index) const { return GetItem(static_cast<BonusCategory>(index)); }

 private:
  List<ChallengeDataItem> _items;

  COMPONENT(DailyChallengeConfig, Shared)
};

// How an own game is promoted when there is no network for ads.
struct FakeAdInfo {
  List<std::string> OfflineAdPaths;
  std::string LinkKey, AndStoreId, IosStoreId;

  std::string OfflineLink() const { return "market://details?id=" + AndStoreId; }
  std::string Link() const;
  std::string Impression() const;
};

class FakeAdConfig : public PellucorGames::FaldrenModule::RemoteConfigAsset<
                         PellucorGames::FaldrenModule::Services::AdmostRemoteConfigService> {
 public:
  std::string OfflineAdId;                       // pairs of a game's code and its weight; empty: all in their order
  int OfflineAdMode = 0;                         // 1: whenever no interstitial is loaded, 2: only when offline too
  bool OfflineAdGoToMarket = false;              // straight to the store, without the tracker
  std::string OfflineAdExitButtonDelay = "5,3";  // seconds, of the film and of its end card

  List<PromoGameType> AllAds() const;
  const FakeAdInfo* GetAd(PromoGameType id) const;
  bool Exists(PromoGameType gameType) const { return _data.Has(gameType); }
  PromoGameType GetRandomAdId() const;  // not of this game itself
  const FakeAdInfo* GetRandomAd() const { return GetAd(GetRandomAdId()); }

 private:
  OrderedMap<PromoGameType, FakeAdInfo> _data;

  COMPONENT(FakeAdConfig, PellucorGames::FaldrenModule::RemoteConfigAsset<
                              PellucorGames::FaldrenModule::Services::AdmostRemoteConfigService>)
};

// The tabs at the foot of the home screen.
enum class FooterElementType : int32_t {
  None = -1,
  Shop = 0,
  Home = 1,
  Special = 2,
  Settings = 3,
  Nightmare = 4,
  DailyChallenge = 5,
  Challenge = 6,
  TriviaRush = 7
};

struct FooterData {
  Ref<SceneObject> ButtonTemplate;
};

class FooterDataConfig : public Shared {
 public:
  // As the remote side wants them, if it names only what there is. Home is always among them.
  List<FooterElementType> GetList() const;
  OrderedMap<FooterElementType, FooterData> GetDataList(const List<FooterElementType>& footerItemList) const;

 private:
  OrderedMap<FooterElementType, FooterData> _data;
  List<FooterElementType> defaultList{FooterElementType::Shop, FooterElementType::Home, FooterElementType::Special};

  COMPONENT(FooterDataConfig, Shared)
};

struct RushChapterData {
  TriviaChapterType Type = TriviaChapterType::None;
  std::string TitleKey = {}, TitleFallback = {};
  Ref<Sprite> SpriteIcon = nullptr;
};

class TriviaRushConfig : public Shared {
 public:
  List<RushChapterData> GetSet(const List<TriviaChapterType>& items) const;

 private:
  List<RushChapterData> _dataSet{{TriviaChapterType::Food},      {TriviaChapterType::Basketball},
                                 {TriviaChapterType::Capital},   {TriviaChapterType::Celebrity},
                                 {TriviaChapterType::Countries}, {TriviaChapterType::PopMusic},
                                 {TriviaChapterType::PopCulture}};

  COMPONENT(TriviaRushConfig, Shared)
};

}  // namespace Core::Configs
