/*
 * Tests the order of hooks when hooks themselves change the tree, and what sleeping holds back.
 * Actor writes each hook into told and then runs the script stored under the same line, if there
 * is one, so a test can place a change at an exact moment of a lifecycle. Ticker, Title and
 * Sweeper do the same for frames, drawing and destructors. Destroy is followed by Engine::Step,
 * which carries the ending out.
 */
#include "engine/animation/Tween.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/support/Test.hpp"

namespace {

using Told = std::vector<std::string>;
Told told;

// What an actor does in a hook, once, by its name and the hook's.
std::map<std::string, std::function<void()>> scripts;

class Actor : public Component {
 public:
  void OnCreated() override { Act("created"); }
  void OnEnabled() override { Act("enabled"); }
  void OnDisabled() override { Act("disabled"); }
  void OnDestroyed() override { Act("destroyed"); }

 private:
  void Act(const std::string& hook) {
    auto line = object->name + " " + hook;
    told.push_back(line);
    // extract takes the script out of the map before it runs, so a script that sets off the same
    // hook again does not call itself. The "done" after it shows which hooks ran inside the
    // script.
    if (auto script = scripts.extract(line)) script.mapped()(), told.push_back("done");
  }

  COMPONENT(Actor, Component)
};
FIELDS(Actor)

Ref<SceneObject> MakeActor(const std::string& name, Ref<SceneObject> parent = nullptr) {
  auto object = NewObject(name, parent);
  object->Add<Actor>();
  return object;
}

TEST(Lifecycles, SwitchingComponentsKeepsTheOrderOfCreation) {
  auto top = NewObject("top", nullptr);
  top->SetActive(false);
  auto parent = MakeActor("parent", top), child = MakeActor("child", parent);
  // The parent is enabled already, so asking again must not bring its enabled hook forward. The
  // child is switched off before its turn: it is created but not enabled.
  scripts["parent created"] = [&] {
    parent->Get<Actor>()->SetEnabled(true);
    child->Get<Actor>()->SetEnabled(false);
  };
  top->SetActive(true);
  EXPECT_EQ(told, (Told{"parent created", "done", "parent enabled", "child created"}));
}

TEST(Lifecycles, TheSameParentAgainChangesNoOrder) {
  auto parent = NewObject("parent", nullptr);
  auto first = NewObject("first", parent), second = NewObject("second", parent);
  // Must not put first behind second, as a move to a new parent would.
  first->SetParent(parent);
  EXPECT_EQ(first->SiblingIndex(), 0);
  EXPECT_EQ(second->SiblingIndex(), 1);
}

TEST(Lifecycles, WhatEndsIsNotShownAgain) {
  auto parent = MakeActor("parent"), child = MakeActor("child", parent);
  auto blink = [](Ref<SceneObject> object) { object->SetActive(false), object->SetActive(true); };
  auto end = [](Ref<Thing> thing) {
    told.clear();
    Destroy(thing);
    Engine::Step(2);
    return told;
  };
  // Switching the parent off and on must not wake the child that is just ending.
  scripts["child destroyed"] = [&] { blink(parent); };
  EXPECT_EQ(end(child), (Told{"child disabled", "child destroyed", "parent disabled", "parent enabled", "done"}));
  // Only the component ends here, not its object, so the object may blink but the ended actor
  // hears nothing of it.
  scripts["parent destroyed"] = [&] { blink(parent); };
  EXPECT_EQ(end(parent->Get<Actor>()), (Told{"parent disabled", "parent destroyed", "done"}));
  parent->Add<Actor>();
  // Here the blink comes during the disabling itself, and there must be no second enabled hook.
  scripts["parent disabled"] = [&] { blink(parent); };
  EXPECT_EQ(end(parent), (Told{"parent disabled", "done", "parent destroyed"}));
}

TEST(Lifecycles, HooksOfADestroyedParentMaySaveItsChildren) {
  auto parent = MakeActor("parent"), saved = MakeActor("saved", parent), late = MakeActor("late", parent);
  // All are disabled before the first destroyed hook runs. saved has not had its own yet, so it
  // can still leave, and is enabled again outside. late tries it from its own destroyed hook, when
  // it is too late.
  scripts["parent destroyed"] = [&] { saved->SetParent(nullptr); };
  scripts["late destroyed"] = [&] { late->SetParent(nullptr); };
  ExpectLog("\"late\" is being destroyed and cannot move");
  told.clear();
  Destroy(parent);
  Engine::Step();
  EXPECT_EQ(told, (Told{"parent disabled", "saved disabled", "late disabled", "parent destroyed", "saved enabled",
                        "done", "late destroyed"}));
  EXPECT_TRUE(saved);
  EXPECT_FALSE(late);
}

TEST(Lifecycles, MovingOutOfADestroyedParentSavesAllButTheDestroyed) {
  auto parent = NewObject("parent", nullptr), saved = NewObject("saved", parent), doomed = NewObject("doomed", parent);
  auto ball = saved->Add<BoxCollider>(), wall = NewObject("wall", nullptr)->Add<BoxCollider>();
  ball->isTrigger = true, ball->size = wall->size = {1, 1};
  saved->Add<Body2D>()->type = BodyType::Kinematic;
  Destroy(parent);
  Destroy(doomed);
  // Both leave before the step that ends the parent. saved escapes, but doomed was destroyed by
  // itself and takes its end along.
  saved->SetParent(nullptr), doomed->SetParent(nullptr);
  Engine::Step(2);
  // Nothing has moved the two boxes apart, so a touch shows that the saved object still takes part
  // in the physics.
  EXPECT_TRUE(ball->IsTouching(wall));
  EXPECT_FALSE(doomed);
}

TEST(Lifecycles, ParentsEndBeforeWhatMovesBelowThem) {
  auto top = NewObject("top", nullptr);
  auto first = MakeActor("first", top), second = MakeActor("second", top), third = MakeActor("third", top);
  // second now lies below third, so third has to end first. The log proves it: when second's hook
  // tries to move third, third is already being destroyed. In the old order third would have got
  // away.
  scripts["first destroyed"] = [&] { second->SetParent(third); };
  scripts["second destroyed"] = [&] { third->SetParent(nullptr); };
  ExpectLog("\"third\" is being destroyed and cannot move");
  Destroy(top);
  Engine::Step();
  EXPECT_FALSE(second || third);
}

class Ticker : public Component {
 public:
  void OnCreated() override {
    // Removes itself and adds a sibling in one hook, which shifts the places of the components on
    // the object.
    if (std::exchange(addsAnother, false)) Destroy(this), object->Add<Ticker>();
  }
  void OnFrame() override {
    ++frames;
    if (blinks) blinks->SetEnabled(false), blinks->SetEnabled(true);
  }
  int frames = 0;
  Ref<Ticker> blinks;
  bool addsAnother = false;

  COMPONENT(Ticker, Component)
};
FIELDS(Ticker, addsAnother)

TEST(Lifecycles, SwitchingOffAndOnAgainCostsNoFrame) {
  auto first = NewObject("first", nullptr)->Add<Ticker>(), second = NewObject("second", nullptr)->Add<Ticker>();
  // Each switches the other off and on in the middle of a frame. Neither may lose its call for
  // that frame or get a second one, whichever comes first.
  first->blinks = second, second->blinks = first;
  Engine::Step(10);
  EXPECT_EQ(first->frames, 10);
  EXPECT_EQ(second->frames, 10);
}

TEST(Lifecycles, ACopiedComponentIsFoundWhateverItsHooksDo) {
  auto object = NewObject("object", nullptr);
  // Set after Add, when the created hook of this ticker is already over, so only its copy will act
  // on the flag.
  object->Add<Ticker>()->addsAnother = true;
  auto source = object->Add<Ticker>();
  // source is the second ticker. In the copy the first one destroys itself and adds a third, so
  // the copy of source moves up to place 0 and could not be found by its old place.
  auto copy = Copy(source, nullptr);
  EXPECT_EQ(copy, copy->object->GetAll<Ticker>()[0]);
}

class Title : public Component {
 public:
  void OnStarted() override { isReady = true; }
  // Once true it stays true, so a single drawing before the started hook is remembered.
  void OnBeforeDraw(DrawState&) override { wasSeenUnready |= !isReady; }
  bool isReady = false, wasSeenUnready = false;

  COMPONENT(Title, Component)
};
FIELDS(Title)

struct Sweeper : Shared {
  Ref<SceneObject> swept;
  ~Sweeper() override { Destroy(swept); }
};

TEST(Lifecycles, WhatEndsMayDestroyWhatItLeavesBehind) {
  auto sweeper = New<Sweeper>();
  auto swept = sweeper->swept = NewObject("swept", nullptr);
  // The exchange empties the test's own reference, which would otherwise keep the sweeper's
  // destructor from running. That destructor then calls Destroy for another object.
  Destroy(std::exchange(sweeper, nullptr));
  Engine::Step(2);
  EXPECT_TRUE(swept.WasDestroyed());
}

TEST(Lifecycles, WhatEndingObjectsMakeStartsBeforeItIsDrawn) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  Ref<Title> next;
  scripts["popup destroyed"] = [&] { next = NewObject("next", canvas)->Add<Title>(); };
  Destroy(MakeActor("popup", canvas));
  // Without drawing, OnBeforeDraw would not be called and the last check would prove nothing.
  Engine::draws = true;
  Engine::Step(2);
  EXPECT_TRUE(next->isReady);
  EXPECT_FALSE(next->wasSeenUnready);
}

// A world beside it stands still, too; what lies elsewhere goes on.
TEST(Lifecycles, WhatSleepsGoesOnWhereItWas) {
  auto NewPart = [](Ref<SceneObject> parent) {
    auto part = MakeActor("part", parent);
    part->Add<PhysicsSpace2D>(), part->Add<Body2D>(), part->Add<CircleCollider>();
    return part;
  };
  auto top = NewObject("top", nullptr), elsewhere = NewObject("elsewhere", nullptr);
  auto part = NewPart(top), world = NewPart(nullptr), leaf = NewObject("leaf", top);
  leaf->Add<PhysicsSpace2D>(), leaf->Add<Body2D>();  // falls past everything
  // world has no parent in common with part; this link alone makes it sleep along.
  world->sleepsWith = part;
  int calls = 0, rounds = 0;
  // The calls and the routine are tied to the sleeping tree in different ways: by object, by
  // component and by being active. All have to stop and go on together.
  LaterScaled(part, 1, [&] { ++calls; });
  Later(part->Get<Actor>(), 1, [&] { ++calls; });
  auto count = [](Ref<SceneObject>, int* rounds) -> Routine {
    for (;; ++*rounds) co_await Seconds{1};
  };
  Routines::Start(count(part, &rounds), part, Bind::Active);
  Tweens::MoveAnchoredAxis(elsewhere, Axis::X, 100, 2)->SetEase(Ease::Linear);
  Tweens::Scale(part, 3, 2)->SetEase(Ease::Linear);
  Engine::Run(0.5f);
  told.clear();
  auto place = part->WorldPosition(), worldPlace = world->WorldPosition(), leafPlace = leaf->WorldPosition();
  EXPECT_LT(place.y, 0);

  top->SetAsleep(true);
  Engine::Run(5);
  EXPECT_TRUE(world->IsAsleep());
  EXPECT_FALSE(elsewhere->IsAsleep());
  EXPECT_EQ(part->WorldPosition(), place);
  EXPECT_EQ(world->WorldPosition(), worldPlace);
  EXPECT_EQ(leaf->WorldPosition(), leafPlace);
  // Half a second of two on the way from 1 to 3 is 1.5, and the five seconds asleep add nothing.
  EXPECT_NEAR(part->localScale.x, 1.5f, 0.05f);
  EXPECT_FLOAT_EQ(elsewhere->anchoredPosition.x, 100);
  EXPECT_EQ(calls + rounds, 0);

  top->SetAsleep(false);
  // 0.5 + 0.4 seconds awake are still short of the one second asked for; the next 0.2 pass it, so
  // both calls and one round follow.
  Engine::Run(0.4f);
  EXPECT_EQ(calls + rounds, 0);
  Engine::Run(0.2f);
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(rounds, 1);
  EXPECT_LT(part->WorldPosition().y, place.y);
  // Sleeping is not switching off: neither falling asleep nor waking calls a hook.
  EXPECT_TRUE(told.empty());
}

}  // namespace
