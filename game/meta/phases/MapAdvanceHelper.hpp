#pragma once
#include "game/config/Chapters.hpp"
#include "game/meta/MapConfigs.hpp"

namespace Core {

// Whether a page that comes only once still waits for the player, also when the game ended before he was on the map.
class WaitingPage {
 public:
  explicit WaitingPage(const char* page) : key(std::string("WaitingPage") + page) {}
  operator bool() const;
  WaitingPage& operator=(bool isWaiting);

 private:
  std::string key;
};

// Remembers what the end of a level has opened on the map, until the player is there to see it. Each operation that
// initiates a phase tells whether the map or a screen has taken over.
class MapAdvanceHelper {
 public:
  MapAdvanceHelper();

  bool IsNewLevelOpened = false, IsNewGiftOpened = false, IsLuckyWheelOpened = false;
  WaitingPage IsBonusLevelUnlocked{"BonusLevel"}, IsNewProdigyOpened{"Prodigy"}, IsBuildingMetaUnlocked{"BuildingMeta"},
      IsNewTraumaTestUnlocked{"TraumaTest"}, IsDailyChallengeOpened{"DailyChallenge"},
      IsTriviaRushUnlocked{"TriviaRush"};
  BonusCategory UnlockedBonusLevel = BonusCategory::None;
  bool IsEndGameCrossPromoTime() const { return isAllLevelsFinished && !isEndGameCrossPromoDisplayed; }

  void TriggerNewLevelOpen(int openedLevelIndex, bool isSkippedPreviousLevel);
  void TriggerBonusLevelUnlocked(BonusCategory category);
  void TriggerAllLevelsFinished() { isAllLevelsFinished = true; }
  void TriggerNewProdigy(const Configs::MapCharacterInfo& unlockedProdigy);
  void TriggerGiftPhase(const Configs::Gift& unlockedGift, int giftLevel);
  void TriggerLuckyWheel(int luckyWheelLevel);
  static bool WasLuckyWheelOffered(int level);  // as the last one
  void UnlockBuildingMeta() { IsBuildingMetaUnlocked = true; }
  void TriggerDailyChallengeLevelUnlocked();
  void TriggerTriviaRushUnlocked();

  bool InitiateNewLevelOpenPhase();
  bool InitiateBonusLevelUnlockPhase();
  bool InitiateEndGameCrossPromoPhase();
  bool InitiateProdigyPhase();
  bool InitiateGiftBoxPhase();
  bool InitiateLuckyWheelPhase();
  bool InitiateBuildingMetaPhase();
  bool InitiateDailyChallengeLevelUnlockedPhase();
  bool InitiateTriviaRushUnlockedPhase();
  bool InitiateTraumaTestPhase();

 private:
  int _openedLevelIndex = 0, _giftLevel = 0, _luckyWheelLevel = 0;
  bool _isSkippedPreviousLevel = false;
  Configs::MapCharacterInfo _unlockedProdigy;
  Configs::Gift _unlockedGift;
  bool isAllLevelsFinished = false, isEndGameCrossPromoDisplayed = false;
};

// What the popups learn that open for a place on the map.
struct IProdigyInfo {
  virtual ~IProdigyInfo() = default;
  virtual void SetProdigy(bool isFirstTime, Ref<Sprite> icon, const std::string& infoKey) = 0;
};
struct IGiftBoxPanel {
  virtual ~IGiftBoxPanel() = default;
  virtual void Initialize(bool isFirstTime, int levelNo, const Configs::Gift& gift) = 0;
};
struct ILuckyWheel {
  virtual ~ILuckyWheel() = default;
  int levelNo = 0;
};

}  // namespace Core
