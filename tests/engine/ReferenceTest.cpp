/*
 * Tests how shared objects end: while they are destroyed or constructed, on another thread, and as
 * owners of event listeners. Some tests leave their traces in globals, which outlive the objects
 * they watch.
 */
#include <thread>

#include "tests/support/Test.hpp"

namespace {

Event<> bell;
Ref<Thing> remembered;
int64_t serial = 0;

struct Farewell : Shared {
  // Takes a reference to itself when its last one is already gone, which must neither revive it
  // nor end it twice.
  ~Farewell() override { remembered = this, serial = Serial(); }
};

struct Unfinished : Shared {
  Unfinished() {
    // The throw skips this class's own destructor, so the listener must be taken off without its
    // help.
    bell.Add(this, [] { ADD_FAILURE() << "it never came to be"; });
    throw Fault("not today");
  }
};

TEST(References, OutliveWhatEndsOrFailsWhileTheyAreMade) {
  New<Farewell>();
  EXPECT_TRUE(remembered.WasDestroyed());
  EXPECT_EQ(remembered.Serial(), serial);
  EXPECT_THROW(New<Unfinished>(), Fault);
  EXPECT_FALSE(bell.HasListeners());
  bell.Raise();
}

// Pictures, sounds and listeners belong to the main thread, whoever lets go of them last.
TEST(References, EndTheirThingOnTheMainThread) {
  struct Picture : Shared {
    explicit Picture(std::thread::id* ended) : ended(ended) {}
    ~Picture() override { *ended = std::this_thread::get_id(); }
    std::thread::id* ended;
  };
  std::thread::id ended;
  std::thread([last = New<Picture>(&ended)]() mutable { last = nullptr; }).join();
  // Dropping the last reference on the other thread has ended nothing yet; the next step does it
  // here.
  EXPECT_EQ(ended, std::thread::id());
  Engine::Step();
  EXPECT_EQ(ended, std::this_thread::get_id());
}

int rung = 0;

class Ringer : public Component {
 public:
  void Ring() { rung += weight; }
  Event<> ringing;
  int weight = 1;

  COMPONENT(Ringer, Component)
};
FIELDS(Ringer)

TEST(References, KeptListenersGoOnAndEndOnce) {
  for (bool isAbove : {false, true}) {
    auto object = NewObject("object", nullptr);
    auto above = object->Add<Ringer>(), below = NewObject("child", object)->Add<Ringer>();
    if (isAbove) below->ringing.AddKept(above, &Ringer::Ring);
    else above->ringing.AddKept(below, &Ringer::Ring);
    Destroy(object);
    Engine::Step();
  }
  auto last = NewObject("last", nullptr)->Add<Ringer>();
  bell.AddKept(last, &Ringer::Ring);
  Destroy(last->object);
  Engine::Step();
  bell.Raise();
  // The kept listener still ran, once, after its component's object was destroyed.
  EXPECT_EQ(rung, 1);
  EXPECT_TRUE(last.WasDestroyed());
}

}  // namespace
