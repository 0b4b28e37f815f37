/*
 * Measures the heap: an idle screen must not allocate while it runs, and levels that come and go
 * must not leave memory behind. The first test counts the calls of a replaced global operator new,
 * the second asks glibc for the bytes in use. Both build their level with MakeLevel, and both warm
 * up before the first reading, so that what is made only once does not count.
 */
#include <malloc.h>

#include <cstdlib>
#include <new>

#include "engine/animation/Animator.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

// The sanitisers bring their own allocator.
#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)
namespace {
size_t allocations = 0;
}
// Pairs with std::free below. The counter sees what is allocated through new, not direct calls of
// malloc.
void* operator new(size_t size) {
  ++allocations;
  if (auto memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

// One of everything that a level has.
Ref<SceneObject> MakeLevel() {
  auto level = Copy(Assets::Load<SceneObject>("Scenes/List"), nullptr);
  auto rows = level->Child("Window/Rows");
  for (int i = 0; i < 10; ++i) {
    auto row = Copy(Assets::Load<SceneObject>("Templates/Row"), rows);
    auto text = NewObject("text", row)->Add<RichText>();
    text->object->SetSize({600, 100});
    // Too long for the string's in-place storage, so a copy made in a frame would be counted.
    text->text = "A text that is longer than what fits into a short one " + std::to_string(i % 3);
    if (i % 2) text->object->Add<SizeFitter>();
  }
  auto world = NewObject("world", level);
  world->Add<PhysicsSpace2D>();
  auto camera = NewObject("camera", world)->Add<Camera>();
  camera->target = New<RenderTexture>(64, 64);
  auto body = NewObject("body", world);
  body->Add<BoxCollider>()->isTrigger = true;
  body->Add<Body2D>()->type = BodyType::Kinematic;
  body->Add<SpriteRenderer>()->sprite = Assets::Load<Sprite>("Pictures/Badge");
  NewObject("wall", world)->Add<BoxCollider>();
  return level;
}

TEST(Memory, AnIdleScreenAllocatesNothing) {
  Assets::AddRoot("tests/assets");
  auto level = MakeLevel();
  Copy(Assets::Load<SceneObject>("Scenes/Figure"), nullptr);
  auto states = New<AnimatorStates>();
  states->states = {
      {.name = "Turn", .length = 0.5f, .loop = true, .fields = {{"", "LocalAngles.z", {{0, 0}, {0.5f, 9}}}}}};
  auto turning = NewObject("turning", level);
  turning->Add<Animator>()->states = states;
  Sequence::Make(turning)
      ->Append(Tweens::Scale(turning, 2, 0.1f))
      ->AppendInterval(0.1f)
      ->SetLoops(-1)
      ->OnUpdate([turning] {});
  Engine::draws = true;
  // Warms up for 20 frames. The next 20 cross the end of the half-second state and of the
  // 0.2-second sequence, so starting over must not allocate either.
  Engine::Step(20);
  size_t before = allocations;
  Engine::Step(20);
  EXPECT_EQ(allocations, before);
}

TEST(Memory, LevelsLeaveItWhereItWas) {
  Assets::AddRoot("tests/assets");
  auto play = [](int levels) {
    for (int i = 0; i < levels; ++i) {
      auto level = MakeLevel();
      Tweens::Move(level, {1, 1}, 0.01f);
      Engine::Step(3);
      Destroy(level);
      Engine::Step();
    }
    malloc_trim(0);
    return mallinfo2().uordblks;
  };
  size_t before = play(50), after = play(1000);
  // 1000 further levels may add less than 20000 bytes, under 20 bytes each, so even one small
  // block left per level fails.
  EXPECT_LT(after, before + 20000);
}

}  // namespace
#endif
