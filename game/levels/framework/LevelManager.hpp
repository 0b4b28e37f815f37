#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/levels/framework/GiftBoxVariantHelper.hpp"
#include "game/levels/framework/LevelInfo.hpp"
#include "game/levels/framework/LevelPool.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/ui/GuiState.hpp"

namespace engine {
class Sprite;
}

// Include game/config/MapConfigs.hpp for what lies on the map.
namespace Core::Configs {
struct Gift;
struct MapCharacterInfo;
class MapCharactersConfig;
class MapGiftsConfig;
class SpecialChapterConfig;
}  // namespace Core::Configs

namespace Core::Managers {

// The way through a level, from its choice to its end. A level slot is a number on the map, from 1; its question is the
// content that plays there; its key names it in the pool.
class LevelManager : public SingletonWrapper<LevelManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override;

  // Raised on the way; the map, the game screen and the side features listen.
  static inline Event<int, BonusCategory> OnPlayLevel;
  static inline Event<bool> OnLevelSuccessStart;  // once a level; false: skipped
  static inline Event<> OnLevelFailStart;
  static inline Event<int> OnLevelComplete;
  static inline Event<> OnAllLevelsCompleted;
  static inline Event<Configs::Gift, int> OnGiftUnlocked;
  static inline Event<int> OnLuckyWheelUnlocked;
  static inline Event<BonusCategory> OnSpecialLevelUnlocked;
  static inline Event<Configs::MapCharacterInfo&> OnProdigyUnlocked;
  static inline Event<> OnDailyChallengeUnlocked, OnBuildingMetaUnlocked, OnTraumaTestUnlocked, OnTriviaRushUnlocked;
  static inline Event<HintType> OnHintTypeChange;

  // The level being prepared or played.
  static inline int CurrentLevelNo = 0;
  static inline std::string CurrentLevelKey, CurrentQuestionId;
  static inline BonusCategory CurrentBonusCategory = BonusCategory::None;
  static inline bool IsBonusLevelsActive = false, IsGamePlayActive = false, IsLevelFinalized = false;
  static inline bool CurrentLevelIsHardInjected = false;
  // The highest opened slot, and the map's character there.
  static inline int LastOpenedLevelNo = 0;
  static Configs::MapCharacterInfo& NextProdigy() { return GetCharacterByLevel(LastOpenedLevelNo); }

  // Main levels.
  static void OpenLevelStartPanel(int levelNo);
  static void PlayLevel(int levelNo, bool forceOpen = false);
  static void UpdateCurrentLevel(int levelNo);
  // When the game screen has opened.
  static void ActivateLevelWhenReady();
  // Another number for each level made current, and on the map: what began in one must not end the next.
  static int CurrentPlay() { return currentPlay; }
  // Before that there is nothing to skip.
  static bool IsLevelShown() { return shownPlay == currentPlay; }
  static std::string GetLevelKey(int levelNo);
  static std::string GetLevelKey(int levelNo, BonusCategory category);
  static std::string GetCurrentLevelKey(int levelNo);

  // The end of a level; delays in seconds. Level scripts may announce a success before its closing scene.
  static void Success(float delay);
  static void SendLevelSuccessStart(bool success);
  static void Failure(float delay);
  static void SendLevelFailStart() { OnLevelFailStart.RaiseGuarded(); }
  static void SkipLevel();
  static void FinalizeLevel(bool isCompleted);
  static void OpenWinPage();
  static void OpenBonusWinPage();
  static void OpenBonusSecondChancePage();
  // All successes ever, by which ads are timed.
  static int LevelProgressionIndex();
  static void SetLevelProgressionIndex(int index);
  static inline int BonusSecondChance = 0;

  // What waits at a level of the map.
  static bool CheckGift(int levelIndex);
  static bool CheckLuckyWheel(int levelIndex);
  static bool CheckBuildingMeta(int levelIndex);
  static bool CheckTraumaTest(int levelIndex);
  static bool PeekForProdigyAtLevel(int levelIndex, int& unlockedCharacterIndex);
  static void CheckGiftToUnlockOnReturn(int levelIndex);
  static void CheckLuckyWheelToUnlockOnReturn(int levelIndex);
  static void CheckProdigyAtLevel(int levelIndex);
  static void CheckDailyChallengeAtLevel(int levelIndex);
  static void CheckBuildingMetaAtLevel(int levelIndex);
  static void CheckTraumaTestAtLevel(int levelIndex);
  static void CheckTriviaRushAtLevel(int levelIndex);
  static void SetGiftClaimed(int levelIndex);
  static void SetLuckyWheelClaimed(int levelIndex);
  static GiftBoxVersion MapGiftVersion() { return Instance()->giftBoxVariant.MapGiftVersion; }
  static bool IsGiftBoxEnabled() { return Instance()->giftBoxVariant.IsGiftBoxEnabled(); }

  // Characters beside the path, one for five levels. The last one beyond the end.
  static int MaxCharacterCount();
  static int GetCharacterIndex(int levelNo) { return levelNo / 5; }
  static Configs::MapCharacterInfo& GetCharacterByIndex(int characterIndex);
  static Configs::MapCharacterInfo& GetCharacterByLevel(int levelNo) {
    return GetCharacterByIndex(GetCharacterIndex(levelNo));
  }

  // Bonus chapters.
  static Ref<Configs::SpecialChapterConfig> SpecialChapterConfig() { return Instance()->chapters; }
  static const List<BonusCategoryInfo>& CategoryInfos(BonusMainCategory mainCategory);
  static const List<BonusCategoryInfo>& CategoryInfos(BonusCategory category);
  static bool PeekForBonusAtLevel(int levelIndex, BonusCategory& promotedChapter);
  static void CheckBonusAtLevel(int levelIndex);
  static void PlaySpecialChapter(BonusCategory category, int levelNo);
  static void SetBonusLevel(int newLevel);
  static void CheckForProgress();
  // Where a chapter is listed, and the first one that has levels left.
  static BonusMainCategory ListOf(BonusCategory category);
  static BonusCategory FindUnfinishedChapter();
  static int BonusCategoryLevelCount(BonusCategory category);
  static int BonusCategoryLevelCount() { return BonusCategoryLevelCount(CurrentBonusCategory); }
  static inline bool IsChapterPromotedFirstTime = false;
  static std::string PromotedChapter();
  static void SetPromotedChapter(const std::string& chapter);
  static bool IsBonusCategoryUnlockedWithRwOrPay(BonusCategory category);
  static void SetBonusCategoryUnlockedWithRwOrPay(BonusCategory category);
  // A level as a moving picture, outside of play. The callback gets none if there is no such question.
  static void LoadLevelOutsideGameFlowAsync(const std::string& questionName, Ref<SceneObject> root,
                                            std::function<void(Ref<SceneObject>)> callback);
  static bool TryGetSpecialMapButtonSprite(int levelNo, Ref<Sprite>& activeSprite, Ref<Sprite>& passiveSprite);

  // Hint and praise of the level in play.
  static HintType CurrentHintType() { return currentHintType; }
  static void SetCurrentHintType(HintType type);
  static std::string GetHint();
  static std::string GetCongratulation();
  static std::string GetFallbackCongratulation();

 protected:
  void AwaitResult(ResultCallback) override {}  // nobody waits for it

 private:
  // Loading ahead. Gives the question.
  static std::string CacheLevel(int levelNo);
  static std::string LoadLevel(int levelNo);
  static std::string LoadBonusLevel(int levelNo, BonusCategory category);
  static void LoadUnlessCached(const std::string& key, const std::string& question, std::function<void()> onFail);
  static void OnLevelLoaded(const std::string& levelKey);
  static void OnLevelLoadFail(int levelNo);
  static void OnBonusLevelLoadFail(const std::string& levelKey);
  static void MoveOnOverMissingLevels();
  static void ReturnWithoutLevel();

  static void LeaveBonusChapter();
  static bool TryActivate(const std::string& levelKey);
  static void SetIsWaitingForLevel(bool on);
  void OnRemoteConfigReady();
  void OnHeadGuiStateChange(HeadGuiState headState);
  void OnUserUpdate();

  static Routine WinRoutine(float delay, int play);
  static Routine BonusWinRoutine(float delay, int play);
  static Routine FailRoutine(float delay, int play);
  static void FailLevel();
  static void SkipBonusLevel();
  static void OpenNextBonusLevel();

  static List<BonusCategoryInfo> GetBonusCategoriesInOrder(BonusMainCategory mainCategory);
  static bool MayPromote(BonusCategory category, int level);
  static void AskFetchProgress(BonusCategory category, int maxProgress);

  static inline int currentPlay = 1, shownPlay = 0;
  static inline bool isBonusLevelEnded = false, isBonusLevelFailing = false;
  static inline int missingInARow = 0;  // levels that could not be loaded
  static inline int progressionIndex = -1;
  static inline Handle waiting;  // for a level, with the game screen open
  static inline HintType currentHintType = HintType::Default;

  Ref<LevelPool> pool = New<LevelPool>();
  GiftBoxVariantHelper giftBoxVariant;
  Ref<Configs::MapGiftsConfig> gifts;
  Ref<Configs::MapCharactersConfig> characters;
  Ref<Configs::SpecialChapterConfig> chapters;
  std::map<BonusMainCategory, List<BonusCategoryInfo>> categoryInfos;

  COMPONENT(LevelManager, SingletonWrapper<LevelManager>)
};

}  // namespace Core::Managers
