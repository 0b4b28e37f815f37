#include <unistd.h>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/touch/Device.hpp"
#include "services/adjust/Adjust.hpp"
#include "services/facebook/Facebook.hpp"
#include "services/firebase/Firestore.hpp"
#include "services/links/LinkOpener.hpp"
#include "tests/support/Game.hpp"

namespace {

class Oracle : public StandIn {
 public:
  Oracle() : StandIn("Oracle") {}
  void Ask(std::function<void(bool)> done) {
    Record("Ask", 7);
    // Fails() is asked inside the callback, so the result is settled when the answer is given, not
    // when the question is put.
    Answer([this, done] { done(!Fails()); });
  }
};

TEST(StandIns, GiveOneAnswerAndNeverAtOnce) {
  Oracle oracle;
  int answers = 0, good = 0;
  auto count = [&](bool isGood) { ++answers, good += isGood; };
  oracle.Ask(count);
  EXPECT_EQ(answers, 0);
  Engine::Step();
  EXPECT_EQ(good, 1);
  EXPECT_TRUE(StandIn::SetModes("Oracle=failing"));
  oracle.Ask(count);
  // A failing service still answers: the count of answers rises to 2 while the good ones stay at
  // 1.
  Engine::Step(3);
  EXPECT_EQ(answers, 2);
  EXPECT_EQ(good, 1);
  oracle.mode = ServiceMode::Slow;
  oracle.Ask(count);
  // 11.9 s and then 0.2 s more bracket the slow answer: it may not come before 11.9 s and must be
  // there by 12.1 s.
  Engine::Run(11.9f);
  EXPECT_EQ(answers, 2);
  Engine::Run(0.2f);
  EXPECT_EQ(answers, 3);
  oracle.mode = ServiceMode::Silent;
  oracle.Ask(count);
  Engine::Run(20);
  EXPECT_EQ(answers, 3);
  // All four questions are recorded, including the silent one, though only three were answered.
  EXPECT_EQ(oracle.Calls().Count(), 4);
  StandIn::ResetAll();
  EXPECT_EQ(oracle.mode, ServiceMode::Normal);
  EXPECT_FALSE(StandIn::SetModes("Oracle=Sleepy"));
  // No service of this name exists yet. The mode is kept and taken up when one is constructed
  // below.
  EXPECT_TRUE(StandIn::SetModes("Seer=Slow"));
  struct Seer : StandIn {
    Seer() : StandIn("Seer") {}
  } seer;
  EXPECT_EQ(seer.mode, ServiceMode::Slow);
}

TEST(StandIns, AnswerAlsoWhenNothingCanBeKept) {
  Files::Write(AppInfo::facts.dataFolder + "/StandIns", "in the way");
  ExpectLog("cannot be written");
  int answers = 0;
  Adjust::Instance().Start({});
  Adjust::Instance().GetAdid([&](const std::string&) { ++answers; });
  auto written = Firestore::DefaultInstance().SetAsync({"players", "me"}, {{"coins", "3"}});
  Engine::Run(2);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(written.State(), TaskState::Failed);
}

TEST(StandIns, MayAnswerOnAThreadOfTheirOwn) {
  EXPECT_TRUE(Game::Run([] {
    // Set before Begin, so that the services the game starts already answer from a worker.
    StandIn::answersOnWorker = true;
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    auto& calls = Facebook::Instance().Calls();
    auto isActivation = [](const ServiceCall& call) { return call.operation == "ActivateApp"; };
    auto isActivated = [&] { return std::any_of(calls.begin(), calls.end(), isActivation); };
    // Threads take real time.
    for (int i = 0; i < 2000 && !isActivated(); ++i) usleep(1000), Engine::Step();
    EXPECT_TRUE(isActivated());
  }));
}

TEST(Links, OnlyPagesAndTheStoreAreOpened) {
  auto& links = LinkOpener::Instance();
  EXPECT_TRUE(links.OpenLink("https://example.com/a?b=c&d"));
  EXPECT_TRUE(links.OpenLink("market://details?id=x"));
  // The host is matched as a whole or after a dot: tracker.example.com counts, while
  // notexample.com and a mere mention in the path do not.
  for (auto nowhere : {"https://example.com/a", "http://tracker.example.com?b", "market://details?id=com.example.b"})
    EXPECT_TRUE(LinkOpener::LeadsNowhere(nowhere)) << nowhere;
  for (auto somewhere : {"https://notexample.com/", "https://games.test/example.com", "market://details?id=x", ""})
    EXPECT_FALSE(LinkOpener::LeadsNowhere(somewhere)) << somewhere;
  for (auto bad : {"file:///etc/passwd", "javascript:alert(1)", "https://a b", "example.com", ""}) {
    ExpectLog("not opened");
    EXPECT_FALSE(links.OpenLink(bad)) << bad;
  }
  // Only the two accepted links were recorded; the five refused ones leave no call behind.
  EXPECT_EQ(links.Calls().Count(), 2);
}

TEST(Device, KeysStandForTheHand) {
  Device::Hold(Orientation::Left);
  EXPECT_EQ(Device::acceleration, (Vector3{-1, 0, 0}));
  Device::Shake();
  Engine::Step();
  // The shake shows after one frame and has died away eight frames after it began, leaving the
  // pull of the held side. The orientation does not change meanwhile.
  EXPECT_EQ(Device::acceleration.y, 3.5f);
  EXPECT_EQ(Device::orientation, Orientation::Left);
  Engine::Step(7);
  EXPECT_EQ(Device::acceleration, (Vector3{-1, 0, 0}));
}

}  // namespace
