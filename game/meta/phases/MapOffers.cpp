/*
 * Compares a level index with the map and remote configs to tell what waits there, and raises the
 * matching static event when something is to be announced. The methods that return a bool answer
 * such questions, and some of the raising ones build on them. The character path also keeps state:
 * the last announced index lives in UserModel, so that a character is announced once. Claims go to
 * MapGiftsConfig first and then to the button on the main screen.
 */
#include "game/meta/phases/MapOffers.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/foundation/Module.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Managers {

using Models::UserModel;
using PellucorGames::Jorbitt::ConfigUtility::LoadConfig;
using UI::UIManager;

void MapOffers::CheckGiftToUnlockOnReturn(int levelIndex) {
  Configs::Gift gift;
  auto config = LoadConfig<Configs::MapGiftsConfig>();
  // The gift is filled in by TryGetGift, so it may be read only after that call has returned true.
  // It is the last condition for that reason.
  if (IsGiftBoxEnabled() && config && config->TryGetGift(levelIndex, gift))
    OnGiftUnlocked.RaiseGuarded(gift, levelIndex);
}

void MapOffers::CheckLuckyWheelToUnlockOnReturn(int levelIndex) {
  if (CheckLuckyWheel(levelIndex)) OnLuckyWheelUnlocked.RaiseGuarded(levelIndex);
}

void MapOffers::CheckProdigyAtLevel(int levelIndex) {
  int index = 0;
  // The peek stands first because it may store a starting index, which has to happen even while no
  // characters are configured.
  if (!PeekForProdigyAtLevel(levelIndex, index) || MaxCharacterCount() == 0) return;
  // Stored before the event, so that a listener that peeks again finds this index already taken
  // and gets false.
  UserModel::SetLastUnlockedProdigy(index);
  OnProdigyUnlocked.RaiseGuarded(GetCharacterByIndex(index));
}

void MapOffers::CheckDailyChallengeAtLevel(int levelIndex) {
  if (levelIndex == RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeStartLevel)
    OnDailyChallengeUnlocked.RaiseGuarded();
}

void MapOffers::CheckBuildingMetaAtLevel(int levelIndex) {
  if (levelIndex == RemoteConfigManager::LevelConfig()->buildingMetaStartLevel) OnBuildingMetaUnlocked.RaiseGuarded();
}

void MapOffers::CheckTraumaTestAtLevel(int levelIndex) {
  // A start level that is not the stored OpenedLevel raises nothing, even if the test is
  // configured for it.
  if (CheckTraumaTest(levelIndex) && levelIndex == ProfileManager::Instance()->Get<int>("OpenedLevel"))
    OnTraumaTestUnlocked.RaiseGuarded();
}

void MapOffers::CheckTriviaRushAtLevel(int levelIndex) {
  if (levelIndex == RemoteConfigManager::LevelConfig()->triviaRushLevelsUnlockStartLevel)
    OnTriviaRushUnlocked.RaiseGuarded();
}

// What waits at a level of the map.

bool MapOffers::CheckGift(int levelIndex) {
  return IsGiftBoxEnabled() && Configs::MapGiftsConfig::CheckGift(levelIndex);
}
bool MapOffers::CheckLuckyWheel(int levelIndex) { return Configs::MapGiftsConfig::CheckLuckyWheel(levelIndex); }

// Needs both switches besides the level. CheckBuildingMetaAtLevel compares the level alone.
bool MapOffers::CheckBuildingMeta(int levelIndex) {
  auto config = RemoteConfigManager::AdmostConfig();
  return config && config->isBuildingMetaEnabled && config->openBuildingMetaOnStartLevel &&
         levelIndex == RemoteConfigManager::LevelConfig()->buildingMetaStartLevel;
}

bool MapOffers::CheckTraumaTest(int levelIndex) {
  auto config = RemoteConfigManager::TraumaTestConfig();
  return config && config->traumaIntroForced && config->traumaTestVariant != 0 &&
         config->StartLevels().Contains(levelIndex);
}

// The first question only remembers where the player stands.
bool MapOffers::PeekForProdigyAtLevel(int levelIndex, int& unlockedCharacterIndex) {
  // Stays -1 on each path that returns false, so a caller never reads an index left from before.
  unlockedCharacterIndex = -1;
  int index = GetCharacterIndex(levelIndex);
  auto last = UserModel::LastUnlockedProdigy();
  // One less than the current index, so that the character of this very level is still to come.
  // First asked at level 10, index 2, it stores 1 and returns false; asked again at level 10, 1 is
  // below 2 and it returns true with 2.
  if (!last) UserModel::SetLastUnlockedProdigy(index - 1);
  if (!last || levelIndex % LevelsPerCharacter != 0 || *last >= index) return false;
  unlockedCharacterIndex = index;
  return true;
}

void MapOffers::SetGiftClaimed(int levelIndex) {
  Configs::MapGiftsConfig::SetGiftClaimed(levelIndex);
  UIManager::Instance()->MainScreen()->RefreshButtonGift(levelIndex);
}
void MapOffers::SetLuckyWheelClaimed(int levelIndex) {
  Configs::MapGiftsConfig::SetLuckyWheelClaimed(levelIndex);
  UIManager::Instance()->MainScreen()->RefreshButtonLuckyWheel(levelIndex);
}

int MapOffers::MaxCharacterCount() {
  auto config = LoadConfig<Configs::MapCharactersConfig>();
  return config ? config->Characters.Count() : 0;
}

Configs::MapCharacterInfo& MapOffers::GetCharacterByIndex(int characterIndex) {
  // Gives the returned reference something to point to when there are no characters. All such
  // callers share this one object.
  static Configs::MapCharacterInfo nobody;
  int count = MaxCharacterCount();
  if (count == 0) return nobody;
  // With 8 characters, level 55 gives index 11, which is held to 7. The count must not be 0 here,
  // as the upper bound would then lie below the lower one.
  return LoadConfig<Configs::MapCharactersConfig>()->Characters[std::clamp(characterIndex, 0, count - 1)];
}

}  // namespace Core::Managers
