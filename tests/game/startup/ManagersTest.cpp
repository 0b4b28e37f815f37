#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/Ploverd.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"
#include "game/levels/framework/LevelPool.hpp"
#include "game/startup/AppManager.hpp"
#include "game/startup/AudioManager.hpp"
#include "game/startup/DataConsentManager.hpp"
#include "game/startup/LevelUtility.hpp"
#include "game/startup/NotificationManager.hpp"
#include "game/startup/PlayerData.hpp"
#include "game/startup/RateManager.hpp"
#include "game/startup/RemoteConfigManager.hpp"
#include "game/startup/SdkBridges.hpp"
#include "game/startup/Tolvink.hpp"
#include "game/startup/config/MapConfigs.hpp"
#include "game/startup/config/RemoteConfigModels.hpp"
#include "game/startup/profile/ProfileManager.hpp"
#include "game/startup/profile/ReadySignal.hpp"
#include "services/android/AdvertisingId.hpp"
#include "services/links/LinkOpener.hpp"
#include "services/share/ShareSheet.hpp"
#include "tests/support/Game.hpp"

using namespace Core::Managers;
using namespace PellucorGames;
using Jorbitt::InitializationResult;
using Startup::PlayerDataManager;
using TolvinkModule::Tolvink;
namespace PlayerData = Startup::PlayerData;
namespace Levels = Startup::LevelUtility;

namespace {

// A service whose events a test reads.
struct Recorder : NimbrelModule::IFirebaseAnalyticsService, NimbrelModule::IAdjustAnalyticsService {
  using Parameters = NimbrelModule::EventParameters;
  List<std::string> events;
  Parameters last;
  Recorder() { NimbrelModule::Nimbrel::Services = {static_cast<NimbrelModule::IFirebaseAnalyticsService*>(this)}; }
  ~Recorder() override { NimbrelModule::Nimbrel::Services.clear(); }
  void Initialize() override {}
  bool Ready() const override { return true; }
  void WhenReady(Jorbitt::ResultCallback callback) override { callback(InitializationResult::Initialized); }
  void SendCustom(const std::string& name, const Parameters& parameters) override {
    events.push_back(name), last = parameters;
  }
  void SendLevelUp(int64_t level, const Parameters& parameters) override {
    events.push_back("up" + std::to_string(level)), last = parameters;
  }
  void SendLevelStart(const std::string& name, Parameters& parameters) override {
    events.push_back("start " + name), last = parameters;
  }
  void SendLevelEnd(const std::string& name, bool success, Parameters&) override {
    events.push_back((success ? "won " : "lost ") + name);
  }
  void SetUserProperty(const std::string&, const std::string&) override {}
  void SendAdImpression(double, const std::string&, const std::string&, const std::string&, const std::string&,
                        const std::string&, const Parameters&) override {}
  void SendAdRevenue(double, const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) override {}
  void SendECPMEvent(const std::string&, double, const std::string&) override {}
};

// What the player-data step decides, run by run on one phone.
TEST(PlayerData, SessionsAndVersions) {
  struct Case {
    const char* version;
    bool isFirst, isUpdated;
    const char* previous;
  };
  for (auto& one :
       {Case{"1.2", true, false, ""}, Case{"1.2", false, false, ""}, Case{"1.10", false, true, "1.2"},
        Case{"1.9.1", false, false, ""}, Case{"beta", false, false, ""}, Case{"1.9.2", false, true, "1.9.1"}})
    EXPECT_TRUE(Game::Run([&one] {
      AppInfo::facts.version = one.version;
      EXPECT_THROW(PlayerData::FirstSession(), InvalidOperation);
      bool value = true;
      EXPECT_FALSE(PlayerData::TryGetFirstSession(value) || value);
      PlayerDataManager::Instance().Initialize();
      EXPECT_EQ(PlayerData::FirstSession(), one.isFirst) << one.version;
      EXPECT_EQ(PlayerData::IsGameUpdated, one.isUpdated) << one.version;
      EXPECT_EQ(PlayerData::PreviousVersion, one.previous);
      PlayerData::SaveManually();
      Engine::Step();
    }));
}

TEST(AppManager, KeepsWhichVersionRan) {
  for (auto& [version, previous, isUpdated] :
       {std::tuple("1.0.0", "", false), std::tuple("1.0.0", "", false), std::tuple("1.1.0", "1.0.0", true)})
    EXPECT_TRUE(Game::Run([&] {
      AppInfo::facts.version = version;
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_EQ(AppManager::CurrentVersion(), version);
      EXPECT_EQ(AppManager::PreviousVersion(), previous);
      EXPECT_EQ(AppManager::IsUpdated(), isUpdated);
      EXPECT_EQ(AppManager::IsFirstInstall(), AppManager::SessionCounter() == 1);
    }));
}

TEST(Tolvink, HoldsWithinItsLimits) {
  AllowLog("No save file found");
  Tolvink::Config()->itemDatabase.Set("it-cup", TolvinkModule::Item::Create("it-cup", "Cup", 5));
  Tolvink::AddItem("it-cup", 3);
  EXPECT_EQ(Tolvink::GetOwnedQuantity("it-cup"), 0);
  Tolvink::Instance().Initialize();
  std::string told;
  Tolvink::ItemAdded.Add(NoOwner, [&](const std::string&, int count) { told += "+" + std::to_string(count); });
  Tolvink::ItemRemoved.Add(NoOwner, [&](const std::string&, int count) { told += "-" + std::to_string(count); });
  for (int quantity : {4, 3, 3}) Tolvink::AddItem("it-cup", quantity);
  EXPECT_TRUE(Tolvink::IsMaxCapacity("it-cup"));
  Tolvink::RemoveItem("it-cup", 7);
  EXPECT_FALSE(Tolvink::HasItem("it-cup"));
  EXPECT_TRUE(Tolvink::TryGetEntry("it-cup"));
  Tolvink::SetOwnedQuantity("it-cup", 2);
  Tolvink::SetOwnedQuantity("it-cup", -3);
  Tolvink::AddItem("nothing", 1);
  EXPECT_EQ(told, "+4+1-5+2-2");
  Tolvink::AddItem("it-hint", 2000000000);
  Tolvink::AddItem("it-hint", 2000000000);
  EXPECT_EQ(Tolvink::GetOwnedQuantity("it-hint"), 2147483647);
}

TEST(Tolvink, IsThereAgainAtTheNextStart) {
  for (int run = 0; run < 2; ++run)
    EXPECT_TRUE(Game::Run([run] {
      Tolvink::Instance().Initialize();
      EXPECT_EQ(Tolvink::GetOwnedQuantity("it-skip"), 3 * run);
      Tolvink::AddItem("it-skip", 3);
      Engine::Step();
    }));
}

TEST(Notifications, AreThereOnlyWhileThePlayerIsAway) {
  MarnetModule::Marnet::Instance().Initialize();
  auto& center = NotificationCenter::Instance();
  RemoteConfigManager::FirebaseConfig()->CustomLocalNotifications.LocalNotifications = {{"Come back", 60, false, ""},
                                                                                        {"We miss you", 90, false, ""}};
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);
  ASSERT_EQ(center.scheduled.Count(), 2);
  EXPECT_EQ(center.scheduled[1].id, 2);
  EXPECT_EQ(center.scheduled[1].delay, 90);
  EXPECT_EQ(center.scheduled[1].extraData, R"({"Name":"OpenedFromNotification","Parameters":{"dim_value":"2"}})");
  App::SetFocus(true);
  EXPECT_TRUE(center.scheduled.empty());
  manager->TestLocalNotifications();
  App::SetFocus(false);
  EXPECT_EQ(center.scheduled[1].delay, 120);
  EXPECT_EQ(center.scheduled[1].title, "Kelvora_90_sec");
}

TEST(Notifications, ThoseOfTheLastRunCanAlwaysBeCancelled) {
  Preferences::SetInt("PlayerPrefsNotificationCount", 2);
  auto manager = NotificationManager::Instance();
  manager->Initialize(nullptr);
  App::SetFocus(false);  // on the splash: no texts are there yet
  auto& center = NotificationCenter::Instance();
  center.scheduled = {{.id = 1}, {.id = 2}};
  MarnetModule::Marnet::Instance().Initialize();
  App::SetFocus(true);
  EXPECT_TRUE(center.scheduled.empty());
  // A number from a broken file must not keep the game busy for minutes.
  Preferences::SetInt("PlayerPrefsNotificationCount", std::numeric_limits<int>::max());
  manager->CancelNotificiations();
}

TEST(Audio, VibrationThatIsOffStaysOffForEveryone) {
  AllowLog("No save file found");
  Preferences::SetInt(Core::AppConstants::PlayerPrefKeyVibrate, 0);
  AudioManager::Instance()->Initialize(nullptr);
  EXPECT_FALSE(VibratorModule::Vibrator::Enabled());
}

TEST(Audio, SwitchesBlocksAndEffects) {
  AllowLog("No save file found");
  using PellucorGames::DreskelModule::Dreskel;
  auto audio = AudioManager::Instance();
  std::string music;
  AudioManager::BgFxEvent.Add(NoOwner, [&](bool on) { music += on ? "1" : "0"; });
  audio->SetIsBgMusicOn(true);  // nothing to play on yet
  audio->Initialize(nullptr);
  Dreskel::Instance().Initialize();
  EXPECT_EQ(std::exchange(music, ""), "11");
  audio->SetMusicBlock("Ad");
  audio->SetMusicBlock("Ad");
  audio->RemoveMusicBlock("Ad");
  EXPECT_EQ(std::exchange(music, ""), "00");
  audio->RemoveMusicBlock("Ad");
  EXPECT_EQ(std::exchange(music, ""), "1");
  audio->SetIsBgMusicOn(false);
  audio->SetMusicBlock("Ad");
  EXPECT_EQ(music, "0");
  auto playing = [] {
    int count = 0;
    for (auto& source : FindAll<SoundSource>()) count += source->IsPlaying();
    return count;
  };
  EXPECT_EQ(playing(), 0);
  for (auto name : {"Click", "Success", "Success"}) audio->PlaySfx(name);
  EXPECT_EQ(playing(), 2);
  audio->SetIsSfxOn(false);
  audio->PlaySfx("Success");
  EXPECT_EQ(playing(), 1);
  EXPECT_EQ(Preferences::GetInt("PlayerPrefKeySound", 1), 0);
}

TEST(Audio, EachPlaceHasItsMusicAndOneFadesIntoTheOther) {
  AllowLog("No save file found");
  auto audio = AudioManager::Instance();
  audio->Initialize(nullptr);
  PellucorGames::DreskelModule::Dreskel::Instance().Initialize();
  auto heard = [] {
    std::string names;
    for (auto& source : FindAll<SoundSource>())
      if (source->IsPlaying() && source->volume > 0.99f) names += source->clip->name;
    return names;
  };
  Engine::Run(1);
  EXPECT_TRUE(heard().starts_with("Bg")) << heard();
  audio->SetPlaceMusic("MusicLevel");
  Engine::Run(0.4f);
  EXPECT_EQ(heard(), "");
  Engine::Run(2);
  EXPECT_EQ(heard(), "MusicLevel");
  // Whoever comes and goes while an advertisement silences it finds the right music afterwards.
  audio->SetPlaceMusic("");
  audio->SetMusicBlock("Ad");
  Engine::Run(2);
  EXPECT_EQ(heard(), "");
  audio->SetPlaceMusic("MusicMiniGame");
  audio->RemoveMusicBlock("Ad");
  Engine::Run(1);
  EXPECT_EQ(heard(), "MusicMiniGame");
  // Each tune goes on where it was left.
  audio->SetPlaceMusic("MusicLevel");
  Engine::Run(2);
  for (auto& source : FindAll<SoundSource>())
    if (source->IsPlaying()) EXPECT_GT(source->Time(), 2.5f);
}

TEST(Links, StorePagesAndSharing) {
  AllowLog("");
  Recorder recorder;
  DataConsentManager::Share();
  DataConsentManager::FollowUs();
  RateManager::NavigateToStore();
  RateManager::OnRateClickInGame(4);
  EXPECT_EQ(recorder.events, (List<std::string>{"ev_cr_share", "ev_cr_followus", "rate"}));
  auto shared = ShareSheet::Instance().Calls()[0].arguments[0].ToText();
  EXPECT_TRUE(shared.starts_with("Hey! Have fun with this game. Download it here: https://") &&
              shared.ends_with(AppInfo::Identifier()));
  EXPECT_EQ(LinkOpener::Instance().Calls().Count(), 2);
}

TEST(LevelUtility, OneLevelAtATime) {
  AllowLog("No save file found");
  Recorder recorder;
  PlayerDataManager::Instance().Initialize();
  auto object = NewObject("Template", nullptr);
  object->Add<Startup::LevelBehaviourBase>();
  auto level = New<Startup::TemplateLevelBase>();
  level->levelTemplate = object;
  std::string told;
  Levels::LoadLevel(level, [&] { told += "loaded "; });
  ExpectLog("Current Level is not unloaded!");
  Levels::LoadLevel(level);
  Levels::UnloadCurrentLevel([&] { told += "unloaded"; });
  Engine::Step();
  EXPECT_EQ(told, "loaded unloaded");
  EXPECT_FALSE(Levels::CurrentLevel);
  ExpectLog("CurrentLevel is already null");
  Levels::UnloadCurrentLevel();

  Levels::LevelStartExtraParameters = {{"hint", 1}};
  Levels::SendLevelStartEvents(7);
  EXPECT_EQ(recorder.last.Count(), 1);
  Levels::SendLevelStartEvents(7);
  EXPECT_EQ(recorder.last.Count(), 0);
  Levels::SendLevelFailEvents(7);
  Levels::LevelUp(true, false);
  EXPECT_EQ(recorder.events, (List<std::string>{"level007_start", "start level7", "level007_start", "start level7",
                                                "level007_fail", "lost level7", "level002_up", "up2"}));
}

TEST(LevelUtility, PausesDoNotCount) {
  ExpectLog("Timer has not been started.");
  Levels::StopLevelTimer();
  Startup::LevelTimeStat stat;
  auto at = [](int seconds) { return Date::FromUnixSeconds(seconds); };
  stat.StartTime = at(0), stat.EndTime = at(60), stat.PauseIntervals = {{at(10), at(30)}};
  EXPECT_EQ(stat.Duration(), 40);
  Levels::StartLevelTimer();
  Levels::StopLevelTimer();
  EXPECT_EQ(Levels::StopLevelTimer(), 0);
}

TEST(ReadySignal, CallsEveryoneOnce) {
  Core::Utility::ReadySignal<int> signal;
  std::string told;
  signal.WhenReady([&](int value) { told += "a" + std::to_string(value); });
  signal.WhenReady([](int) { throw Fault("no"); });
  signal.WhenReady([&](int value) { told += "b" + std::to_string(value); });
  signal.MarkReady(5);
  signal.MarkReady(7);
  signal.WhenReady([&](int value) { told += "c" + std::to_string(value); });
  EXPECT_EQ(std::exchange(told, ""), "a5b5c5");
  signal.Reset();
  signal.WhenReady([&](int value) { told += std::to_string(value); });
  signal.Reset();
  signal.MarkReady(9);
  EXPECT_EQ(told, "");
}

struct PoolTest : testing::Test {
  PoolTest() {
    Assets::AddRoot("tests/assets");
    LevelPool::OnLevelLoaded.Add(NoOwner, [this](const std::string& key) { loaded += key + " "; });
  }
  Ref<LevelPool> pool = New<LevelPool>();
  std::string loaded;
  int failures = 0;
  std::function<void()> fail = [this] { ++failures; };
  Ref<SceneObject> instance;
};

TEST_F(PoolTest, KeepsAndReleasesLevels) {
  pool->LoadLevel("7", "182", fail);
  EXPECT_TRUE(pool->IsCached("7", instance));
  EXPECT_FALSE(instance);
  ExpectLog("Level is already being loaded.");
  pool->LoadLevel("7", "182", fail);
  Engine::Step(4);
  EXPECT_EQ(loaded, "7 ");
  EXPECT_TRUE(pool->IsCached("7", instance));
  EXPECT_FALSE(instance->IsActive());
  auto kept = instance;
  pool->RemoveLevel("7");
  Engine::Step(2);
  pool->LoadLevel("9", "182", fail);
  Engine::Step(4);
  pool->IsCached("9", instance);
  EXPECT_EQ(instance, kept) << "one of the levels that stay";
  pool->LoadLevel("3", "009", fail);
  Engine::Step(4);
  pool->IsCached("3", instance);
  pool->RemoveAll();
  Engine::Step();
  EXPECT_TRUE(instance.WasDestroyed());
}

TEST_F(PoolTest, WhatIsMissingIsTold) {
  ExpectLog("nowhere not found, loading next level");
  pool->LoadLevel("7", "nowhere", fail);
  Engine::Step(4);
  EXPECT_EQ(failures, 1);
  EXPECT_TRUE(pool->IsCached("7", instance));
}

TEST_F(PoolTest, ALoadThatIsNoLongerWantedLeavesNothing) {
  pool->LoadLevel("7", "009", fail);
  pool->RemoveLevel("7");
  pool->LoadLevel("7", "009", fail);
  Engine::Step(6);
  EXPECT_EQ(loaded, "7 ");
  int copies = 0;
  for (auto scene : Scenes::All())
    for (auto root : scene->roots) copies += root->name == "Nine";
  EXPECT_EQ(copies, 1);
}

TEST(MapConfig, PagesAndGifts) {
  AllowLog("No save file found");
  using namespace Core::Configs;
  auto levels = RemoteConfigManager::LevelConfig();
  for (int i = 1; i <= 100; ++i)
    levels->AvailableQuestionSpace.push_back(std::to_string(i)), levels->levels += std::to_string(i) + ",";
  auto canvas = NewObject("Canvas", nullptr);
  canvas->Add<Canvas>();
  auto map = New<MapConfig>();
  Write(*map, FieldOf(*map, "singleMapRatio"), 200.0f);
  Vector2 size;
  int pages = 0;
  map->Initialize(canvas, size, pages);
  EXPECT_EQ(pages, 7);
  EXPECT_EQ(map->MapMinLevels, (List<int>{1, 16, 36, 56, 76, 96, 116}));
  EXPECT_EQ(map->MapMinCharacterIndexes, (List<int>{0, 3, 7, 11, 15, 19, 23}));
  EXPECT_NEAR(size.y, size.x * 14, 1);

  Network::forcedReachability = Reachability::NotReachable;
  Tolvink::Instance().Initialize();
  ProfileManager::Instance()->Initialize(nullptr);
  auto gifts = Jorbitt::ConfigUtility::LoadConfig<MapGiftsConfig>();
  Gift gift;
  for (auto [level, isThere] :
       {std::pair(7, true), std::pair(10, false), std::pair(17, true), std::pair(70, false), std::pair(107, true)})
    EXPECT_EQ(gifts->TryGetGift(level, gift), isThere) << level;
  EXPECT_TRUE(MapGiftsConfig::CheckLuckyWheel(11) && !MapGiftsConfig::CheckLuckyWheel(1));
  MapGiftsConfig::SetGiftClaimed(17);
  EXPECT_FALSE(MapGiftsConfig::CheckGift(17));
  EXPECT_EQ(Preferences::GetInt("PlayerPrefKeyMapGiftsLevel0017"), 1);
  ProfileManager::Instance()->Set("OpenedLevel", 30);
  EXPECT_FALSE(MapGiftsConfig::CheckGift(27));
  EXPECT_TRUE(MapGiftsConfig::CheckGift(37));
}

TEST(Ploverd, TimesTheStart) {
  EXPECT_TRUE(Game::Run([] {
    Recorder recorder;
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    Engine::Run(1);
    EXPECT_EQ(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_Startup"), 1);
    EXPECT_EQ(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_ProcessInitialization"), 2);
    EXPECT_GE(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_PackageInitialization"), 12);
    PloverdModule::Ploverd::StopTrackingCustomProcess("LoadingScene", "Initialized", "", 0);
    EXPECT_TRUE(recorder.last.Has("UserResponseDuration"));
  }));
}

}  // namespace
