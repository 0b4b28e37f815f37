#pragma once
#include "game/foundation/ModuleDebugger.hpp"

// What testers can change of the player, the levels and the ads while the game runs: the debug panel shows each
// property as a row and each operation as a button. Nothing in the game calls them.
class DebugOptions : public Shared {
 public:
  static constexpr const char *TOPCATEGORY = "___", *TOPCATEGORYLEVELCHEAT = "__LEVELCHEATING",
                              *TOPCATEGORYPROFILE = "__PROFILE", *OBSOLETECATEGORY = "OBSOLETE",
                              *BUILDING_META_CATEGORY = "OBSOLETE", *TRAUMA_TEST_CATEGORY = "OBSOLETE";

  enum class LanguageCode : int32_t {
    None = 0,
    ar = 1,
    zh_Hans = 2,
    zh_HK = 3,
    nl = 4,
    en = 5,
    fr = 6,
    de = 7,
    el = 8,
    he = 9,
    hi = 10,
    hu = 11,
    id = 12,
    it = 13,
    ja = 14,
    ko = 15,
    ms = 16,
    pl = 17,
    pt = 18,
    ro = 19,
    ru = 20,
    es = 21,
    tr = 22,
    ur = 23,
    vi = 24
  };

  static DebugOptions& Instance();
  // Reads like the page of a module: rows in the order of the table below, with what each of them asks of the panel.
  List<PellucorGames::Jorbitt::DebugRow> Rows(const std::string& category);

  // For a tool that plays the network's part.
  static inline Event<int> LastEcpmDataSimulationTriggered;

  // Counts are read from the profile and written to the inventory, from which the profile takes them.
  int Skip() const;
  void SetSkip(int value);
  int Hint() const;
  void SetHint(int value);
  int Coin() const;
  void SetCoin(int value);
  int LuckyWheel() const;
  void SetLuckyWheel(int value);
  void SetLastDailyInPastBy24();

  LanguageCode ActiveLanguage() const { return _activeLanguage; }
  void SetActiveLanguage(LanguageCode value);
  int TestECPMValue() const { return _ecpmValue; }
  void SetTestECPMValue(int value) { _ecpmValue = value; }
  int UsedEcpmValue() const;
  int LastEcpmValue() const;
  float CumulativeAdRevenue() const;
  void SetCumulativeAdRevenue(float value);
  void TriggerEcpmDataObtained();
  void ClearPlayerPrefs();
  void SendLocalNotifications();

  bool TestLevelsActive() const;
  void SetTestLevelsActive(bool value);
  std::string TestLevels() const;
  void SetTestLevels(const std::string& value);
  int ClearAfter() const { return _clearAfter; }
  void SetClearAfter(int value);
  void ClearAllLevels();
  void ClearBonusProgress();
  void OpenAllLevels();
  void TestDynamicLevelOrder();

  int DailyReward() const;
  void SetDailyReward(int value);
  std::string LastDailyTime() const;
  bool EnableDemoCanvas() const;
  void SetEnableDemoCanvas(bool value);
  int MetaCurrency() const;
  void SetMetaCurrency(int value);
  int CurrentMapIndex() const;
  void SetCurrentMapIndex(int value);
  void AdvanceMetaMap();
  void PlayLevel();
  void OnLevelStart();
  void OnLevelComplete();
  void OnLevelHint();
  void OnLevelSkip();
  void DemoReward();
  void LogAllEcpmThresholds();
  void OpenMultiGiftBox();
  void ClearTraumaTestProgress();

  int Level = 0;  // for the buttons about one level

 private:
  template <class T>
  static void LogChange(const char* name, const T& value);

  Ref<engine::SceneObject> demoCanvas;
  LanguageCode _activeLanguage = LanguageCode::None;
  int _clearAfter = 1, _ecpmValue = 1;

  COMPONENT(DebugOptions, Shared)
};
