#pragma once
#include "game/config/CrossPromo.hpp"
#include "game/config/GachaRemoteHelper.hpp"
#include "game/foundation/Singletons.hpp"

// Include the class of the settings you read.
namespace PellucorGames::GameUtilities::Models {
class AdmostRemoteConfig;
class FirebaseRemoteConfig;
class LevelRemoteConfig;
class NightmareLevelRemoteConfig;
class ChallengeLevelRemoteConfig;
class TraumaRemoteConfig;
}  // namespace PellucorGames::GameUtilities::Models
namespace Core {
enum class BonusCategory : int32_t;
class GameConfig;
namespace Configs {
class FakeAdConfig;
}
}  // namespace Core

namespace Core::Managers {

// The game's way to its remotely tunable values.
class RemoteConfigManager : public SingletonWrapper<RemoteConfigManager> {
 public:
  // None if the asset is missing. Before the remote values have come they give the last known ones.
  static Ref<GameConfig> Config();
  static Ref<PellucorGames::GameUtilities::Models::AdmostRemoteConfig> AdmostConfig();
  static Ref<PellucorGames::GameUtilities::Models::FirebaseRemoteConfig> FirebaseConfig();
  static Ref<PellucorGames::GameUtilities::Models::LevelRemoteConfig> LevelConfig();
  static Ref<PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig> NightmareLevelConfig();
  static Ref<PellucorGames::GameUtilities::Models::ChallengeLevelRemoteConfig> ChallengeLevelConfig();
  static Ref<PellucorGames::GameUtilities::Models::TraumaRemoteConfig> TraumaTestConfig();
  static Ref<Configs::FakeAdConfig> OfflineAdConfig();

  void Initialize(IBaseManagerService* managerService) override;
  static bool IsReady();
  // At once, and again when remote values have come.
  void NowAndWhenReady(std::function<void()> callback);

  static bool IsRevisedUI() { return true; }
  static std::string GetQuestionId(int levelNo);
  static std::string GetBonusQuestionId(BonusCategory category, int levelNo);
  static List<std::string> GetLevelList();
  bool TryGetCrossPromoIndex(int levelIndex, Models::CrossPromo::OtherGame& game, int& gameIndex);
  GachaVersion GetGachaConfig(int& baseGachaReward);

 protected:
  void AwaitResult(ResultCallback callback) override;

 private:
  GachaRemoteHelper gachaRemoteHelper;

  COMPONENT(RemoteConfigManager, SingletonWrapper<RemoteConfigManager>)
};

}  // namespace Core::Managers
