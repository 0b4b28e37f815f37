#pragma once
#include "engine/time/Date.hpp"
#include "game/features/leaderboard/LeaderBoardHelper.hpp"
#include "game/meta/bonus/DailyBonusHelper.hpp"
#include "game/meta/phases/MapAdvanceHelper.hpp"
#include "game/meta/phases/SwitchedOffOffers.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core {

// What may come next for a player who is on the map.
enum class MainScenePhase : int32_t {
  None = 0,
  DailyBonus = 1,
  DailyMissedBonus = 2,
  Prodigy = 3,
  LuckyWheel = 4,
  LeaderBoard = 5,
  GiftBox = 6,
  BonusLevel = 7,
  MapAdvance = 9,
  StartLevel = 10,
  EndGameCrossPromo = 11,
  DailyChallenge = 13,
  BuildingMeta = 14,
  TraumaTest = 15,
  TriviaRush = 16
};

}  // namespace Core

namespace Core::UI {
class MainScreenController;
}

namespace Core::Managers {

// Decides what comes next on the home screen: it walks through the phases, starts the first one that is due, and walks
// again when that one is over. The last phase opens the next level's start panel.
class GameManager : public Component {
 public:
  static inline bool DEBUG_MODE_ENABLED = false;
  static inline bool IsReady = false;  // from the first map scene on
  static inline Event<> OnReady;

  // The game's present local date and time.
  static Date Now();
  // Only the first one is ever stored.
  static Date FirstLoginDateTime();
  static void SetFirstLoginDateTime(const Date& date);
  static DailyBonusHelper& DailyHelper();
  static FreeMapRewardVersionHelper& FreeMapRewardVersion();

  // The player has chosen a level on the map.
  static void OnMapButtonClick(int levelNo);
  // The map takes it over when it next moves on.
  static void OnUserImportFromCloud(std::shared_ptr<UserModel> importedUser);
  // What will wait on the map at that level.
  static MainScenePhase CheckLevel(int levelNumber);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void OnMainScreenCreated(Ref<UI::MainScreenController> screen);
  void OnAppFocus(bool on) override;
  void ListenToLevels();
  void AfterNewLevelOpened();
  static bool IsOnBareMap();
  void CheckOnMapOpen();
  static void GoToOpenedLevel(float seconds);
  void TakeOverLateProfile();

  bool ExecuteChecks(const List<MainScenePhase>& phases);
  bool StartPhase(MainScenePhase phase);
  bool AdvanceMap();
  bool StartLevel();
  static bool IsDueAt(MainScenePhase phase, int levelNumber);

  ProfileUpdateHelper profileUpdateHelper;
  std::optional<MapAdvanceHelper> mapAdvance;
  LeaderBoardHelper leaderBoard;
  bool autoStartLevel = false;  // whether the next walk ends in a level
  bool isLevelDone = false;     // since the map was last there
  static inline std::optional<DailyBonusHelper> dailyHelper;
  static inline FreeMapRewardVersionHelper freeMapReward;
  static inline Ref<GameManager> instance;

  COMPONENT(GameManager, Component)
};

}  // namespace Core::Managers
