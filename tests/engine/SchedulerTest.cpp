/*
 * Drives routines, delayed calls and scene switches frame by frame and checks the awkward moments,
 * when something stops, hides or destroys itself or its owner while it runs. Routines and
 * callbacks write what they find into globals, often the frame number, and the tests step the
 * engine and compare them. Some globals serve several tests, so their earlier values matter.
 */
#include "engine/time/Tasks.hpp"
#include "tests/support/Test.hpp"

namespace {

Handle own;
int64_t done = 0;

Routine PauseSelf() {
  co_await NextFrame{};
  // Pausing does not suspend the code that is running: it goes on to the next co_await, whose
  // second must still be waited for after Resume.
  own.Pause();
  co_await Seconds{1};
  done = Time::frame;
}

TEST(Routines, PausingItselfKeepsTheNextWait) {
  own = Routines::Start(PauseSelf());
  Engine::Step(10);
  own.Resume();
  Engine::Step(30);
  EXPECT_EQ(done, 0);
  Engine::Step(40);
  EXPECT_GT(done, 0);
}

std::weak_ptr<int> watched;
bool livedOn = false;

Routine StopInTest() {
  auto kept = std::make_shared<int>(1);
  watched = kept;
  // After the move only this condition holds the pointer, no longer the local variable. Stopping
  // the routine from inside must not free the condition while it still runs.
  co_await Until{[kept = std::move(kept)] {
    own.Stop();
    livedOn = !watched.expired();
    return true;
  }};
}

TEST(Routines, ATestMayStopItsOwnRoutine) {
  own = Routines::Start(StopInTest());
  Engine::Step(2);
  EXPECT_TRUE(livedOn);
}

Ref<SceneObject> left;

class Leaver : public Component {
 public:
  void OnDestroyed() override { left = NewObject("left", nullptr); }
  COMPONENT(Leaver, Component)
};
FIELDS(Leaver)

TEST(SceneSwitch, WhatEndingObjectsMakeEndsToo) {
  Assets::AddRoot("tests/assets");
  for (auto turn : {"another scene", "the same one again"}) {
    NewObject("old", nullptr)->Add<Leaver>();
    Engine::Step();
    Scenes::ShowFirst(7);
    Engine::Step(2);
    ASSERT_TRUE(Scenes::IsLoaded(7));
    EXPECT_TRUE(left.WasDestroyed()) << turn;
  }
}

TEST(DelayedCalls, OfBothClocksRunInOrder) {
  // Ten frames at scale 0 set the scaled clock behind the real one, so comparing bare clock times
  // could give the wrong order.
  Time::scale = 0;
  Engine::Step(10);
  Time::scale = 1;
  std::string order;
  Later(NoOwner, 0.02f, [&] { order += "a"; });
  LaterScaled(NoOwner, 0.03f, [&] { order += "b"; });
  // One frame of 0.1 second makes both calls due at once; 0.02 has to come before 0.03.
  Engine::Frame(Time::TicksPerSecond / 10);
  EXPECT_EQ(order, "ab");
}

Ref<SceneObject> host;
int innerSteps = 0;

Routine Inner() {
  for (;;) {
    ++innerSteps;
    co_await NextFrame{};
  }
}

Routine HideSelf() {
  co_await NextFrame{};
  host->SetActive(false);
  // The host is hidden by now and ShowHost shows it again, yet Inner must not take even its first
  // step.
  co_await Inner();
}

Routine ShowHost() {
  co_await NextFrame{};
  host->SetActive(true);
}

TEST(Routines, AHiddenOneStartsNoOther) {
  host = NewObject("host", nullptr);
  Routines::Start(HideSelf(), host, Bind::Active);
  Routines::Start(ShowHost());
  Engine::Step(5);
  EXPECT_EQ(innerSteps, 0);
}

Routine Whole() { co_await Inner(); }

TEST(Routines, WhatOneAwaitsEndsWithIt) {
  auto whole = Routines::Start(Whole());
  Engine::Step(3);
  whole.Stop();
  int steps = innerSteps;
  EXPECT_GT(steps, 0);
  Engine::Step(3);
  EXPECT_EQ(innerSteps, steps);
}

int64_t game = 0, real = 0, limit = 0;

Routine InGame() {
  co_await Seconds{0.1f};
  game = Time::frame;
}

Routine InReal() {
  co_await RealSeconds{0.1f};
  real = Time::frame;
}

Routine Timed() {
  Task<int> never;
  try {
    co_await WithTimeout(never, 0.1);
  } catch (const TimedOut&) {
    limit = Time::frame;
  }
}

TEST(Routines, EqualLengthsEndTogether) {
  // Each round begins at another clock time, so a rounding difference between the three waits
  // would show.
  for (int i = 0; i < 50; ++i) {
    Engine::Step();
    Routines::Start(InGame());
    Routines::Start(InReal());
    Routines::Start(Timed());
    Engine::Step(10);
    EXPECT_EQ(game, real);
    EXPECT_EQ(game, limit);
  }
}

Routine Forever() {
  for (;;) co_await NextFrame{};
}

Routine WaitFor(Handle other) {
  co_await other;
  done = Time::frame;
}

TEST(Routines, WaitersGoOnAfterADestroy) {
  for (auto bind : {Bind::Active, Bind::Life}) {
    auto object = NewObject("object", nullptr);
    Routines::Start(WaitFor(Routines::Start(Forever(), object, bind)));
    Engine::Step(2);
    Destroy(object);
    Engine::Step();
    auto destroyed = Time::frame;
    EXPECT_TRUE(object.WasDestroyed());
    Engine::Step(3);
    // The waiter goes on one frame after the destroy, whichever way the awaited routine was bound.
    EXPECT_EQ(done, destroyed + 1) << static_cast<int>(bind);
  }
}

// Says good-bye a little later.
struct Guest : Shared {
  static inline int byes = 0;
  ~Guest() override {
    for (int i = 0; i < 100; ++i) Later(NoOwner, 0, [] { ++byes; });
  }
};

TEST(DelayedCalls, WhatEndsWithOneMayMakeOthers) {
  auto object = NewObject("Host", nullptr);
  Later(object, 1, [guest = New<Guest>()] {});
  Later(New<Guest>(), 0, [] {});
  Destroy(object);
  Engine::Step(4);
  // Two guests, one held by a call whose owner is destroyed and one the owner of a call, make 100
  // calls each as they end.
  EXPECT_EQ(Guest::byes, 200);
}

TEST(SceneSwitch, WhatIsKeptStaysSoWithoutAParent) {
  Assets::AddRoot("tests/assets");
  auto kept = NewObject("kept", nullptr);
  Scenes::KeepAcrossScenes(kept);
  kept->SetParent(nullptr);
  Scenes::ShowFirst(7);
  EXPECT_TRUE(kept);
}

TEST(SceneSwitch, TheActiveSceneIsNotUnloaded) {
  Assets::AddRoot("tests/assets");
  ExpectLog("the active scene is not unloaded");
  Scenes::ShowFirst(7);
  Scenes::Unload(7);
  Engine::Step(5);
  EXPECT_TRUE(Scenes::IsLoaded(7));
}

}  // namespace
