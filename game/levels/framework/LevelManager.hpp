#pragma once
#include "game/features/chapters/BonusChapters.hpp"
#include "game/foundation/Singletons.hpp"
#include "game/levels/framework/LevelPool.hpp"
#include "game/levels/framework/LevelTexts.hpp"
#include "game/meta/phases/MapOffers.hpp"
#include "game/ui/GuiState.hpp"

namespace Core::Managers {

// The way through a level, from its choice to its end. A level slot is a number on the map, from 1; its question is the
// content that plays there; its key names it in the pool. What the map offers, bonus chapters and a level's texts are
// classes of their own, whose state only they write; all are called by this name.
class LevelManager : public SingletonWrapper<LevelManager>, public MapOffers, public BonusChapters, public LevelTexts {
 public:
  void Initialize(IBaseManagerService* managerService) override;

  // Raised on the way; the map, the game screen and the side features listen.
  static inline Event<int, BonusCategory> OnPlayLevel;
  static inline Event<bool> OnLevelSuccessStart;  // once a level; false: skipped
  static inline Event<> OnLevelFailStart;
  static inline Event<int> OnLevelComplete;
  static inline Event<> OnAllLevelsCompleted;

  // The level being prepared or played.
  static inline int CurrentLevelNo = 0;
  static inline std::string CurrentLevelKey, CurrentQuestionId;
  static BonusCategory CurrentBonusCategory;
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

  // Bonus chapters.
  static void PlaySpecialChapter(BonusCategory category, int levelNo);
  static void SetBonusLevel(int newLevel);
  static void CheckForProgress();
  using BonusChapters::BonusCategoryLevelCount;
  static int BonusCategoryLevelCount() { return BonusCategoryLevelCount(CurrentBonusCategory); }
  // A level as a moving picture, outside of play. The callback gets none if there is no such question.
  static void LoadLevelOutsideGameFlowAsync(const std::string& questionName, Ref<SceneObject> root,
                                            std::function<void(Ref<SceneObject>)> callback);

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

  static Routine WinRoutine(float delay, int play);
  static Routine BonusWinRoutine(float delay, int play);
  static Routine FailRoutine(float delay, int play);
  static void FailLevel();
  static void SkipBonusLevel();
  static void OpenNextBonusLevel();

  static void AskFetchProgress(BonusCategory category, int maxProgress);

  static inline int currentPlay = 1, shownPlay = 0;
  static inline bool isBonusLevelEnded = false, isBonusLevelFailing = false;
  static inline int missingInARow = 0;  // levels that could not be loaded
  static inline int progressionIndex = -1;
  static inline Handle waiting;  // for a level, with the game screen open

  Ref<LevelPool> pool = New<LevelPool>();

  COMPONENT(LevelManager, SingletonWrapper<LevelManager>)
};

}  // namespace Core::Managers
