#include <gtest/gtest.h>

#include "engine/app/Engine.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/time/Time.hpp"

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

  int frames = 0, greeted = 0;
  Ref<Witness> friendly;
  Event<int> waved;

 private:
  void Tell(const std::string& what) { told.push_back(object->name + " " + what); }

  COMPONENT(Witness, Component)
};
FIELDS(Witness, greeted, friendly, waved, Greet)

using Told = std::vector<std::string>;

TEST(Objects, HooksRunInOrder) {
  auto parent = NewObject("parent", nullptr);
  parent->SetActive(false);
  auto child = NewObject("child", parent);
  parent->Add<Witness>();
  child->Add<Witness>();
  EXPECT_EQ(told, Told{});
  parent->SetActive(true);
  EXPECT_EQ(told, (Told{"parent created", "parent enabled", "child created", "child enabled"}));
  told.clear();
  Engine::Step(2);
  EXPECT_EQ(told, (Told{"parent started", "child started"}));
  EXPECT_EQ(parent->Get<Witness>()->frames, 2);
  told.clear();
  Ref<Witness> witness = child->Get<Witness>();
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
  bool finished = co_await Count(steps);
  steps->push_back(finished ? 100 : -1);
}

TEST(Routines, WaitForEachOther) {
  std::vector<int> steps;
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
  event.Raise(1);
  EXPECT_EQ(sum, 12);
}

}  // namespace
