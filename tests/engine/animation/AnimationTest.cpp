#include "engine/animation/Animator.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "tests/support/Test.hpp"

namespace {

TEST(Tweens, EqualWaitsEndTogether) {
  auto object = NewObject("o", nullptr);
  float seenByRoutine = -1;
  auto wait = [](Ref<SceneObject> object, float* seen) -> Routine {
    co_await Seconds{0.5f};
    *seen = object->LocalPosition().x;
  };
  Tweens::MoveLocal(object, {10, 0}, 0.5f);
  Routines::Start(wait(object, &seenByRoutine));
  Engine::Step(28);
  EXPECT_LT(object->LocalPosition().x, 10);
  EXPECT_EQ(seenByRoutine, -1);
  Engine::Step(2);
  EXPECT_EQ(object->LocalPosition().x, 10);
  EXPECT_EQ(seenByRoutine, 10);
}

TEST(Tweens, LoopsRestartsAndKills) {
  auto object = NewObject("o", nullptr);
  std::string told;
  auto tween = Tweens::MoveLocal(object, {8, 0}, 0.1f)->SetEase(Ease::Linear)->SetLoops(2, LoopKind::BackAndForth)->Keep();
  tween->OnStart([&] { told += "s"; })->OnComplete([&] { told += "c"; })->OnRewind([&] { told += "r"; });
  Engine::Step(5);
  EXPECT_NEAR(object->LocalPosition().x, 8, 0.01);
  Engine::Step(6);
  EXPECT_EQ(object->LocalPosition().x, 0);
  EXPECT_EQ(told, "sc");
  tween->Restart();
  Engine::Step(3);
  EXPECT_EQ(told, "scrs");
  tween->Kill();
  Engine::Step(30);
  EXPECT_EQ(told, "scrs");
  EXPECT_FALSE(tween->IsActive());

  auto steps = Tweens::MoveLocal(object, {1, 0}, 0.1f)->SetEase(Ease::Linear)->SetLoops(3, LoopKind::Incremental);
  object->SetLocalPosition({});
  Engine::Step(18);
  EXPECT_NEAR(object->LocalPosition().x, 3, 1e-4);

  Tweens::Rotate(object, {0, 0, -90}, 0.1f)->OnUpdate([&] { EXPECT_TRUE(object->LocalAngles().z >= 270 || object->LocalAngles().z == 0); });
  Engine::Step(7);
  EXPECT_EQ(object->LocalAngles().z, 270);
  Tweens::MoveLocal(object, {50, 0}, 1)->OnComplete([&] { told += "never"; });
  Destroy(object);
  Engine::Run(2);
  EXPECT_EQ(told, "scrs");
}

TEST(Tweens, SequencesKeepTheTime) {
  auto object = NewObject("o", nullptr);
  std::string told;
  auto sequence = Sequence::Make();
  sequence->Append(Tweens::MoveLocal(object, {6, 0}, 0.1f)->SetEase(Ease::Linear))
      ->Join(Tweens::Scale(object, 2, 0.05f))
      ->AppendCallback([&] { told += "a" + std::to_string(static_cast<int>(object->LocalPosition().x)); })
      ->AppendInterval(0.05f)
      ->Append(Tweens::MoveLocal(object, {0, 0}, 0.1f)->SetEase(Ease::Linear))
      ->InsertCallback(0.02f, [&] { told += "i"; });
  sequence->OnComplete([&] { told += "!"; });
  Engine::Step(2);
  EXPECT_EQ(object->localScale.x, 2);
  Engine::Step(9);
  EXPECT_EQ(told, "ia6");
  EXPECT_NEAR(object->LocalPosition().x, 3, 0.01);
  Engine::Step(3);
  EXPECT_EQ(told, "ia6!");
  EXPECT_EQ(object->LocalPosition().x, 0);
}

TEST(Tweens, SwingsEndWhereTheyBegan) {
  auto object = NewObject("o", nullptr);
  object->SetLocalPosition({5, 5});
  Tweens::PunchPosition(object, {100, 0}, 0.5f, 2);
  Engine::Step(4);
  EXPECT_NE(object->LocalPosition().x, 5);
  Tweens::ShakePosition(object, {10, 10, 0}, 0.2f);
  EXPECT_EQ(object->LocalPosition().x, 5);
  Engine::Run(0.6f);
  EXPECT_EQ(Vector2(object->LocalPosition()), (Vector2{5, 5}));
}

class Score : public Component {
 public:
  void Count(int by) { total += by; }
  void Mark() { ++marks; }
  int total = 0, marks = 0;
  COMPONENT(Score, Component)
};
FIELDS(Score, total, marks, Count, Mark)

TEST(Transitions, RunInOrderAndBeginOnce) {
  auto object = NewObject("o", nullptr);
  auto transition = object->Add<Transition>();
  int calls = 0;
  transition->steps = {{.kind = StepKind::Move, .duration = 0.1f, .to = {30, 0}},
                       {.kind = StepKind::Scale, .together = true, .to = {3, 3, 1}},
                       {.kind = StepKind::Call}};
  transition->steps[2].call.Add(object, [&] { ++calls; });
  for (int i = 0; i < 4; ++i) {
    Transitions::BeginSet(object);  // a level that is solved tells it every frame
    EXPECT_EQ(object->localScale.x, 3);
    Engine::Step();
  }
  Engine::Step(3);
  EXPECT_EQ(object->anchoredPosition.x, 30);
  EXPECT_EQ(calls, 1);
  object->anchoredPosition = {};
  Transitions::BeginOnly(transition);
  Engine::Step(3);
  auto other = object->Add<Transition>();
  other->steps = {{.kind = StepKind::Move, .duration = 0.2f, .to = {-10, 0}}};
  other->Begin();
  Engine::Run(0.3f);
  EXPECT_EQ(object->anchoredPosition.x, -10);
  EXPECT_EQ(calls, 2);
}

std::string hookCalls;
class Remember : public StateHook {
 public:
  void OnEnter(Animator&) override { hookCalls += "+"; }
  void OnFrame(Animator&, float time) override { if (time >= 1) hookCalls += "1"; }
  void OnExit(Animator&) override { hookCalls += "-"; }
  COMPONENT(Remember, StateHook)
};
FIELDS(Remember)

TEST(Animators, FollowTriggersAndCallTheLastMarkOnce) {
  auto states = New<AnimatorStates>();
  states->states = {{.name = "Idle", .next = {{.trigger = "open", .to = "Open"}}},
                    {.name = "Open", .length = 0.1f, .fields = {{"", "localScale", {{0, 0, 10, 10}, {0.1f, 1, 10, 10}}}},
                     .marks = {{0.1f, "Mark"}}, .hook = "Remember"}};
  auto object = NewObject("o", nullptr);
  auto score = object->Add<Score>();
  auto animator = object->Add<Animator>();
  animator->states = states;
  object->SetActive(false);
  object->SetActive(true);
  animator->SetTrigger("open");
  Engine::Step();
  EXPECT_EQ(animator->State(), "Open");
  Engine::Step(3);
  EXPECT_NEAR(object->localScale.x, 0.5f, 1e-3);
  Engine::Step(10);
  EXPECT_EQ(object->localScale, (Vector3{1, 1, 1}));
  EXPECT_EQ(score->marks, 1);
  animator->Play("Open");
  Engine::Run(0.2f);
  EXPECT_EQ(score->marks, 2);
  object->SetActive(false);
  object->SetActive(true);
  EXPECT_EQ(animator->State(), "Idle");
  EXPECT_EQ(hookCalls.substr(0, 2), "+1");
  EXPECT_EQ(hookCalls.back(), '-');
  ExpectLog("no parameter \"shut\"");
  animator->SetTrigger("shut");
}

}  // namespace
