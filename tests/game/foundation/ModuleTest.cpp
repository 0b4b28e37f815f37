/*
 * Checks how modules, services and singletons get from their start to an outcome, and how loggers
 * filter what they are told. The Lamp classes hold back their result, so a test decides when a
 * start ends: by calling the stored callback or by letting a time limit run out. WhenReady
 * callbacks hear the first outcome, good or bad, while WhenInitialized callbacks wait for success.
 * The network state and the configuration have to be set before Initialize, which acts on them.
 */
#include <unistd.h>

#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/Service.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::Jorbitt;
using Result = InitializationResult;

namespace {

class LampConfig : public ModuleConfig {
 public:
  // Answers from a field, so a test can make the module depend on the network by setting
  // needsInternet before the start.
  bool InternetRequired() const override { return needsInternet; }
  bool needsInternet = false;
  COMPONENT(LampConfig, ModuleConfig)
};
FIELDS(LampConfig, enabled, needsInternet)

class LampModule;
class LampDebugger : public ModuleDebugger<LampDebugger, LampModule, LampConfig> {
  void InitializeOptionalParameters() override {
    // Optional rows come after the standard ones, which is why a test below looks for Light in the
    // last row.
    AddOptionalView("Light", [] { return Value(3); });
  }
};

class LampModule : public Module<LampModule, LampConfig, LampDebugger> {
 public:
  std::string LoggerName() const override { return "Lamp"; }
  // The callback that OnInitialize was given. It is empty until the start gets that far, so tests
  // also use it as a sign that OnInitialize has run, and must not call it earlier.
  ResultCallback report;

 protected:
  // Keeps the callback instead of calling it, which leaves the module in Initializing until a test
  // reports a result.
  void OnInitialize(ResultCallback setResult) override { report = setResult; }
};

class LampService : public Service<LampService, LampModule, LampConfig, LampDebugger> {
 public:
  void RegisterToModule() override {}

 protected:
  // Ignores its callback and only joins the shared limit for starting, so in these tests the start
  // ends when that limit runs out.
  void OnInitialize(ResultCallback) override { StartTimeout(TimeoutManager::InitializationContext, true); }
};

struct ModuleTest : testing::Test {
  void SetUp() override {
    Assets::AddRoot("tests/assets");
    // Forced, so that the outcome does not depend on the network of the machine that runs the
    // tests.
    Network::forcedReachability = Reachability::LocalNetwork;
  }
  // Member initialisers run before SetUp, so the asset root has to be added here as well, before
  // the configuration is read.
  Ref<LampConfig> config = [] {
    Assets::AddRoot("tests/assets");
    return LampModule::Config();
  }();
};

// Looks back at lines already written and compares only their beginning. ExpectLog, by contrast,
// is called in advance.
bool WasLogged(const std::string& text) {
  for (auto& line : Log::Lines())
    if (line.text.starts_with(text)) return true;
  return false;
}

class BrokenModule : public Readiness {
 public:
  std::string LoggerName() const override { return "Broken"; }

 protected:
  void OnInitialize(ResultCallback) override { throw Fault("it is broken"); }
};

TEST_F(ModuleTest, AFaultWhileStartingIsAnOutcome) {
  ExpectLog("it is broken");
  ExpectLog("Initialization failed with reason: Unknown");
  auto broken = New<BrokenModule>();
  auto told = Result::NotInitialized;
  broken->WhenReady([&](Result result) { told = result; });
  // The fault thrown in OnInitialize does not leave Initialize. It is logged and becomes
  // FailedToInitialize, so whoever waits is told and does not wait forever.
  broken->Initialize();
  EXPECT_EQ(told, Result::FailedToInitialize);
}

TEST_F(ModuleTest, CallbacksRunOnceInOrder) {
  auto& lamp = LampModule::Instance();
  std::string told;
  EXPECT_EQ(lamp.InitializationDuration(), 0);
  // The name is captured by value, because the loop variable is gone by the time report runs the
  // callbacks.
  for (std::string name : {"a", "b"})
    lamp.WhenReady([&told, name](Result result) { told += name + EnumName(result) + " "; });
  lamp.Initialize();
  // OnInitialize has merely stored its callback, so nobody has been told anything yet.
  EXPECT_EQ(told, "");
  EXPECT_EQ(lamp.State().Value(), Result::Initializing);
  lamp.report(Result::Initialized);
  EXPECT_EQ(told, "aInitialized bInitialized ");
  // A second report changes nothing; otherwise a and b would appear twice.
  lamp.report(Result::Initialized);
  EXPECT_EQ(told, "aInitialized bInitialized ");
  // Whoever asks after the outcome is known is called at once.
  lamp.WhenReady([&](Result) { told += "!"; });
  EXPECT_EQ(told.back(), '!');
  ExpectLog("Initialization already started or done!");
  lamp.Initialize();
  auto rows = lamp.ModuleDebugger().Rows();
  EXPECT_EQ(rows[0].name, "Enabled");
  EXPECT_EQ(rows[2].getter().Get<std::string>(), "Initialized");
  EXPECT_EQ(rows[rows.Count() - 1].name, "Light");
}

TEST_F(ModuleTest, StartsLateWhenTheNetworkReturns) {
  // Offline before the connection manager is injected, so the module meets a missing network on
  // its first try.
  Network::forcedReachability = Reachability::NotReachable;
  InternetConnectionManager::ReachabilityCheckInterval = 0.001f;
  InternetConnectionManager::Inject();
  config->needsInternet = true;
  auto& lamp = LampModule::Instance();
  std::string told;
  // This callback gets the failure and is then used up: the late success does not call it again.
  // The one for WhenInitialized outlives the failure and runs after the late start.
  lamp.WhenReady([&](Result result) { told += EnumName(result) + " "; });
  lamp.WhenInitialized([&] { told += "initialized "; });
  ExpectLog("App is offline, will initialize again after being online.");
  ExpectLog("Initialization failed with reason: NoInternet. It took 0");
  lamp.Initialize();
  EXPECT_EQ(told, "FailedToInitialize ");
  EXPECT_FALSE(lamp.LateInitialized());
  Network::forcedReachability = Reachability::CarrierData;
  // The check for the network needs real time to pass, hence the sleep. It adds up to 2000 * 0.1
  // ms = 0.2 seconds at most, and the loop ends as soon as OnInitialize has stored its callback.
  for (int i = 0; i < 2000 && !lamp.report; ++i) usleep(100), Engine::Step();
  // An assertion that ends the test, since the next steps call report.
  ASSERT_TRUE(lamp.report);
  EXPECT_TRUE(WasLogged("LateInitializing...\n[com.pellucorgames.riddles]"));
  lamp.report(Result::Initialized);
  EXPECT_EQ(told, "FailedToInitialize initialized ");
  EXPECT_TRUE(WasLogged("Late Initialization completed in "));
}

TEST_F(ModuleTest, WhoStartsLateGetsAWholeLimit) {
  Network::forcedReachability = Reachability::NotReachable;
  InternetConnectionManager::ReachabilityCheckInterval = 0.1f;
  InternetConnectionManager::Inject();
  config->needsInternet = true;
  auto& lamp = LampModule::Instance();
  ExpectLog("App is offline, will initialize again after being online.");
  ExpectLog("Initialization failed with reason: NoInternet. It took 0");
  lamp.Initialize();
  auto timeouts = TimeoutManager::Instance();
  timeouts->CreateContext(TimeoutManager::InitializationContext, 1);
  // Two seconds offline use up the limit of one second before anybody has really started.
  Engine::Run(2);
  EXPECT_TRUE(timeouts->HasTimedOut(TimeoutManager::InitializationContext));
  Network::forcedReachability = Reachability::CarrierData;
  Engine::Run(1);
  // The service starts after the old limit ran out and the network came back. Had it inherited the
  // expired limit, it would fail at once; instead it stays in Initializing and fails only after a
  // whole DefaultTimeout.
  LampService::Instance().Initialize();
  EXPECT_EQ(LampService::Instance().State().Value(), Result::Initializing);
  ExpectLog("Initialization failed with reason: Timeout.");
  Engine::Run(TimeoutManager::DefaultTimeout);
  EXPECT_EQ(LampService::Instance().State().Value(), Result::FailedToInitialize);
}

TEST_F(ModuleTest, AStoppedPingReportsNothing) {
  InternetConnectionManager::Inject();
  Engine::Step();
  InternetConnectionManager::StartPingServerAsync("192.0.2.1", 1, 0.5f);
  Engine::Run(0.2f);
  EXPECT_TRUE(InternetConnectionManager::IsOnline.Value());
  // From here on answers take so long that a ping is still open when the pinging is stopped. In
  // the 1.5 seconds that follow, that ping must not turn IsOnline to false.
  Ping::answerTime = 5000;
  Engine::Run(1);
  InternetConnectionManager::StopPingServer();
  Engine::Run(1.5f);
  EXPECT_TRUE(InternetConnectionManager::IsOnline.Value());
  EXPECT_TRUE(InternetConnectionManager::IsReachable());
}

// A fault in one place that listens costs nobody else anything.
TEST_F(ModuleTest, FaultyListenersCostOnlyThemselves) {
  ExpectLog("it fails");
  auto fail = [] { throw Fault("it fails"); };
  int heard = 0;
  auto hear = [&] { ++heard; };
  auto& lamp = LampModule::Instance();
  // Lets the call marked as first pass, and throws at later changes of the state.
  lamp.State().Subscribe(NoOwner, [](bool isFirst, Result) {
    if (!isFirst) throw Fault("it fails");
  });
  lamp.WhenReady([&](Result) { hear(); });
  lamp.Initialize();
  lamp.report(Result::Initialized);
  EXPECT_EQ(heard, 1);
  auto timeouts = TimeoutManager::Instance();
  timeouts->CreateContext("any", 0);
  // The faulty listener is registered before the good one. If its fault ended the round, heard
  // would stay at 1.
  timeouts->StartListeningForTimeout("any", NoOwner, fail), timeouts->StartListeningForTimeout("any", NoOwner, hear);
  Engine::Run(0.1f);
  EXPECT_EQ(heard, 2);
  GlobalEventsManager::Save.Subscribe(NoOwner, fail), GlobalEventsManager::Save.Subscribe(NoOwner, hear);
  GlobalEventsManager::Save.Raise();
  EXPECT_EQ(heard, 3);
}

TEST_F(ModuleTest, SayWhyTheyDoNotStart) {
  config->enabled = false;
  ExpectLog("Initialization failed with reason: Disabled.");
  LampModule::Instance().Initialize();
  EXPECT_EQ(LampModule::Instance().FailureReason(), FailureReason::Disabled);
  // A disabled module gives up before it announces that it is starting.
  EXPECT_FALSE(WasLogged("Initializing..."));
}

TEST_F(ModuleTest, ServicesShareOneLimit) {
  auto& service = LampService::Instance();
  ExpectLog("Light will be invoked after successful initialization");
  // The name given with the callback appears in the log while the callback has to wait.
  service.WhenInitialized([] {}, "Light");
  service.Initialize();
  auto timeouts = TimeoutManager::Instance();
  int fired = 0;
  auto count = [&fired] { ++fired; };
  timeouts->CreateContext("short", 0.01f);
  timeouts->StartListeningForTimeout("short", timeouts, count);
  // The same owner listening twice to one limit is called once, so fired is 1 and not 2. In the
  // test above, two listeners with NoOwner were both called.
  timeouts->StartListeningForTimeout("short", timeouts, count);
  for (int i = 0; i < 1000 && fired == 0; ++i) usleep(100), Engine::Step();
  EXPECT_EQ(fired, 1);
  EXPECT_TRUE(timeouts->HasTimedOut("short"));
  // The limit has already run out, so this call comes at once. The service waits on another
  // context and is not touched by it.
  timeouts->StartListeningForTimeout("short", timeouts, count);
  EXPECT_EQ(fired, 2);
  EXPECT_EQ(service.State().Value(), Result::Initializing);
  // Creating the context again replaces the limit the service is waiting for. With 0 seconds it
  // runs out within the next two frames.
  timeouts->CreateContext(TimeoutManager::InitializationContext, 0);
  ExpectLog("Initialization failed with reason: Timeout.");
  Engine::Step(2);
  EXPECT_EQ(service.FailureReason(), FailureReason::Timeout);
}

class Storekeeper : public AsyncSingletonBehaviour<Storekeeper> {
 public:
  int starts = 0;

 protected:
  void OnInitialize(ResultCallback) override { ++starts; }
  COMPONENT(Storekeeper, AsyncSingletonBehaviour<Storekeeper>)
};
FIELDS(Storekeeper, starts)

TEST(SingletonTest, ReportOnceAndAreFoundInTheScene) {
  // Placed in the scene before anybody asks, so Instance finds this one and makes no second.
  auto placed = NewObject("placed", nullptr)->Add<Storekeeper>();
  EXPECT_EQ(Storekeeper::Instance(), placed);
  EXPECT_EQ(MainThreadDispatcher::Instance()->object->name, "[MainThreadDispatcher]");
  std::string told;
  EXPECT_FALSE(Storekeeper::IsReady());
  placed->WhenReady([&](Result result) { told += EnumName(result) + " "; });
  // Dropped with the failure, unlike the callback of a module, which lives on until a late start.
  // The success set afterwards does not bring it back.
  placed->WhenInitialized([&] { told += "never "; });
  placed->SetState(Result::FailedToInitialize);
  placed->SetState(Result::Initialized);
  EXPECT_EQ(told, "FailedToInitialize ");
  // The state is Initialized by now, so a new callback runs at once.
  placed->WhenInitialized([&] { told += "now "; });
  EXPECT_EQ(told, "FailedToInitialize now ");
}

TEST(LoggerTest, ThresholdsAndForm) {
  auto& logger = LogManager::GetLogger("Tester", [] { return LogLevel::Warn; });
  // A later request by name alone returns the same logger, with the threshold it was created with.
  EXPECT_EQ(&logger, &LogManager::GetLogger("Tester"));
  logger.Info("unheard");
  EXPECT_FALSE(WasLogged("unheard"));
  ExpectLog("[!] over\n[com.pellucorgames.riddles]");
  logger.Fatal("over");
  ExpectLog("7 of {9}");
  // There is no tenth argument, so {9} stays in the line as it is and nothing is thrown.
  logger.WarnFormat("7 of {9}", 7);
  ExpectLog("7 done\n[com.pellucorgames.riddles] ");
  logger.ErrorFormat("{0} done", 7);
  // The global level outranks the logger's own: with Off, even Fatal is not written.
  LogManager::SetGlobalLevel(LogLevel::Off);
  logger.Fatal("silenced");
  EXPECT_FALSE(WasLogged("[!] silenced"));
}

}  // namespace
