/*
 * Tests the engine's core: object hooks, copies, parents and anchors, routines, events, delayed
 * calls, guarded faults and field tables. Witness is the probe for many of them: its hooks append
 * lines to the shared list told, while frames and greeted count calls. Tests clear told between
 * phases, so that a comparison covers one phase only. They move the engine on with Engine::Step,
 * and what they expect before and after a step tells what happens at once from what is put off.
 */
#include <barrier>
#include <thread>

#include "tests/support/Test.hpp"

namespace {

std::vector<std::string> told;

class Witness : public Component {
 public:
  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnFrame() override { ++frames; }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }
  void Greet(int times) { greeted += times; }
  void Rest() {}

  int frames = 0, greeted = 0;
  Ref<Witness> friendly;
  Event<int> waved;

 private:
  void Tell(const std::string& what) { told.push_back(object->name + " " + what); }

  COMPONENT(Witness, Component)
};
// What is listed can be reached by name, and listed values go along into a copy. frames is not
// listed, so a copy counts from 0 again.
FIELDS(Witness, greeted, friendly, waved, Greet, Rest)

using Told = std::vector<std::string>;

TEST(Objects, HooksRunInOrder) {
  auto parent = NewObject("parent", nullptr);
  parent->SetActive(false);
  auto child = NewObject("child", parent);
  parent->Add<Witness>();
  child->Add<Witness>();
  EXPECT_EQ(told, Told{});
  // Activation goes down the tree object by object: the parent is created and enabled before the
  // child is created. The started hooks wait for the next step.
  parent->SetActive(true);
  EXPECT_EQ(told, (Told{"parent created", "parent enabled", "child created", "child enabled"}));
  told.clear();
  Engine::Step(2);
  EXPECT_EQ(told, (Told{"parent started", "child started"}));
  EXPECT_EQ(parent->Get<Witness>()->frames, 2);
  told.clear();
  Ref<Witness> witness = child->Get<Witness>();
  // The tree lives on until the next step, so the reference still holds here. That step disables
  // the whole tree before it destroys the first object, parents first in both rounds.
  Destroy(parent);
  EXPECT_TRUE(witness);
  Engine::Step();
  EXPECT_EQ(told, (Told{"parent disabled", "child disabled", "parent destroyed", "child destroyed"}));
  EXPECT_TRUE(witness.WasDestroyed());
  EXPECT_THROW(witness->frames++, MissingReference);
}

TEST(Objects, CopiesPointIntoThemselves) {
  auto one = NewObject("one", nullptr), two = NewObject("two", one);
  auto first = one->Add<Witness>(), second = two->Add<Witness>();
  first->friendly = second;
  first->frames = 7;
  auto copy = Copy(one, nullptr)->Get<Witness>();
  EXPECT_EQ(copy->frames, 0);
  // A reference to something inside the copied tree is turned to its counterpart in the copy; a
  // plain copy of the value would still point at second.
  EXPECT_EQ(copy->friendly, copy->object->Child(0)->Get<Witness>());
  EXPECT_NE(copy->friendly, second);
}

Routine Count(std::vector<int>* steps) {
  for (int i = 0; i < 3; ++i) {
    steps->push_back(i);
    co_await Seconds{0.1f};
  }
}
Routine Outer(std::vector<int>* steps) {
  // Awaiting a routine gives a bool that tells whether it ran to its end; here it does, so 100 is
  // added.
  bool finished = co_await Count(steps);
  steps->push_back(finished ? 100 : -1);
}

TEST(Routines, WaitForEachOther) {
  std::vector<int> steps;
  // Start runs the routine up to its first wait, so the 0 is there before any step. The three
  // waits of 0.1 seconds together are not over after 6 + 12 steps and end with the 19th.
  auto handle = Routines::Start(Outer(&steps));
  EXPECT_EQ(steps, (std::vector{0}));
  Engine::Step(6);
  EXPECT_EQ(steps, (std::vector{0, 1}));
  Engine::Step(12);
  EXPECT_TRUE(handle.IsActive());
  Engine::Step();
  EXPECT_EQ(steps, (std::vector{0, 1, 2, 100}));
  EXPECT_FALSE(handle.IsActive());
}

TEST(Routines, EndWithTheirObject) {
  std::vector<int> steps;
  auto object = NewObject("o", nullptr);
  // Bind::Active ties the routine to the object being active: switching the object off ends it at
  // once, without a step.
  auto handle = Routines::Start(Count(&steps), object, Bind::Active);
  object->SetActive(false);
  EXPECT_FALSE(handle.IsActive());
}

TEST(Events, WalkASnapshot) {
  Event<int> event;
  int sum = 0;
  event.Add(NoOwner, [&](int x) {
    sum += x;
    event.Add(NoOwner, [&](int y) { sum += 10 * y; });
  });
  event.Raise(1);
  EXPECT_EQ(sum, 1);
  // A listener added during a raise is first called by the next one. The first raise gives 1; the
  // second adds 1 and, through the one inner listener it finds, 10, which makes 12.
  event.Raise(1);
  EXPECT_EQ(sum, 12);
}

// Changes the tree it is being activated in.
class Meddler : public Component {
 public:
  // Runs in the middle of the activation of top, when the later siblings have not had their turn
  // yet.
  void OnCreated() override {
    NewObject("made", object)->Add<Witness>();
    if (hidden) hidden->SetActive(false);
    if (moved) moved->SetParent(object->Parent(), Keep::World);
    if (doomed) Destroy(doomed);
  }
  Ref<SceneObject> hidden, moved, doomed;

  COMPONENT(Meddler, Component)
};
FIELDS(Meddler, hidden, moved, doomed)

TEST(Objects, HooksMayChangeTheTreeBeingActivated) {
  auto top = NewObject("top", nullptr);
  top->SetActive(false);
  auto meddler = NewObject("meddler", top)->Add<Meddler>();
  // The fields are filled through member pointers while top is still inactive, because OnCreated
  // reads them as soon as it is switched on.
  for (auto [name, field] :
       {std::pair{"hidden", &Meddler::hidden}, {"moved", &Meddler::moved}, {"doomed", &Meddler::doomed}}) {
    auto object = NewObject(name, top);
    object->Add<Witness>();
    (*meddler).*field = object;
  }
  top->SetActive(true);
  // hidden is switched off before its turn and hears nothing. moved is given the parent it already
  // has and is still activated just once. doomed is destroyed no sooner than in the next step, so
  // it goes through its first hooks like the others.
  EXPECT_EQ(told, (Told{"made created", "made enabled", "moved created", "moved enabled", "doomed created",
                        "doomed enabled"}));
  told.clear();
  Engine::Step();
  EXPECT_EQ(told, (Told{"made started", "moved started", "doomed started", "doomed disabled", "doomed destroyed"}));
  told.clear();
  // The created hook was only put off: it comes with the first real activation.
  top->Child("hidden")->SetActive(true);
  EXPECT_EQ(told, (Told{"hidden created", "hidden enabled"}));
}

TEST(Objects, KeepTheirPlaceWhenMoved) {
  auto above = NewObject("above", nullptr), object = NewObject("object", nullptr);
  above->SetWorldPosition({10, 20, 5}), above->SetLocalAngles({0, 0, 90}), above->localScale = {2, 2, 0};
  object->SetWorldPosition({11, 22, 0}), object->SetLocalAngles({0, 0, 30});
  object->SetParent(above, Keep::World);
  // The way from above to object is (1, 2). Turned back by 90 degrees it is (2, -1), and divided
  // by the scale of 2 it is (1, -0.5). The angle is 30 - 90 = -60, given as 300. The z scale of 0
  // must not spoil x and y.
  EXPECT_NEAR(object->LocalPosition().x, 1, 1e-5);
  EXPECT_NEAR(object->LocalPosition().y, -0.5, 1e-5);
  EXPECT_NEAR(object->LocalAngles().z, 300, 1e-3);
  EXPECT_NEAR(object->WorldPosition().x, 11, 1e-5);
  EXPECT_NEAR(object->localScale.x, 0.5, 1e-5);
  // object is already below above, so this would close a ring.
  EXPECT_THROW(above->SetParent(object), InvalidOperation);
}

TEST(Objects, AnchorsFollowTheParent) {
  auto parent = NewObject("parent", nullptr), child = NewObject("child", parent);
  parent->SetSize({400, 200}), parent->pivot = {0, 0};
  child->anchorMin = {0, 0}, child->anchorMax = {1, 1};
  child->SetLowerOffset({10, 20}), child->SetUpperOffset({-30, -40});
  // The anchors span the whole parent, and the offsets move the edges: 400 - 10 - 30 = 360 and 200
  // - 20 - 40 = 140. The position is the middle of that area: 10 + 180 = 190 and 20 + 70 = 90.
  EXPECT_EQ(child->Size(), (Vector2{360, 140}));
  EXPECT_EQ(Vector2(child->LocalPosition()), (Vector2{190, 90}));
  child->anchorMin = {1, 0}, child->anchorMax = {2, 1};
  child->SetLowerOffset({}), child->SetUpperOffset({});
  // Anchors may lie outside of the parent: from 1 to 2 the child spans 400 to 800 in x, with its
  // middle at 600.
  EXPECT_EQ(Vector2(child->LocalPosition()), (Vector2{600, 100}));
}

Routine Wave(Ref<Witness> witness) {
  co_await Seconds{0.5f};
  witness->waved.Raise(3);
}

TEST(Objects, ManyTreesLeaveNothingBehind) {
  auto source = NewObject("source", nullptr);
  source->SetActive(false);
  for (int i = 0; i < 20; ++i) {
    auto child = NewObject("child", source);
    auto witness = child->Add<Witness>();
    // Each witness refers to itself and listens to its own event, and both ties are copied with
    // the tree.
    witness->friendly = witness;
    witness->waved.Add(witness, &Witness::Greet);
  }
  for (int i = 0; i < 200; ++i) {
    auto copy = Copy(source, nullptr);
    copy->SetActive(true);
    auto witness = copy->Child(0)->Get<Witness>();
    // Wave waits for half a second but the copy is destroyed after three steps, so the tree ends
    // while a routine still holds a reference into it.
    witness->Start(Wave(witness));
    Engine::Step(3);
    Destroy(copy);
    Engine::Step();
  }
  EXPECT_EQ(Scenes::Active().roots.size(), 1u);
}

TEST(Delayed, RunInOrderOfTimeAndNeverAtOnce) {
  std::string order;
  Later(NoOwner, 0.1f, [&] { order += "c"; });
  Later(NoOwner, 0.05f, [&] {
    order += "b";
    // A delay of 0 waits for the next step even when asked for inside a delayed call, so the "!"
    // comes one step after the "b".
    Later(NoOwner, 0, [&] { order += "!"; });
  });
  Later(NoOwner, 0, [&] { order += "a"; });
  auto object = NewObject("o", nullptr);
  // Its owner is gone before the 0.05 seconds are over, and the call goes with it.
  Later(object, 0.05f, [&] { order += "never"; });
  Destroy(object);
  auto repeated = Every(NoOwner, 0.1f, 0.1f, [&] { order += "r"; });
  EXPECT_EQ(order, "");
  Engine::Step(3);
  EXPECT_EQ(order, "ab");
  Engine::Step(1);
  EXPECT_EQ(order, "ab!");
  // Twelve steps in all: c and the first r are both due at 0.1 seconds and run in the order they
  // were asked for, and the second r follows at 0.2.
  Engine::Step(8);
  EXPECT_EQ(order, "ab!crr");
  repeated.Stop();
  Engine::Step(10);
  EXPECT_EQ(order, "ab!crr");
}

class Faulty : public Component {
 public:
  void OnFrame() override { throw Fault("broken frame"); }
  Routine Break() {
    co_await NextFrame{};
    throw Fault("broken routine");
  }
  COMPONENT(Faulty, Component)
};
FIELDS(Faulty)

TEST(Guards, AFaultEndsItsOwnCallAlone) {
  auto broken = NewObject("broken", nullptr)->Add<Faulty>();
  auto witness = NewObject("sound", nullptr)->Add<Witness>();
  auto handle = broken->Start(broken->Break());
  // The lambda must capture nothing: it is a temporary that ends with this statement, while its
  // routine goes on in the next frame.
  Routines::Start([]() -> Routine {
    co_await NextFrame{};
    throw "a text";
  }());
  ExpectLog("routine: something was thrown that is no fault");
  Later(broken, 0, [] { throw Fault("broken call"); });
  Event<> event;
  event.Add(broken, [] { throw Fault("broken listener"); });
  event.Add(witness, [&] { ++witness->greeted; });
  // The throws come with the raise and the steps below, so the expectations have to stand before
  // them. The name after the @ is that of the owning object.
  for (auto text : {"frame", "routine", "call", "listener"}) ExpectLog("broken " + std::string(text) + " @ broken");
  // The first listener throws, and the second is called all the same.
  event.RaiseGuarded();
  EXPECT_EQ(witness->greeted, 1);
  Engine::Step(3);
  EXPECT_EQ(witness->frames, 3);
  EXPECT_FALSE(handle.IsActive());
}

TEST(Tables, ReadAndWriteByName) {
  auto witness = NewObject("w", nullptr)->Add<Witness>();
  Write(*witness, FieldOf(*witness, "greeted"), 5);
  EXPECT_EQ(Read(*witness, FieldOf(*witness, "greeted")).Get<int>(), 5);
  // Types must match exactly: a float is not converted to an int.
  EXPECT_THROW(Write(*witness, FieldOf(*witness, "greeted"), 5.0f), FailedCast);
  Write(*witness, FieldOf(*witness, "friendly"), Ref<Thing>(witness));
  EXPECT_EQ(witness->friendly, witness);
  // The object behind the Ref<Thing> is checked, too: a SceneObject does not fit into a
  // Ref<Witness>.
  EXPECT_THROW(Write(*witness, FieldOf(*witness, "friendly"), Ref<Thing>(witness->object)), FailedCast);
  // An operation takes its object and the address of its argument as untyped pointers; 5 + 2 makes
  // 7.
  FieldOf(*witness, "Greet").call(&*witness, Value(2).Data());
  EXPECT_EQ(witness->greeted, 7);
  // Operations are called, not written, whether they are inherited like SetEnabled or take no
  // argument like Rest.
  EXPECT_THROW(Write(*witness, FieldOf(*witness, "SetEnabled"), true), InvalidOperation);
  EXPECT_THROW(Write(*witness, FieldOf(*witness, "Rest"), 1), InvalidOperation);
}

struct Voice {
  virtual ~Voice() = default;
  virtual int Pitch() const = 0;
};
struct Purse {
  int keys = 0, coins = 0;
  void Spend() { --coins; }
};
// Component is not the first base, so a Singer and its Component part can have different
// addresses. coins and Spend come from a base without a table of its own.
class Singer : public Voice, public Component, public Purse {
 public:
  int Pitch() const override { return pitch; }
  int pitch = 1;

  COMPONENT(Singer, Component)
};
FIELDS(Singer, pitch, coins, Spend)
class Tenor : public Singer {
 public:
  // Hides Singer::pitch without replacing it, so a Tenor has two, and Pitch() still reads the one
  // of Singer.
  int pitch = 2;

  COMPONENT(Tenor, Singer)
};
FIELDS(Tenor, pitch)

TEST(Tables, ReachMembersOfEveryBase) {
  auto tenor = NewObject("t", nullptr)->Add<Tenor>();
  tenor->pitch = 3, tenor->Singer::pitch = 4, tenor->coins = 5;
  EXPECT_EQ(Read(*tenor, FieldOf(*tenor, "pitch")).Get<int>(), 3);
  EXPECT_EQ(Read(*tenor, FieldOf(*tenor, "coins")).Get<int>(), 5);
  // The untyped pointer has to be that of the Thing part. Going through Ref<Thing> adjusts the
  // address before the type is lost.
  FieldOf(*tenor, "Spend").call(Ref<Thing>(tenor).Get(), nullptr);
  auto copy = Copy(tenor, nullptr);
  EXPECT_EQ(copy->pitch, 3);
  EXPECT_EQ(copy->Pitch(), 4);
  EXPECT_EQ(copy->coins, 4);
}

TEST(Tables, AreBuiltOnceWhoeverAsksFirst) {
  constexpr int Count = 8;
  std::barrier start(Count);
  // The rows have their place before the threads start; if the vector grew later, they would move
  // while being written to.
  std::vector<std::vector<const Table*>> found(Count);
  std::vector<std::thread> threads;
  for (auto& row : found)
    threads.emplace_back([&] {
      for (auto name : {"Witness", "Meddler", "Canvas", "Image", "Button", "ScrollView", "Transition", "Animator"}) {
        // Holds all eight threads back before each name, so that they ask for the same table at
        // the same moment.
        start.arrive_and_wait();
        row.push_back(Table::Named(name));
      }
    });
  for (auto& thread : threads) thread.join();
  for (auto& row : found) EXPECT_EQ(row, found[0]);
}

}  // namespace
