#include <csignal>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/text/Text.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/analytics/Nimbrel.hpp"
#include "game/config/Faldren.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/consent/PlayerArea.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/startup/GameInitializeManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/admost/Admost.hpp"
#include "services/firebase/Crashlytics.hpp"
#include "services/network/Reachability.hpp"
#include "services/usercentrics/Usercentrics.hpp"
#include "tests/support/Game.hpp"

using namespace PellucorGames;
using namespace PellucorGames::DataUsageConsentModule;
using Startup::GameInitializeManager;
using ZandorModule::Services::Applovin::ApplovinMediationService;

namespace {

bool Has(const std::string& line) {
  for (auto& one : Log::Lines())
    if (one.text.find(line) != std::string::npos) return true;
  return false;
}

TEST(StartUp, AsksOnceAndShowsItsProgress) {
  EXPECT_TRUE(Game::Run([] {
    float last = 0;
    GameInitializeManager::InitializationProgressChanged.Add(NoOwner, [&](float progress) {
      EXPECT_GE(progress, last);
      last = progress;
    });
    Game::Begin();
    Engine::Run(1.5f);
    LookAt("consent");
    EXPECT_LT(last, 1);
    EXPECT_FALSE(Game::IsOnMap());
    finger.TapAt(MiddleOf("Panel/Consent"));  // no link, nothing happens
    finger.Tap("Panel/Confirm");
    EXPECT_TRUE(Game::PlayUntil(Game::IsInLevel));
    EXPECT_EQ(DataUsageConsentManager::UserConsent(), UserResponse::Yes);
    EXPECT_TRUE(Has("%"));
  }));
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    EXPECT_TRUE(Game::PlayUntil(Game::IsOnMap));  // untouched
  }));
}

TEST(StartUp, SpeaksThePhonesLanguageEveryTime) {
  for (int run = 0; run < 2; ++run)
    EXPECT_TRUE(Game::Run([] {
      AppInfo::facts.language = "tr";
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_EQ(Find("Play/Face/Label")->Get<RichText>()->text, "Oyna");
    }));
}

// Whatever one service does, the player gets to play.
struct Trouble {
  std::string name;
  const char* services;
  bool isOffline = false;
  Core::Area area = Core::Area::Safe;
};
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.services; }
struct StartUpTrouble : testing::TestWithParam<Trouble> {};

TEST_P(StartUpTrouble, NeverKeepsTheSplash) {
  EXPECT_TRUE(Game::Run([] {
    auto& trouble = GetParam();
    Log::printed = static_cast<Severity>(3);
    Network::forcedReachability = trouble.isOffline ? Reachability::NotReachable : Reachability::LocalNetwork;
    EXPECT_TRUE(StandIn::SetModes(trouble.services));
    LetPlayerBeIn(trouble.area);
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    // Nothing that comes late does harm.
    Engine::Run(15);
    EXPECT_TRUE(Game::IsOnMap());
  }));
}

constexpr auto Europe = Core::Area::EuropeEconomicArea;
constexpr const char
    *Slow =
        "Firebase=Slow,FirebaseRemoteConfig=Slow,FirebaseAuth=Slow,Firestore=Slow,Admost=Slow,Adjust=Slow,"
        "Facebook=Slow,OnlineServices=Slow,Usercentrics=Slow",
    *Failing =
        "Firebase=Failing,FirebaseRemoteConfig=Failing,FirebaseAuth=Failing,Firestore=Failing,Admost=Failing,"
        "Adjust=Failing,Facebook=Failing,OnlineServices=Failing,Usercentrics=Failing,AdvertisingId=Failing";
INSTANTIATE_TEST_SUITE_P(
    All, StartUpTrouble,
    testing::Values(Trouble{"Offline", "", true}, Trouble{"OfflineInEurope", "", true, Europe},
                    Trouble{"Europe", "", false, Europe}, Trouble{"California", "", false, Core::Area::California},
                    Trouble{"SilentFirebase", "Firebase=Silent"},
                    Trouble{"SilentValues", "FirebaseRemoteConfig=Silent"},
                    Trouble{"FailingValues", "FirebaseRemoteConfig=Failing"},
                    Trouble{"SilentSignIn", "FirebaseAuth=Silent"}, Trouble{"SilentCloud", "Firestore=Silent"},
                    Trouble{"FailingCloud", "Firestore=Failing"}, Trouble{"SilentAdNetwork", "Admost=Silent"},
                    Trouble{"SilentAttribution", "Adjust=Silent"}, Trouble{"SilentFacebook", "Facebook=Silent"},
                    Trouble{"SilentOnlineServices", "OnlineServices=Silent"},
                    Trouble{"SilentConsentPlatform", "Usercentrics=Silent", false, Europe},
                    Trouble{"AllSlow", Slow, false, Europe}, Trouble{"AllFailing", Failing, false, Europe}),
    [](const testing::TestParamInfo<Trouble>& info) { return info.param.name; });

// As on a phone where a part of the service is missing: nothing else goes with it, and nobody waits for it.
TEST(StartUp, AServiceThatThrowsIsTheOnlyOneMissing) {
  for (std::string service : {"SecureSettings", "Admost", "Facebook", "Adjust", "AppLovin", "Amazon", "Crashlytics"})
    EXPECT_TRUE(Game::Run([service] {
      Log::printed = static_cast<Severity>(3);
      EXPECT_TRUE(StandIn::SetModes(service + "=Throwing"));
      ApplovinMediationService::ServiceConfig().AmazonAdapterEnabled = true;
      Game::Begin();
      float seconds = Game::ReachMap();
      EXPECT_GE(seconds, 0);
      EXPECT_LT(seconds, 8);
      EXPECT_FALSE(Has("AppManager.OnStarted"));
      EXPECT_TRUE(NimbrelModule::Nimbrel::Service<NimbrelModule::IFirebaseAnalyticsService>()->Ready());
      EXPECT_FALSE(Has("The install source is unknown"));
      EXPECT_EQ(Game::PlayUntil([] { return Core::Managers::AdsManager::IsAdReady("REWARDED"); }),
                service != "AppLovin");
    })) << service;
}

// Also when it has begun well.
TEST(StartUp, AServiceThatFailsHalfWayKeepsNobodyWaiting) {
  for (auto& [step, trouble] : {std::pair("Showing first layer", "Usercentrics=Throwing"),
                                std::pair("Activate configurations", "FirebaseRemoteConfig=Silent")})
    EXPECT_TRUE(Game::Run([&] {
      Log::printed = static_cast<Severity>(3);
      Log::SetSink([&](const Log::Line& line) {
        if (line.text.starts_with(step)) StandIn::SetModes(trouble);
      });
      LetPlayerBeIn(Europe);
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_TRUE(Has(step));
      bool isAsked = DataUsageConsentManager::GetConsent("tmpl-admost") != UserResponse::Unknown;
      EXPECT_EQ(isAsked, trouble != std::string("Usercentrics=Throwing"));
    })) << step;
}

TEST(StartUp, TheLogSaysWhyNobodyIsSignedIn) {
  EXPECT_TRUE(Game::Run([] {
    EXPECT_TRUE(StandIn::SetModes("FirebaseAuth=Failing"));
    Game::Begin();
    EXPECT_TRUE(Game::PlayUntil([] { return Has("nobody can be signed in"); }));
  }));
}

// One that waits for a module must not keep the others waiting.
TEST(StartUp, FaultyListenersStopNobody) {
  EXPECT_TRUE(Game::Run([] {
    auto fail = [](Jorbitt::InitializationResult) { throw Fault("a listener fails"); };
    Core::UI::UIManager::OnHeadGuiStateChange.Add(NoOwner, [] { throw Fault("a listener fails"); });
    FaldrenModule::Faldren::Instance().WhenReady(fail);
    DataUsageConsentManager::Instance().WhenReady(fail);
    Startup::PlayerDataManager::Instance().WhenReady(fail);
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
  }));
}

// Two of them would write over each other. One that was killed keeps nobody away.
TEST(StartUp, OnlyOneWindowHasAPlayersData) {
  EXPECT_FALSE(Game::Run([] {
    EXPECT_TRUE(AppInfo::TakeFolder(TemporaryFolder() + "/data"));
    EXPECT_FALSE(AppInfo::TakeFolder(TemporaryFolder() + "/data"));
    EXPECT_TRUE(AppInfo::TakeFolder(TemporaryFolder() + "/another"));
    if (!testing::Test::HasFailure()) Preferences::SetInt("IsAlone", 1), Preferences::Save();
    raise(SIGKILL);
  }));
  EXPECT_TRUE(Game::Run([] {
    EXPECT_EQ(Preferences::GetInt("IsAlone"), 1);
    EXPECT_TRUE(AppInfo::TakeFolder(TemporaryFolder() + "/data"));
  }));
}

// The player can agree whatever is written above the button.
TEST(StartUp, ABrokenTextKeepsNobodyOut) {
  EXPECT_TRUE(Game::Run([] {
    auto texts = Assets::Load<GlimmetModule::BaseDataStore>("Shared/ConsentTexts");
    texts->Data["ThanksForDownloading"].Set("en", "Thank you for {0");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
  }));
}

class Lookup : public HttpRegulationLookupService {
 public:
  Lookup() { host = "https://area.example.com"; }
};

TEST(StartUp, TheConsentPlatformIsAskedInEurope) {
  EXPECT_TRUE(Game::Run([] {
    LetPlayerBeIn(Europe);
    Game::Begin();
    EXPECT_TRUE(Game::PlayUntil([] { return Has("Showing first layer"); }));
    Engine::Run(0.5f);
    LookAt("platform");
    finger.Tap("Card/Deny");
    EXPECT_TRUE(Game::PlayUntil(Game::IsInLevel));
    EXPECT_EQ(DataUsageConsentManager::CurrentArea(), Europe);
    EXPECT_EQ(DataUsageConsentManager::GetConsent("cE0B0wy4Z"), UserResponse::No);
    EXPECT_FALSE(Crashlytics::Instance().collects);
    // Whoever only looks it up in the settings closes it again.
    Engine::Run(1);
    finger.Tap("Root/Settings");
    Engine::Run(0.6f);
    LookAt("settings-europe");
    finger.Tap("Panel/AdSettings");
    Engine::Run(0.5f);
    LookAt("platform-again");
    finger.Tap("Card/Close");
    EXPECT_EQ(DataUsageConsentManager::GetConsent("cE0B0wy4Z"), UserResponse::No);
    Engine::Run(0.2f);
    finger.Tap("Panel/Close");
    Engine::Run(0.6f);
    EXPECT_EQ(Core::UI::UIManager::CurrentState(), Core::GuiState::None);
  }));
  // A refusal holds even when neither the platform nor the place can be asked any more.
  for (std::string placeService : {"", "Http=Failing", "Http=Silent"})
    EXPECT_TRUE(Game::Run([placeService] {
      LetPlayerBeIn(Europe);
      StandIn::SetModes("Usercentrics=Failing");
      if (!placeService.empty()) {
        StandIn::SetModes(placeService);
        DataUsageConsentManager::Config()->DataRegulationLookupService = New<Lookup>();
      }
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_EQ(DataUsageConsentManager::CurrentArea(), Europe);
      EXPECT_EQ(DataUsageConsentManager::GetConsent("cE0B0wy4Z"), UserResponse::No);
      EXPECT_EQ(DataUsageConsentManager::GetConsent(10, {1}), UserResponse::No);
    })) << placeService;
}

bool WasCalled(const char* service, const std::string& operation) {
  auto standIn = StandIn::Find(service);
  if (!standIn) return false;
  return std::any_of(standIn->Calls().begin(), standIn->Calls().end(),
                     [&](const ServiceCall& call) { return call.operation == operation; });
}

// No device id, event or crash report leaves the phone of somebody who was never asked.
TEST(StartUp, WhoWasNeverAskedHasNotAgreed) {
  struct Case {
    Core::Area area;
    const char *platform, *place;
    UserResponse answer;
  };
  for (auto& one :
       {Case{Europe, "Failing", "", UserResponse::Unknown}, Case{Europe, "Silent", "", UserResponse::Unknown},
        Case{Core::Area::Safe, "Failing", "Http=Failing", UserResponse::Unknown},
        Case{Core::Area::Safe, "Failing", "", UserResponse::Yes}})
    EXPECT_TRUE(Game::Run([&one] {
      Preferences::DeleteAll();
      LetPlayerBeIn(one.area);
      StandIn::SetModes("Usercentrics=" + std::string(one.platform));
      if (*one.place) {
        StandIn::SetModes(one.place);
        DataUsageConsentManager::Config()->DataRegulationLookupService = New<Lookup>();
      }
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      Engine::Run(3);
      bool isYes = one.answer == UserResponse::Yes;
      EXPECT_EQ(DataUsageConsentManager::GetConsent("cE0B0wy4Z"), one.answer);
      EXPECT_EQ(DataUsageConsentManager::GetConsent(10, {1}), one.answer);
      EXPECT_EQ(DataUsageConsentManager::GetConsent(70), one.answer);
      EXPECT_EQ(Admost::Instance().configuration.userConsent, isYes ? std::optional<std::string>("1") : std::nullopt);
      EXPECT_EQ(Crashlytics::Instance().collects, isYes);
      EXPECT_EQ(WasCalled("Facebook", "ActivateApp"), isYes);
      EXPECT_EQ(WasCalled("Crashlytics", "SetUserId"), isYes);
      EXPECT_EQ(WasCalled("FirebaseAnalytics", "SetUserId"), isYes);
      EXPECT_EQ(WasCalled("Admost", "SetAdjustUserId"), isYes);
      EXPECT_EQ(WasCalled("OnlineServices", "SetExternalUserId"), isYes);
    })) << one.platform
        << one.place;
}

// The phone remembers it for the days on which the platform can't be reached.
TEST(StartUp, WhoNeedsNoQuestionIsCountedEveryDay) {
  for (std::string platform : {"Normal", "Failing"})
    EXPECT_TRUE(Game::Run([platform] {
      StandIn::SetModes("Usercentrics=" + platform);
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_EQ(DataUsageConsentManager::GetConsent("cE0B0wy4Z"), UserResponse::Yes);
      EXPECT_EQ(DataUsageConsentManager::GetConsent(10, {1}), UserResponse::Yes);
      EXPECT_TRUE(Crashlytics::Instance().collects);
    })) << platform;
}

TEST(StartUp, ARefusalHoldsWhileThePlatformGivesHalfAnAnswer) {
  EXPECT_TRUE(Game::Run([] {
    LetPlayerBeIn(Europe);
    Game::Begin();
    EXPECT_TRUE(Game::PlayUntil([] { return Has("Showing first layer"); }));
    Engine::Run(0.5f);
    finger.Tap("Card/Deny");
    EXPECT_TRUE(Game::PlayUntil(Game::IsInLevel));
  }));
  EXPECT_TRUE(Game::Run([] {
    EXPECT_EQ(DataUsageConsentManager::GetConsent("tmpl-admost"), UserResponse::No);  // before anything has started
    LetPlayerBeIn(Europe);
    Usercentrics::Instance().hasTcfData = false;
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Admost::Instance().configuration.userConsent, "0");
    EXPECT_EQ(Admost::Instance().configuration.subjectToGdpr, "1");
  }));
}

}  // namespace
