/*
 * Finds out whether the player's area calls for consent, asks for it, and answers later questions
 * about single templates, vendors and providers. The start waits for the privacy policy and the
 * area lookup, then lets the consent platform's service show its form or falls back to a default
 * popup; these paths end in FinishInitialization. Updates from the service are stored, parsed into
 * TcfMap and AtpMap, and announced through ConsentUpdated. Each GetConsent first asks
 * DoAnswersCount whether the answers matter at all. Much of the state is static, so questions can
 * be answered from stored data before the service is ready.
 */
#include "game/consent/DataUsageConsentManager.hpp"

#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::DataUsageConsentModule {

ENUMERATION(UserResponse, Unknown, Yes, No)
FIELDS(DataUsageConsentConfig, DataRegulationLookupService, ForceCacheLocation, DefaultPopupTemplate, AgeRestriction,
       UseNativeTexts, FixedLanguageCode)
FIELDS(ConsentPromptViewBase)

using PrivacyPolicyModule::PrivacyPolicy;

namespace {

// Names under which answers outlive a run. A changed name would lose what players have already
// chosen. The first is kept in the preferences, the others in Store().
constexpr const char *UserConsentKey = "userConsent", *CountryKey = "CountryCode", *RegionKey = "RegionCode",
                     *AreaKey = "Area", *MapKey = "ConsentMap", *TcKey = "TcString", *AcKey = "AcString";
constexpr double LookupLimit = 7;  // seconds

template <class T>
std::string Joined(const List<T>& values, const char* separator = ", ") {
  List<std::string> texts;
  for (auto& value : values) texts.push_back(TextOf(value));
  return Join(texts, separator);
}

// As it stands in the log.
std::string AsJson(const TcfConsents& consents) {
  Json json;
  json["PurposeConsents"] = consents.PurposeConsents.Ids();
  json["PurposeLegitimateInterests"] = consents.PurposeLegitimateInterests.Ids();
  json["VendorConsents"] = consents.VendorConsents.Ids();
  json["VendorLegitimateInterests"] = consents.VendorLegitimateInterests.Ids();
  return json.dump(2);
}

}  // namespace

CrodleModule::Crodle& DataUsageConsentManager::Store() {
  // Opened at the first use and then shared, since static functions may need it before the manager
  // has started.
  static const auto store = CrodleModule::Crodle::Prefs("DataUsageConsentManager", nullptr, true);
  return *store;
}

// May be called ahead of the start, so that the lookup already runs while other things load.
// ContinueInitialization calls it only if no lookup exists yet.
void DataUsageConsentManager::PreInitialize() {
  auto config = Config();
  if (config && config->DataRegulationLookupService) {
    lookup = config->DataRegulationLookupService->GetResultAsync();
  } else {
    LogOf("DataUsageConsentManager").Error("DataRegulationLookupService is null, service won't be initialized");
    // A finished task keeps the later wait from running into its limit.
    lookup = Task<Area>::Done(Area::Safe);
  }
}

void DataUsageConsentManager::RegisterService(IDataUsageConsentService& service) {
  LogOf("DataUsageConsentManager").Debug("Registering Service: " + service.ServiceName());
  // The first service to register stays; later ones are logged but not used.
  if (!Service) Service = &service;
}

std::optional<Area> DataUsageConsentManager::KnownArea() {
  // What the service reports goes before this run's lookup, and that before the area stored in an
  // earlier run. The result is empty if none of them knows.
  if (auto reported = Service ? Service->CurrentArea() : std::nullopt) return reported;
  if (lookedUpArea || !Store().Has(AreaKey)) return lookedUpArea;
  return static_cast<Area>(Store().Get<int32_t>(AreaKey));
}
std::string DataUsageConsentManager::CountryCode() {
  // Until the service is ready, the code stored after an earlier start is given.
  return Service && Service->Ready() ? Service->CountryCode() : Store().Get<std::string>(CountryKey);
}
std::string DataUsageConsentManager::RegionCode() {
  return Service && Service->Ready() ? Service->RegionCode() : Store().Get<std::string>(RegionKey);
}

UserResponse DataUsageConsentManager::UserConsent() {
  return static_cast<UserResponse>(Preferences::GetInt(UserConsentKey));
}
// This general answer decides whether the start has to ask again. GetConsent doesn't read it; it
// goes by the stored map and the parsed strings.
void DataUsageConsentManager::SetUserConsent(UserResponse response) {
  Preferences::SetInt(UserConsentKey, static_cast<int>(response));
  LogOf("DataUsageConsentManager").Info("Setting user consent as " + EnumName(response));
}

void DataUsageConsentManager::ShowBasicConsentForm() {
  if (Service) Service->ShowBasicConsentForm();
}
void DataUsageConsentManager::ShowAdvancedConsentForm() {
  if (Service) Service->ShowAdvancedConsentForm();
}

// Start.

void DataUsageConsentManager::OnInitialize(ResultCallback report) {
  // Kept until FinishInitialization, which may come only after the player has closed a form.
  setResult = std::move(report);
  After(PrivacyPolicy::Instance(), [this] { Routines::Start(ContinueInitialization()); });
}

Routine DataUsageConsentManager::ContinueInitialization() {
  LogOf(*this).Info("User Response: " + EnumName(UserConsent()));
  if (!lookup) PreInitialize();
  // Counted from here and not from the start of the lookup, so an early PreInitialize gives the
  // lookup more time than the limit.
  double until = Clock::SinceStart() + LookupLimit;
  co_await Until{[until] { return lookup->IsDone() || Clock::SinceStart() >= until; }};
  auto handler = Config()->DataRegulationLookupService;
  if (!lookup->IsDone()) {
    LogOf(*this).Warn("GDPR fetching timeout");
    // The start goes on with an unknown area, but FinishInitialization will report a failure
    // because of this flag.
    GeoLocationFetchingFailed = true;
  } else if (!handler || !handler->HasFailed()) {
    // Reached only if the lookup ended in time and its handler reports no failure. A failed
    // handler leaves the area unknown without setting the flag above.
    lookedUpArea = lookup->Result();
  }
  LogOf(*this).Info("User Area: " + (lookedUpArea ? EnumName(*lookedUpArea) : "unknown, the platform is asked"));
  // An unknown area isn't equal to Safe, so the service is kept and can find out for itself.
  if (lookedUpArea == Area::Safe) {
    bool isLocationKnown =
        !Store().Get<std::string>(CountryKey).empty() || !Store().Get<std::string>(RegionKey).empty();
    // One of the two codes is enough to count as known. If both are missing, the service runs
    // despite the area; OnServiceReady then stores its codes, and with them the next start can do
    // without it.
    if (Config()->ForceCacheLocation && !isLocationKnown) {
      LogOf(*this).Warn("User area is safe but country code and region code must be set. Service will be initialized.");
    } else {
      LogOf(*this).Debug(
          "User area is safe and country code and region code is set; thus, overriding the service as null.");
      // Without a service the default flow follows, and DoAnswersCount goes by the area that was
      // looked up, so GetConsent gives Yes.
      Service = nullptr;
    }
  }
  InitializeService();
}

void DataUsageConsentManager::InitializeService() {
  if (!Service) {
    LogOf(*this).Warn("No service registered. Continuing with default consent flow...");
    return DefaultConsentFlow();
  }
  LogOf(*this).Debug("Initializing Service: " + Service->ServiceName());
  // Subscribed before Initialize, so that an update raised during the start isn't missed.
  Service->ConsentUpdated.Add(this, &DataUsageConsentManager::ServiceOnConsentUpdated);
  Service->Initialize();
  Service->WhenReady([this](InitializationResult result) { OnServiceReady(result); });
}

void DataUsageConsentManager::OnServiceReady(InitializationResult result) {
  if (result == InitializationResult::FailedToInitialize) {
    LogOf(*this).Warn("Service failed to initialize. Continuing with default consent flow...");
    return DefaultConsentFlow();
  }
  // Kept for the next run, where they serve until the service is ready and also count as a known
  // location.
  Store().Set(CountryKey, Service->CountryCode());
  Store().Set(RegionKey, Service->RegionCode());
  // Once there are answers, the area is written only together with them, in
  // ServiceOnConsentUpdated. A later start elsewhere doesn't change it here.
  if (auto area = KnownArea(); area && ConsentMap().Count() == 0) Store().Set(AreaKey, static_cast<int32_t>(*area));
  LogOf(*this).DebugFormat("Consent required from CMP: {0}", ShouldCollectConsentFromCmp());
  LogOf(*this).DebugFormat("Consent collected from CMP: {0}", IsConsentRequiredInThisLocationFromCmp());
  // The platform's form goes first, even if a general answer exists. That answer matters only when
  // the platform has nothing to ask, and the popup opens only when both are missing.
  if (ShouldCollectConsentFromCmp()) {
    LogOf(*this).Debug("Consent required from CMP. Starting CMP Consent Flow...");
    CmpConsentFlow();
  } else if (UserConsent() != UserResponse::Unknown) {
    LogOf(*this).Debug("UserConsent is already given: " + EnumName(UserConsent()) + ". Finishing initialization...");
    FinishInitialization();
  } else {
    LogOf(*this).Debug("Consent not required from CMP and UserConsent is unknown. Starting Default Consent Flow...");
    DefaultConsentFlow();
  }
}

void DataUsageConsentManager::CmpConsentFlow() {
  LogOf(*this).Debug("CMP Consent Flow started");
  LogOf(*this).Debug("Showing Basic Consent Form...");
  formShownAt = Date::UtcNow();
  // Subscribed before the form is shown, since the start continues only when its closing is
  // noticed.
  Service->BasicConsentFormClosed.Add(this, &DataUsageConsentManager::OnBasicFormClosed);
  // When the form opens without an exception, OnBasicFormClosed takes over from here.
  if (Guarded("consent form", [] { Service->ShowBasicConsentForm(); })) return;
  // What cannot be shown is never closed. Nothing counts as allowed until the platform can ask.
  Service->BasicConsentFormClosed.Remove(this, &DataUsageConsentManager::OnBasicFormClosed);
  // Finishes at once if there is a general answer from before, else opens the popup.
  DefaultConsentFlow();
}

void DataUsageConsentManager::OnBasicFormClosed() {
  // The form can be opened again later, for example from the debug page. Without this, closing it
  // then would finish the start a second time.
  Service->BasicConsentFormClosed.Remove(this, &DataUsageConsentManager::OnBasicFormClosed);
  double duration = (Date::UtcNow() - formShownAt).TotalSeconds();
  // Adds up the time the player spends on the form or the popup.
  userResponseDuration += duration;
  LogOf(*this).DebugFormat("Basic Consent Form closed. Duration: {0} seconds", duration);
  // An earlier answer is left as it is, even a No; only an unknown one is replaced.
  if (UserConsent() != UserResponse::Unknown) {
    LogOf(*this).Debug("Before CMP, UserConsent is already given: " + EnumName(UserConsent()) +
                       ". Finishing initialization...");
  } else {
    // The choices themselves come from the platform.
    SetUserConsent(UserResponse::Yes);
    LogOf(*this).Debug("ATT is not required. Finishing initialization...");
  }
  FinishInitialization();
}

void DataUsageConsentManager::DefaultConsentFlow() {
  LogOf(*this).Debug("Default Consent Flow started");
  if (UserConsent() != UserResponse::Unknown) {
    LogOf(*this).Debug("UserConsent is already given: " + EnumName(UserConsent()) + ". Finishing initialization...");
    return FinishInitialization();
  }
  LogOf(*this).Debug("ATT is not required. Opening Default Popup...");
  LogOf(*this).Debug("Opening Default Popup...");
  // The popup is made from the main thread's queue, whichever callback led here.
  Jorbitt::MainThreadDispatcher::Instance()->Enqueue([this] { OpenDefaultPopup(); });
}

void DataUsageConsentManager::OpenDefaultPopup() {
  auto source = Config()->DefaultPopupTemplate;
  // A missing template must not hold up the game: the start finishes without an answer, and
  // UserConsent stays as it was.
  if (!source || !source->Get<ConsentPromptViewBase>()) {
    LogOf(*this).Error("The consent popup has no template, or its template no prompt.");
    return FinishInitialization();
  }
  // The template itself stays unchanged; only the copy is shown and destroyed.
  auto popup = Copy(source, nullptr);
  auto prompt = popup->Get<ConsentPromptViewBase>();
  prompt->Initialize();
  formShownAt = Date::UtcNow();
  prompt->OnPromptDismissed = [this, popup] {
    double duration = (Date::UtcNow() - formShownAt).TotalSeconds();
    userResponseDuration += duration;
    LogOf(*this).InfoFormat("Dismissed at prompt instantiated at {0}. Duration: {1} seconds", "OpenDefaultPopup",
                            duration);
    FinishInitialization();
    // Comes last because this handler is held by the prompt on the very popup that it destroys.
    // FinishInitialization has only queued its report by then.
    Destroy(popup);
  };
}

void DataUsageConsentManager::FinishInitialization() {
  Jorbitt::MainThreadDispatcher::Instance()->Enqueue([this] {
    // A lookup that ran out of time is reported as a failure even if the player has answered
    // since. The answers themselves aren't affected.
    setResult(GeoLocationFetchingFailed ? InitializationResult::FailedToInitialize : InitializationResult::Initialized);
  });
}

// The player's answers.

// The one place that decides which answers count. The platform's replace the stored ones as soon as they are there, so
// a refusal holds also while the platform is silent, cannot be reached, or gives only half of what it knows.
bool DataUsageConsentManager::DoAnswersCount() {
  // Stored strings are parsed at the first question of a run, and the flag is set beforehand so
  // that this happens once. Empty ones are skipped, as the parsers would log them as errors.
  if (!std::exchange(hasReadAnswers, true)) {
    if (!TcString().empty()) ParseTcString();
    if (!AcString().empty()) ParseAcString();
  }
  // A ready service decides alone. Otherwise stored answers can be set aside only by this run's
  // lookup: with answers and a lookup that timed out, the area is empty, differs from Safe, and
  // the answers count. Without answers, an area stored as Safe is enough to return false.
  if (Service && Service->Ready()) return Service->IsConsentRequiredInThisLocation();
  // Who never had to answer needn't where he was last.
  return (ConsentMap().Count() > 0 ? lookedUpArea : KnownArea()) != Area::Safe;
}

void DataUsageConsentManager::ServiceOnConsentUpdated() {
  if (!Service) return;
  // An empty text doesn't replace a stored one, so an incomplete update cannot wipe earlier
  // answers.
  auto keep = [](const char* key, const std::string& text) {
    if (!text.empty()) Store().Set(key, text);
  };
  keep(TcKey, Service->TCString()), keep(AcKey, Service->ACString());
  // The same holds for the map: an absent or empty one leaves the stored answers in place.
  if (auto map = Service->ConsentMap(); map && map->Count() > 0) Store().Set(MapKey, *map);
  // Written along with the answers, so both describe the same moment.
  Store().Set(AreaKey, static_cast<int32_t>(CurrentArea()));
  // Both strings are parsed right below, so DoAnswersCount needn't do it again.
  hasReadAnswers = true;
  ParseTcString();
  ParseAcString();
  LogOf(*this).Debug("TCString: " + TcString());
  LogOf(*this).Debug("ACString: " + AcString());
  // Raised last, so that a listener which calls GetConsent at once, as HandOnId does, sees the new
  // answers.
  ConsentUpdated.RaiseGuarded();
}

void DataUsageConsentManager::ParseTcString() {
  auto text = TcString();
  if (text.empty()) return LogOf("DataUsageConsentManager").Error("TCString is null or empty");
  try {
    // Decode throws before anything is assigned, so a malformed text leaves the previous TcfMap in
    // force.
    TcfMap = TcfConsents::Decode(text);
    // The check spares building the JSON when nobody would see it.
    if (LogOf("DataUsageConsentManager").IsDebugEnabled()) LogOf("DataUsageConsentManager").Debug(AsJson(*TcfMap));
  } catch (const BadFormat& fault) {
    LogOf("DataUsageConsentManager").Error("The TC string cannot be decoded.", fault);
  }
}

void DataUsageConsentManager::ParseAcString() {
  auto text = AcString();
  if (text.empty()) return LogOf("DataUsageConsentManager").Error("ACString is null or empty");
  AdditionalConsents consents;
  if (!AdditionalConsents::TryParse(text, consents))
    return LogOf("DataUsageConsentManager").Error("The AC string is not in the expected format.");
  // Replaced only after the whole text was understood; until then the former list, or none,
  // remains.
  AtpMap = consents.granted;
  auto disclosed = consents.disclosedIds;
  // For the log only: with 1 and 35 granted and 9 and 35 disclosed, just 9 is listed as disclosed.
  std::erase_if(disclosed, [&](const std::string& id) { return consents.consentedIds.Contains(id); });
  auto orNone = [](const List<std::string>& ids) { return ids.empty() ? "None" : Join(ids, ", "); };
  LogOf("DataUsageConsentManager").Debug("Specification Version: " + consents.version);
  LogOf("DataUsageConsentManager").Debug("User-Consented ATP IDs: " + orNone(consents.consentedIds));
  LogOf("DataUsageConsentManager").Debug("Disclosed ATP IDs: " + orNone(disclosed));
}

UserResponse DataUsageConsentManager::GetConsent(const std::string& templateId) {
  // Where no answer is needed, everything is allowed, even if an older No is stored.
  if (!DoAnswersCount()) {
    LogOf("DataUsageConsentManager")
        .Debug("Consent not required in this location from CMP. Returning Yes for " + templateId);
    return UserResponse::Yes;
  }
  auto answers = ConsentMap();
  if (answers.Count() == 0)
    return LogOf("DataUsageConsentManager").Warn("ConsentMap is null. Returning Unknown"), UserResponse::Unknown;
  // A template that the map doesn't have gives Unknown, so callers can tell it from a refusal.
  // Only a stored false gives No.
  auto found = answers.Find(templateId);
  if (!found) {
    LogOf("DataUsageConsentManager")
        .Warn("Consent for " + templateId + " is not found in ConsentMap. Returning Unknown");
    return UserResponse::Unknown;
  }
  LogOf("DataUsageConsentManager").DebugFormat("Consent for {0} is {1}", templateId, *found);
  return *found ? UserResponse::Yes : UserResponse::No;
}

UserResponse DataUsageConsentManager::GetConsent(int vendorId, const List<int>& purposeIds) {
  auto purposes = Joined(purposeIds);
  if (!DoAnswersCount()) {
    LogOf("DataUsageConsentManager")
        .DebugFormat("Consent is not required in this location from CMP. Returning Yes for vendor {0} and purposes {1}",
                     vendorId, purposes);
    return UserResponse::Yes;
  }
  // Nothing has been decoded yet in this run, which is Unknown rather than a refusal.
  if (!TcfMap) {
    LogOf("DataUsageConsentManager")
        .WarnFormat("TcfMap is null. Returning Unknown for vendor {0} and purposes {1}", vendorId, purposes);
    return UserResponse::Unknown;
  }
  bool hasConsent = TcfMap->VendorConsents.Contains(vendorId),
       hasInterest = TcfMap->VendorLegitimateInterests.Contains(vendorId);
  // A vendor in neither list is refused before any purpose is looked at.
  if (!hasConsent && !hasInterest) {
    LogOf("DataUsageConsentManager")
        .WarnFormat(
            "Vendor {0} isn't in the vendor consents list or vendor legitimate interests list. "
            "Returning No for vendor {1} and purposes {2}",
            vendorId, vendorId, purposes);
    return UserResponse::No;
  }
  // Stays false for an empty list of purposes, which therefore gives No. Otherwise every purpose
  // must pass, and the first that fails ends the loop.
  bool isGranted = false;
  for (int purpose : purposeIds) {
    isGranted = true;
    // The pairs must match: consent for the vendor with consent for the purpose, or interest with
    // interest. A vendor with consent only is refused for purposes 1 and 7 if 7 is allowed by
    // legitimate interest alone.
    if (hasConsent && TcfMap->PurposeConsents.Contains(purpose)) {
      LogOf("DataUsageConsentManager").DebugFormat("Vendor {0} has consent for purpose id {1}", vendorId, purpose);
    } else if (hasInterest && TcfMap->PurposeLegitimateInterests.Contains(purpose)) {
      LogOf("DataUsageConsentManager")
          .DebugFormat("Vendor {0} has legitimate interest for purpose id {1}", vendorId, purpose);
    } else {
      LogOf("DataUsageConsentManager")
          .WarnFormat("Vendor {0} doesn't have consent or legitimate interest for purpose id {1}", vendorId, purpose);
      isGranted = false;
      break;
    }
  }
  LogOf("DataUsageConsentManager")
      .DebugFormat("Returning {0} for vendor {1} and purposes {2}", isGranted, vendorId, purposes);
  return isGranted ? UserResponse::Yes : UserResponse::No;
}

UserResponse DataUsageConsentManager::GetConsent(uint64_t providerId) {
  if (!DoAnswersCount()) {
    LogOf("DataUsageConsentManager")
        .DebugFormat("Consent is not required in this location from CMP. Returning Yes for Google ATP ID: {0}.",
                     providerId);
    return UserResponse::Yes;
  }
  // Unknown until an AC string has been parsed. After that, an id that isn't among the granted
  // ones gets No, whether or not it was disclosed.
  if (!AtpMap)
    return LogOf("DataUsageConsentManager")
               .WarnFormat("AtpMap is null. Returning Unknown for Google ATP {0}", providerId),
           UserResponse::Unknown;
  auto answer = AtpMap->Contains(providerId) ? UserResponse::Yes : UserResponse::No;
  LogOf("DataUsageConsentManager").DebugFormat("Consent for Google ATP ID: {0} is {1}", providerId, EnumName(answer));
  return answer;
}

// The debug page.

void DataUsageConsentDebugger::InitializeRequiredParameters() {
  ModuleDebugger::InitializeRequiredParameters();
  using Manager = DataUsageConsentManager;
  // Tested again inside the view, because the start may set the service to null after the page was
  // built.
  if (Manager::Service)
    AddRequiredView(Manager::Service->ServiceName(),
                    [] { return Value(Manager::Service && Manager::Service->Ready()); });
  // The views take functions instead of values, so each can show the state at the time it is read.
  AddRequiredView("CurrentArea", [] { return Value(EnumName(Manager::CurrentArea())); });
  AddRequiredView("GeoLocationFetchingFailed", [] { return Value(Manager::GeoLocationFetchingFailed); });
  AddRequiredView("IsConsentRequiredInThisLocationFromCmp",
                  [] { return Value(Manager::IsConsentRequiredInThisLocationFromCmp()); });
  AddRequiredView("ShouldCollectConsentFromCmp", [] { return Value(Manager::ShouldCollectConsentFromCmp()); });
}

void DataUsageConsentDebugger::InitializeOptionalParameters() {
  using Manager = DataUsageConsentManager;
  // These set the general answer only, so GetConsent gives the same results as before.
  for (auto response : {UserResponse::Yes, UserResponse::No, UserResponse::Unknown})
    AddOptionalButton("SetUserConsentTo" + EnumName(response), [response] { Manager::SetUserConsent(response); });
  AddOptionalView("DataRegulationLookupService", [] {
    auto lookup = Manager::Config()->DataRegulationLookupService;
    return Value(lookup ? lookup->TypeName() : "");
  });
  // Decided when the page is built: without a service at that time, none of these entries appear.
  if (Manager::Service) {
    AddOptionalView("CountryCode", [] { return Value(Manager::CountryCode()); });
    AddOptionalView("RegionCode", [] { return Value(Manager::RegionCode()); });
    // Wraps an operation of the service into a button's action. The service is tested at each
    // press, as it may have been dropped since.
    auto call = [](void (IDataUsageConsentService::*operation)()) {
      return [operation] {
        if (Manager::Service) (Manager::Service->*operation)();
      };
    };
    AddOptionalButton("LogTCFData", call(&IDataUsageConsentService::LogTCFData));
    AddOptionalButton("LogACData", call(&IDataUsageConsentService::LogACData));
    AddOptionalButton("ShowBasicConsentForm", call(&IDataUsageConsentService::ShowBasicConsentForm));
    AddOptionalButton("ShowAdvancedConsentForm", call(&IDataUsageConsentService::ShowAdvancedConsentForm));
  }
  // The answers may not be there earlier, so their views are added once the manager has finished
  // its start, whatever the result.
  Manager::Instance().WhenReady([this](InitializationResult) {
    // The value is copied into the view, which keeps showing the answer of this moment even after
    // an update.
    for (auto& [id, isGranted] : Manager::ConsentMap()) AddOptionalView(id, [isGranted] { return Value(isGranted); });
    auto add = [this](const char* name, IdSet TcfConsents::*ids) {
      // Unlike the answers above, the ids are read from TcfMap anew each time. A view is added
      // only if the map exists, and updates in this code replace it but never clear it.
      if (Manager::TcfMap) AddOptionalView(name, [ids] { return Value(Joined(((*Manager::TcfMap).*ids).Ids(), ";")); });
    };
    add("VendorConsents", &TcfConsents::VendorConsents);
    add("VendorLegitimateInterests", &TcfConsents::VendorLegitimateInterests);
    add("PurposeConsents", &TcfConsents::PurposeConsents);
    add("PurposeLegitimateInterests", &TcfConsents::PurposeLegitimateInterests);
    if (Manager::AtpMap) AddOptionalView("ATPs", [] { return Value(Joined(*Manager::AtpMap, ";")); });
  });
}

}  // namespace PellucorGames::DataUsageConsentModule
