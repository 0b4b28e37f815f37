#include "tests/support/Test.hpp"

namespace {

Event<> bell;
Ref<Thing> remembered;
int64_t serial = 0;

struct Farewell : Shared {
  ~Farewell() override { remembered = this, serial = Serial(); }
};

struct Unfinished : Shared {
  Unfinished() {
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

}  // namespace
