#pragma once
#include "game/consent/ConsentStrings.hpp"
#include "game/consent/RegulationLookup.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/Service.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::DataUsageConsentModule {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

enum class UserResponse : int32_t { Unknown = 0, Yes = 1, No = 2 };

using ConsentMapType = OrderedMap<std::string, bool>;  // by the platform's id of each data processor

// A platform that asks the player itself and keeps the answers for each data processor.
struct IDataUsageConsentService {
  virtual ~IDataUsageConsentService() = default;
  virtual bool Ready() const = 0;
  virtual bool IsConsentRequiredInThisLocation() const = 0;
  virtual bool ShouldCollectConsent() const = 0;
  virtual std::optional<Area> CurrentArea() const = 0;
  virtual const ConsentMapType* ConsentMap() const = 0;
  virtual std::string TCString() const = 0;
  virtual std::string ACString() const = 0;
  virtual std::string CountryCode() const = 0;
  virtual std::string RegionCode() const = 0;
  virtual void Initialize() = 0;
  virtual void WhenReady(ResultCallback callback) = 0;
  virtual void ShowBasicConsentForm() = 0;
  virtual void ShowAdvancedConsentForm() = 0;
  virtual void LogTCFData() = 0;
  virtual void LogACData() = 0;
  virtual std::string ServiceName() const = 0;
  Event<> BasicConsentFormClosed, AdvancedConsentFormClosed, ConsentUpdated;
};

class DataUsageConsentConfig : public Jorbitt::OfflineModuleConfig {
 public:
  Ref<IGetAreaResultAsyncHandler> DataRegulationLookupService = New<HttpRegulationLookupService>();
  bool ForceCacheLocation = false;
  Ref<SceneObject> DefaultPopupTemplate;
  int AgeRestriction = 16;
  bool UseNativeTexts = true;
  std::string FixedLanguageCode = "en";  // empty: the player's own

  COMPONENT(DataUsageConsentConfig, Jorbitt::OfflineModuleConfig)
};

// The contract between the game's own consent popup and the manager.
class ConsentPromptViewBase : public Component {
 public:
  std::function<void()> OnPromptDismissed;
  virtual void Initialize() {}
  void NotifyPromptDismissed() {
    if (OnPromptDismissed) OnPromptDismissed();
  }

  COMPONENT(ConsentPromptViewBase, Component)
};

class DataUsageConsentDebugger;

// Settles at each start which regulation holds for the player and that a consent form was answered, and tells everyone
// afterwards what may be used.
class DataUsageConsentManager
    : public Jorbitt::Module<DataUsageConsentManager, DataUsageConsentConfig, DataUsageConsentDebugger>,
      public Jorbitt::IUserResponseHandler {
 public:
  double UserResponseDuration() const override { return userResponseDuration; }

  // At the earliest point of the start: asks for the regulation area.
  static void PreInitialize();
  // The first one stays. It lives for the whole run.
  static void RegisterService(IDataUsageConsentService& service);
  static inline IDataUsageConsentService* Service = nullptr;

  // As the platform or the look-up says, else where the player gave the stored answers or, without any, was last. None:
  // nobody knows.
  static std::optional<Area> KnownArea();
  static Area CurrentArea() { return KnownArea().value_or(Area::Safe); }
  static std::string CountryCode();
  static std::string RegionCode();
  static UserResponse UserConsent();
  static void SetUserConsent(UserResponse response);

  // Where no law asks for the player's answer everything may be used; elsewhere it is Unknown until they give one.
  static UserResponse GetConsent(const std::string& templateId);
  static UserResponse GetConsent(int vendorId, const List<int>& purposeIds);
  static UserResponse GetConsent(uint64_t providerId);
  static inline Event<> ConsentUpdated;

  static bool IsConsentRequiredInThisLocationFromCmp() { return Service && Service->IsConsentRequiredInThisLocation(); }
  static bool ShouldCollectConsentFromCmp() { return Service && Service->ShouldCollectConsent(); }
  static void ShowBasicConsentForm();
  static void ShowAdvancedConsentForm();

  static ConsentMapType ConsentMap() { return Store().Get<ConsentMapType>("ConsentMap"); }
  static std::string TcString() { return Store().Get<std::string>("TcString"); }
  static std::string AcString() { return Store().Get<std::string>("AcString"); }
  static inline std::optional<TcfConsents> TcfMap;
  static inline std::optional<List<uint64_t>> AtpMap;
  static inline bool GeoLocationFetchingFailed = false;

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  static CrodleModule::Crodle& Store();
  static bool DoAnswersCount();
  static void ParseTcString();
  static void ParseAcString();

  Routine ContinueInitialization();
  void InitializeService();
  void OnServiceReady(InitializationResult result);
  void ServiceOnConsentUpdated();
  void CmpConsentFlow();
  void OnBasicFormClosed();
  void DefaultConsentFlow();
  void OpenDefaultPopup();
  void FinishInitialization();

  static inline std::optional<Area> lookedUpArea;  // none: not yet, or nobody could tell
  static inline std::optional<Task<Area>> lookup;
  static inline bool hasReadAnswers = false;

  ResultCallback setResult;
  double userResponseDuration = 0;
  Date formShownAt;
};

class DataUsageConsentDebugger
    : public Jorbitt::ModuleDebugger<DataUsageConsentDebugger, DataUsageConsentManager, DataUsageConsentConfig> {
 protected:
  void InitializeRequiredParameters() override;
  void InitializeOptionalParameters() override;
};

}  // namespace PellucorGames::DataUsageConsentModule
