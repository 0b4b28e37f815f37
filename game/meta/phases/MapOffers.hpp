#pragma once
#include "engine/core/Event.hpp"
#include "game/meta/bonus/GiftBoxVariantHelper.hpp"

// Include game/meta/MapConfigs.hpp for what lies on the map.
namespace Core::Configs {
struct Gift;
struct MapCharacterInfo;
}  // namespace Core::Configs

namespace Core::Managers {

// What waits at the levels of the map: gifts, wheel spins, characters and further modes of the game.
class MapOffers {
 public:
  // Raised when the player has reached one.
  static inline Event<Configs::Gift, int> OnGiftUnlocked;
  static inline Event<int> OnLuckyWheelUnlocked;
  static inline Event<Configs::MapCharacterInfo&> OnProdigyUnlocked;
  static inline Event<> OnDailyChallengeUnlocked, OnBuildingMetaUnlocked, OnTraumaTestUnlocked, OnTriviaRushUnlocked;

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

  static void SetGiftVersionConfig(int version) { giftBoxVariant.SetGiftVersionConfig(version); }
  static GiftBoxVersion MapGiftVersion() { return giftBoxVariant.MapGiftVersion; }
  static bool IsGiftBoxEnabled() { return giftBoxVariant.IsGiftBoxEnabled(); }

  // Characters beside the path, one for five levels. The last one beyond the end.
  static int MaxCharacterCount();
  static int GetCharacterIndex(int levelNo) { return levelNo / LevelsPerCharacter; }
  static Configs::MapCharacterInfo& GetCharacterByIndex(int characterIndex);
  static Configs::MapCharacterInfo& GetCharacterByLevel(int levelNo) {
    return GetCharacterByIndex(GetCharacterIndex(levelNo));
  }

 private:
  static constexpr int LevelsPerCharacter = 5;
  static inline GiftBoxVariantHelper giftBoxVariant;
};

}  // namespace Core::Managers
