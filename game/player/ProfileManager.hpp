#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/player/MirroredItems.hpp"
#include "game/player/QuestionRoad.hpp"

namespace Core::Managers {

using Models::UserModel;

class Database;
class FirebaseAuthHelper;

// Owns the player's profile: reads it at the start, lets its copy in the cloud arrive in time, keeps it in step with
// the inventory, and saves each change. The questions of the levels are a class of their own, called by this name.
class ProfileManager : public SingletonWrapper<ProfileManager>, public QuestionRoad {
 public:
  static constexpr double TIME_OUT = 7;  // seconds that the cloud copy may take

  explicit ProfileManager(Ref<ReactiveUser> user = PellucorGames::WexmoorCore::MakeModel<ReactiveUser>());

  void Initialize(IBaseManagerService* managerService) override;
  bool IsReady() const { return isReady; }

  static inline Event<const UserModel&> OnUserUpdate;
  static inline Event<int> OnOpenedLevelUpdate, OnCoinUpdate;
  static inline Event<> OnRoadReplaced;  // many levels at once

  const UserModel& CurrentUser() const { return _user->Current(); }
  const std::string& UniqueId();
  template <class T>
  T Get(const std::string& key) const {
    if constexpr (engine::detail::ListTraits<T>::value)
      return *_user->Get<Models::SharedList<typename T::value_type>>(key);
    else return _user->Get<T>(key);
  }
  // Refuses unknown keys, values of another type and the counts that the inventory owns, and logs an error.
  void Set(const std::string& key, const Value& value);
  // The callback takes (init, value).
  template <class O, class F>
  void Subscribe(const std::string& key, O owner, F callback) {
    _user->Subscribe(key, owner, callback);
  }
  template <class O, class F>
  void Unsubscribe(const std::string& key, O owner, F callback) {
    _user->Unsubscribe(key, owner, callback);
  }

  // Counts that the inventory holds, by the profile's names for them.
  void AddToInventory(const std::string& itemNameInModel, int amount) { items->Add(itemNameInModel, amount); }
  bool TryConsumeFromInventory(const std::string& itemNameInModel, int amount) {
    return items->TryConsume(itemNameInModel, amount);
  }
  bool CheckInventory(const std::string& itemNameInModel, int amount) { return items->Check(itemNameInModel, amount); }
  bool CheckCache(const std::string& fieldName, int amount) const { return Get<int>(fieldName) > amount; }
  void AddCoin(int amount) { AddToInventory("Coin", amount); }
  void AddHint(int amount) { AddToInventory("Hint", amount); }
  void AddSkip(int amount) { AddToInventory("Skip", amount); }
  void AddLuckyWheel(int amount) { AddToInventory("LuckyWheel", amount); }
  bool TryConsumeCoin(int amount) { return TryConsumeFromInventory("Coin", amount); }
  bool TryConsumeHint(int amount) { return TryConsumeFromInventory("Hint", amount); }
  bool TryConsumeSkip(int amount) { return TryConsumeFromInventory("Skip", amount); }
  bool TryConsumeLuckyWheel(int amount) { return TryConsumeFromInventory("LuckyWheel", amount); }
  bool CheckCoin(int amount) { return CheckInventory("Coin", amount); }
  bool CheckHint(int amount) { return CheckInventory("Hint", amount); }
  bool CheckSkip(int amount) { return CheckInventory("Skip", amount); }
  bool CheckLuckyWheel(int amount) { return CheckInventory("LuckyWheel", amount); }

  // Progress.
  void SaveBonusProgress(BonusCategory currentBonusCategory, int currentLevelNo);
  int GetBonusProgress(const std::string& bonusCategory) const;  // -1 if there is none

  // Cloud.
  void SetImportedUser(std::shared_ptr<UserModel> importedUser);
  void CreateUserIfDoesNotExist(std::function<void(bool success)> callback);

  // For the debug panel.
  void OpenAllLevels();
  void ClearLevels(int maxLevel);
  void ClearBonusProgress();

  void OnAppFocus(bool on) override;
  void OnAppPause(bool on) override;
  void OnAppQuit() override;

 protected:
  void AwaitResult(ResultCallback callback) override;

 private:
  bool TryLoadOldUserFromCache();
  std::shared_ptr<UserModel> LoadUserFromCache();
  void OnCoreProcessesInitializationComplete();
  Routine CancellationRoutine(double delay);
  void SetReady(InitializationResult result);

  void TakeCountsIfBehind();
  void SetInventory();
  void SaveUser();
  Routine SaveLocal();
  void StoreUser();
  void WriteUser();

  void ImportUserFromCloudWhenReady();
  Routine LoadUserWithFirestore(std::string uniqueId);
  void OnUserLoad(std::shared_ptr<UserModel> fetchedUser, bool fetchCompletedSuccessfully);
  void CompleteImportPhase();
  void HandOverLateUser(std::shared_ptr<UserModel> merged);
  void ExportUserToCloud();
  bool MayUseCloud() const;

  const Ref<ReactiveUser> _user;
  const Ref<MirroredItems> items;
  Ref<FirebaseAuthHelper> authHelper;
  Ref<Database> remoteFirestoreProfile;
  List<ResultCallback> _onReadyCallbacks;
  bool isReady = false;
  bool isImportPhaseCompleted = false;  // the cloud copy is settled: pushes may begin
  bool isLocalUserDirty = false, isCloudUserDirty = false;
  double startTime = 0;
  Handle cancelHandle;
  std::string _uniqueId, savedText;
  bool isProfileBehind = false;  // nothing was stored, or the latest text cannot be read

  COMPONENT(ProfileManager, SingletonWrapper<ProfileManager>)
};

// Holds a profile that came from the cloud too late for the start, until the map can show it.
class ProfileUpdateHelper {
 public:
  bool IsProfileUpdated = false;

  void TriggerProfileUpdate(std::shared_ptr<UserModel> importedUser) {
    _importedUser = std::move(importedUser), IsProfileUpdated = true;
  }
  void InitiatePhase();

 private:
  std::shared_ptr<UserModel> _importedUser;
};

}  // namespace Core::Managers
