/*
 * Plays tweens, sequences, transitions, animators, skeletons and films frame by frame and checks
 * where objects stand and which callbacks were heard, often gathered as letters in a string. A
 * frame lasts 1/60 second, and the frame in which a tween is begun counts as its first, so 0.1
 * second is over after five steps. Much here turns on calls that change their own caller: a
 * callback restarts, completes, kills or rewrites what is just running. Some skeleton tests and
 * the film test read back pixels of what was drawn.
 */
#include "engine/animation/Animator.hpp"
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/animation/VideoPlayer.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/sound/Sounds.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

TEST(Tweens, EqualWaitsEndTogether) {
  auto object = NewObject("o", nullptr);
  float seenByRoutine = -1;
  // The object comes as a parameter and so is copied into the coroutine's frame, where it stays
  // across the wait.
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
  // 0.5 second is 30 frames. The tween must have set its last value before the routine wakes, or
  // the routine would see less than 10.
  EXPECT_EQ(object->LocalPosition().x, 10);
  EXPECT_EQ(seenByRoutine, 10);
}

TEST(Tweens, LoopsRestartsAndKills) {
  auto object = NewObject("o", nullptr);
  std::string told;
  auto tween =
      Tweens::MoveLocal(object, {8, 0}, 0.1f)->SetEase(Ease::Linear)->SetLoops(2, LoopKind::BackAndForth)->Keep();
  tween->OnStart([&] { told += "s"; })->OnComplete([&] { told += "c"; })->OnRewind([&] { told += "r"; });
  Engine::Step(5);
  EXPECT_NEAR(object->LocalPosition().x, 8, 0.01);
  Engine::Step(6);
  EXPECT_EQ(object->LocalPosition().x, 0);
  EXPECT_EQ(told, "sc");
  // Possible after the end because of Keep. Restart tells a rewind and then a new start; the kill
  // ends the tween without a completion.
  tween->Restart();
  Engine::Step(3);
  EXPECT_EQ(told, "scrs");
  tween->Kill();
  Engine::Step(30);
  EXPECT_EQ(told, "scrs");
  EXPECT_FALSE(tween->IsActive());

  auto steps = Tweens::MoveLocal(object, {1, 0}, 0.1f)->SetEase(Ease::Linear)->SetLoops(3, LoopKind::Incremental);
  // The kill left the object midway. The start value is read only when the tween first runs, so
  // this reset still counts, and three rounds of +1 end at 3.
  object->SetLocalPosition({});
  Engine::Step(18);
  EXPECT_NEAR(object->LocalPosition().x, 3, 1e-4);

  Tweens::Rotate(object, {0, 0, -90}, 0.1f)->OnUpdate([&] {
    // Turning to -90 goes from 0 down through 359 to 270, as angles are read between 0 and 360.
    // Going the long way round would fail here.
    EXPECT_TRUE(object->LocalAngles().z >= 270 || object->LocalAngles().z == 0);
  });
  Engine::Step(7);
  EXPECT_EQ(object->LocalAngles().z, 270);
  Tweens::MoveLocal(object, {50, 0}, 1)->OnComplete([&] { told += "never"; });
  auto held = std::make_shared<int>();
  Tweens::MoveLocal(object, {50, 0}, 1)->OnComplete([held] {})->Pause();
  Destroy(object);
  Engine::Run(2);
  EXPECT_EQ(told, "scrs");
  // The paused tween is dropped with its object too, and its callback with it: only the test's own
  // pointer remains.
  EXPECT_EQ(held.use_count(), 1);
}

TEST(Tweens, SequencesKeepTheTime) {
  auto object = NewObject("o", nullptr);
  std::string told;
  auto sequence = Sequence::Make(object);
  // The time line: the move until 0.1, "a" at 0.1, a pause until 0.15, the way back until 0.25.
  // The scale runs beside the first move, and "i" is inserted at 0.02. After 2 + 9 steps 0.2
  // second has passed, half of the way back, hence 3.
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
  // Begins while the punch has moved the object, yet must return to 5 and not to the place where
  // it found the object.
  Tweens::ShakePosition(object, {10, 10, 0}, 1);
  Engine::Run(0.7f);
  EXPECT_NE(object->LocalPosition().x, 5);
  Engine::Run(0.4f);
  EXPECT_EQ(Vector2(object->LocalPosition()), (Vector2{5, 5}));
}

TEST(Tweens, EndExactly) {
  auto object = NewObject("o", nullptr);
  object->SetLocalAngles({0, 0, 33.3f});
  Tweens::Rotate(object, {0, 0, 350.1f}, 0.1f)->SetEase(Ease::InBack);
  auto image = object->Add<Image>();
  Tweens::Field(image, &Image::fillAmount, 0.3f, 0.1f)->SetEase(Ease::InSine);
  int coins = 0, ended = 0;
  // 123456789 has no exact float; the nearest is 123456792. The end value must therefore be set as
  // given and not pass through a float.
  Tweens::Value(
      object, [&] { return coins; }, [&](int value) { coins = value; }, 123456789, 0.1f);
  Tweens::Fade(image, 0, 0)->OnComplete([&] { ++ended; });
  Engine::Step();
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(image->color, (Color{1, 1, 1, 0}));
  Engine::Step(6);
  EXPECT_EQ(object->LocalAngles().z, 350.1f);
  EXPECT_EQ(image->fillAmount, 0.3f);
  EXPECT_EQ(coins, 123456789);
  // What it changes is taken away alone.
  Tweens::Tint(image, {}, 1)->OnComplete([&] { ++ended; });
  Destroy(image);
  Engine::Run(2);
  EXPECT_EQ(ended, 1);
}

TEST(Tweens, MayBeChangedByTheirOwnCalls) {
  auto object = NewObject("o", nullptr);
  int ends = 0, updates = 0;
  auto tween = Tweens::MoveLocal(object, {1, 0}, 0.05f)->Keep();
  // Each of the three runs takes three frames, the first of which passes without an update: 3 * 2
  // = 6.
  tween->OnUpdate([&] { ++updates; })->OnComplete([&] {
    if (++ends < 3) tween->Restart();
  });
  Engine::Step(20);
  EXPECT_EQ(ends, 3);
  EXPECT_EQ(updates, 6);  // once a frame, of which the one it was begun in counts

  auto hasty = Tweens::MoveLocal(object, {5, 0}, 1);
  hasty->OnUpdate([&] { hasty->Complete(); })->OnComplete([&] { ++ends; });
  Engine::Step();
  EXPECT_EQ(ends, 4);
  EXPECT_EQ(object->LocalPosition().x, 5);

  // Before the start value was read.
  auto skipped = Tweens::MoveLocal(object, {7, 0}, 1);
  skipped->OnStart([&] { skipped->Complete(); })->OnComplete([&] { ends = 0; });
  Engine::Step();
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(object->LocalPosition().x, 7);
  object->SetLocalPosition({5, 0});

  auto cancelled = Tweens::MoveLocal(object, {9, 0}, 1);
  cancelled->OnStart([&] { cancelled->Kill(); });
  // Shorter than a frame, and always a new one.
  std::function<void()> again = [&] { ++ends, Tweens::MoveLocal(object, {5, 0}, 0.001f)->OnComplete(again); };
  again();
  Engine::Step(3);
  EXPECT_LT(ends, 15);
  EXPECT_EQ(object->LocalPosition().x, 5);
}

TEST(Sequences, Repeat) {
  // A round takes 0.2 second, 12 frames, with "a" at 0, "b" at 0.1 and "c" at 0.15. With
  // BackAndForth the second round runs backwards and calls nothing, so only two sets of letters
  // are heard. With Incremental each round adds 10, which gives 30.
  struct {
    LoopKind kind;
    float afterOne, atEnd;
    const char* told;
  } cases[] = {{LoopKind::Restart, 0, 10, "abcabcabc"},
               {LoopKind::BackAndForth, 10, 10, "abcabc"},
               {LoopKind::Incremental, 10, 30, "abcabcabc"}};
  for (auto& [kind, afterOne, atEnd, told] : cases) {
    auto object = NewObject("o", nullptr);
    std::string heard;
    auto inner =
        Sequence::Make(object)->Append(Tweens::MoveLocal(object, {6, 0}, 0.1f))->AppendCallback([&] { heard += "b"; });
    Sequence::Make(object)
        ->AppendCallback([&] { heard += "a"; })
        ->Append(inner)
        ->Append(Tweens::MoveLocal(object, {10, 0}, 0.1f)->SetEase(Ease::Linear))
        ->InsertCallback(0.15f, [&] { heard += "c"; })
        ->SetLoops(3, kind);
    Engine::Step(11);
    EXPECT_NEAR(object->LocalPosition().x, afterOne, 1e-4);
    Engine::Step(12);
    Engine::Step(12);
    EXPECT_NEAR(object->LocalPosition().x, atEnd, 1e-4);
    EXPECT_EQ(heard, told);
  }
  int rounds = 0;
  auto owner = NewObject("owner", nullptr);
  // A round without length that repeats forever runs once a frame instead of looping endlessly
  // within one. The sixth round falls in the step in which the destroy takes effect.
  Sequence::Make(owner)->AppendCallback([&] { ++rounds; })->SetLoops(-1);
  Engine::Step(5);
  EXPECT_EQ(rounds, 5);
  Destroy(owner);
  Engine::Step(5);
  EXPECT_EQ(rounds, 6);
}

TEST(Sequences, AreRestartedAndStoppedFromWithin) {
  auto object = NewObject("o", nullptr), other = NewObject("other", nullptr);
  std::string told;
  auto sequence = Sequence::Make(object);
  sequence
      ->AppendCallback([&] {
        told += "a";
        // The restart happens inside the first callback, and the round it breaks off must not go
        // on to "b". At three letters the round may pass, which gives "aaab".
        if (told.size() < 3) sequence->Restart();
      })
      ->AppendCallback([&] { told += "b"; })
      ->AppendInterval(0.1f);
  Engine::Step(9);
  EXPECT_EQ(told, "aaab");

  // The rest of a sequence goes on without what was killed.
  Sequence::Make(object)->AppendInterval(0.05f)->Append(Tweens::MoveLocal(other, {6, 0}, 0.1f))->AppendCallback([&] {
    told += "c";
  });
  Engine::Step();
  // Takes the move out of a sequence that has not reached it yet; other stays at 0, and the
  // callback behind the move is still called.
  Tweens::KillAll(other);
  Engine::Step(12);
  EXPECT_EQ(other->LocalPosition().x, 0);
  EXPECT_EQ(told, "aaabc");
}

class Score : public Component {
 public:
  void Count(int by) { total += by; }
  void Mark() { ++marks; }
  int total = 0, marks = 0;
  COMPONENT(Score, Component)
};
FIELDS(Score, total, marks, Count, Mark)

// Acts as soon as it is shown.
class Waker : public Component {
 public:
  std::function<void()> act;
  void OnEnabled() override {
    if (act) act();
  }
  COMPONENT(Waker, Component)
};
FIELDS(Waker)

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
  // Overtakes the first move halfway. The position ends with the later one, but the first
  // transition still makes its call, the second in all.
  other->steps = {{.kind = StepKind::Move, .duration = 0.2f, .to = {-10, 0}}};
  other->Begin();
  Engine::Run(0.3f);
  EXPECT_EQ(object->anchoredPosition.x, -10);
  EXPECT_EQ(calls, 2);
}

TEST(Transitions, MayBeginAgainFromTheirOwnCalls) {
  auto object = NewObject("o", nullptr), other = NewObject("other", object);
  auto blink = object->Add<Transition>();
  int blinks = 0, calls = 0;
  blink->steps = {{.kind = StepKind::Fade, .duration = 0.1f}, {.kind = StepKind::Call}};
  blink->steps[1].call.Add(object, [&] { ++blinks, blink->Begin(); });
  // A call that waits is not replaced by the call of another one.
  auto late = other->Add<Transition>();
  late->steps = {{.kind = StepKind::Activate, .target = object},
                 {.kind = StepKind::Call, .target = object, .duration = 0.3f}};
  late->steps[1].call.Add(object, [&] { ++calls; });
  object->SetActive(false);
  Transitions::BeginSetBelow(object);
  EXPECT_TRUE(object->IsActive());
  Engine::Run(0.5f);
  // Half a second is 30 frames. Each blink begins in the frame in which the last one ended, so it
  // takes five more: 30 / 5 = 6.
  EXPECT_EQ(blinks, 6);
  EXPECT_EQ(calls, 1);
}

TEST(Transitions, MayBeRewrittenByWhatTheyActivate) {
  auto object = NewObject("o", nullptr), shown = NewObject("shown", object);
  auto transition = object->Add<Transition>();
  int calls = 0;
  shown->SetActive(false);
  // Runs in the middle of the step that activates shown and replaces the list in which that step
  // lies, so the old steps must not be read afterwards.
  shown->Add<Waker>()->act = [&] {
    transition->steps = List<TransitionStep>(2, {.kind = StepKind::Call, .duration = 1});
    for (auto& step : transition->steps) step.call.Add(object, [&] { ++calls; });
    transition->Begin();
  };
  transition->steps = {{.duration = 0.1f}, {.kind = StepKind::Activate, .target = shown}};
  transition->Begin();
  Engine::Run(0.5f);
  // The new calls wait 1 second each, one after the other: none has come after 0.5 second, both
  // have after 3.5.
  EXPECT_EQ(calls, 0);
  Engine::Run(3);
  EXPECT_EQ(calls, 2);
}

TEST(Transitions, AreHeardOnceUnlessSoundsAreOff) {
  auto object = NewObject("o", nullptr);
  auto vanish = object->Add<Transition>();
  auto clip = New<SoundClip>();
  clip->notes = {{.length = 0.3f, .from = 500}};
  clip->OnValidate();
  vanish->steps = {{.kind = StepKind::Sound, .sound = clip}, {.kind = StepKind::Hide}};
  auto loudest = [] {
    std::vector<float> stereo(4800);
    Sounds::Render(stereo);
    return *std::max_element(stereo.begin(), stereo.end());
  };
  Transition::playSounds = false;
  vanish->Begin();
  // Only the sound is left out; the step after it still runs and hides the object at once.
  EXPECT_FALSE(object->IsActive());
  EXPECT_EQ(loudest(), 0);
  Engine::Step(3);
  Transition::playSounds = true;
  vanish->Begin();
  float once = loudest();
  EXPECT_GT(once, 0.1f);
  Engine::Step();
  vanish->Begin();
  // The same sound begun again one frame later must not add to the first: both together may be
  // only 1% louder.
  EXPECT_LE(loudest(), once * 1.01f);
}

std::string hookCalls;
class Remember : public StateHook {
 public:
  void OnEnter(Animator&) override { hookCalls += "+"; }
  void OnFrame(Animator&, float time) override {
    // The time counts in lengths of the state, so 1 is its end.
    if (time >= 1) hookCalls += "1";
  }
  void OnExit(Animator&) override { hookCalls += "-"; }
  COMPONENT(Remember, StateHook)
};
FIELDS(Remember)

class MarkOrder : public Component {
 public:
  void First() { told += "f"; }
  void Last() { told += "l"; }
  std::string told;
  COMPONENT(MarkOrder, Component)
};
FIELDS(MarkOrder, First, Last)

float longest = 0;
class Rounds : public StateHook {
 public:
  void OnFrame(Animator&, float time) override { longest = time; }
  COMPONENT(Rounds, StateHook)
};
FIELDS(Rounds)

TEST(Animators, FollowTriggersAndCallTheLastMarkOnce) {
  auto states = New<AnimatorStates>();
  states->states = {{.name = "Idle", .next = {{.trigger = "open", .to = "Open"}}},
                    {.name = "Open",
                     .length = 0.1f,
                     .fields = {{"", "localScale", {{0, 0, 10, 10}, {0.1f, 1, 10, 10}}}},
                     .marks = {{0.1f, "Mark"}},
                     .hook = "Remember"}};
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
  // The mark lies on the very end of a state that does not loop and then stays there for more
  // frames. It is due once, and again only after a new Play.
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

TEST(Animators, KeepTheirOrder) {
  auto states = New<AnimatorStates>();
  states->states = {
      {.name = "Idle", .length = 0.1f, .loop = true, .marks = {{0.1f, "Last"}, {0.05f, "First"}}, .hook = "Rounds"},
      {.name = "Closed",
       .length = 0.05f,
       .fields = {{"", "localScale.x", {{0, 3}}}},
       .marks = {{0, "First"}, {0, "Missing"}}}};
  states->any = {{.trigger = "close", .to = "Closed"}};
  auto parent = NewObject("parent", nullptr);
  parent->SetActive(false);
  auto order = NewObject("o", parent)->Add<MarkOrder>();
  auto animator = order->object->Add<Animator>();
  animator->states = states;
  animator->Play("Closed");  // before it was ever shown
  parent->SetActive(true);
  EXPECT_EQ(animator->State(), "Closed");
  EXPECT_EQ(order->object->localScale.x, 3);
  // No frame has passed, so the marks of Closed at 0 were not called yet. Hiding and showing sets
  // the animator back to its first state.
  parent->SetActive(false);
  parent->SetActive(true);
  EXPECT_EQ(animator->State(), "Idle");
  Engine::Run(0.25f);
  // In 0.25 second the loop of 0.1 calls First at 0.05, 0.15 and 0.25 and Last at 0.1 and 0.2, by
  // time and not in the order written. Counted in lengths, 0.25 second is 2.5 rounds.
  EXPECT_EQ(order->told, "flflf");
  EXPECT_NEAR(longest, 2.5f, 0.01f);

  ExpectLog("no operation \"Missing\"");
  order->told.clear();
  for (int i = 0; i < 3; ++i) {
    animator->SetTrigger("close");
    Engine::Run(0.1f);
  }
  // Only the first trigger enters Closed; the same trigger does not start it again while it is the
  // current state.
  EXPECT_EQ(order->told, "f");
  // Switched off alone it stays where it is.
  animator->SetEnabled(false);
  animator->SetEnabled(true);
  EXPECT_EQ(animator->State(), "Closed");
}

class Exchange : public StateHook {
 public:
  void OnFrame(Animator& animator, float) override {
    // Replaces the states from which this hook is being called, so the animator must not go on
    // with the old ones afterwards.
    animator.states = New<AnimatorStates>();
    animator.states->states = {{.name = "Last"}};
    animator.Play("Last");
    ++exchanges;
  }
  int exchanges = 0;
  COMPONENT(Exchange, StateHook)
};
FIELDS(Exchange)

TEST(Animators, MayGetOtherStatesFromTheirHooks) {
  auto animator = NewObject("o", nullptr)->Add<Animator>();
  animator->states = New<AnimatorStates>();
  animator->states->states = {{.name = "First", .length = 1, .hook = "Exchange"}};
  Engine::Step(3);
  EXPECT_EQ(animator->State(), "Last");
}

TEST(Animators, AreDirectedByWhatTheyShow) {
  auto object = NewObject("o", nullptr);
  auto animator = object->Add<Animator>();
  animator->states = New<AnimatorStates>();
  animator->states->states = {
      {.name = "Open",
       .length = 1,
       .fields = {{"shown", "active", {{0, 0}, {0.05f, 1}}, true}, {"", "localScale", {{0, 2}}}}},
      {.name = "Wait", .length = 1, .fields = {{"", "localScale", {{0, 3}}}}}};
  // Open writes the field of shown first, which wakes this call, and its localScale after that.
  // The animator must then stop writing the fields of Open, or the scale would end as 2.
  NewObject("shown", object)->Add<Waker>()->act = [&] { animator->Play("Wait"); };
  Engine::Run(0.1f);
  EXPECT_EQ(animator->State(), "Wait");
  EXPECT_EQ(object->localScale.x, 3);
}

TEST(Skeletons, ShowWhatTheirTracksSay) {
  Assets::AddRoot("tests/assets");
  auto figure = Copy(Assets::Load<SceneObject>("Scenes/Figure"), nullptr)->Child("Canvas/Boy")->Get<Skeleton>();
  Engine::Run(0.5f);
  LookAt("figure-idle");
  auto entry = figure->SetAnimation(1, "wave", false);
  entry->SetFraction(0.5f);
  figure->timeScale = 0;
  Engine::Step(3);
  // At a timeScale of 0 the entry stays at half its length, which is 0.5 as wave lasts 1 second.
  EXPECT_EQ(entry->time, 0.5f);
  LookAt("figure-wave");
  figure->timeScale = 1;
  int ends = 0;
  entry->completed.Add(figure, [&] { ++ends; });
  Engine::Run(2);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(entry->IsComplete());
  ExpectLog("no animation \"fly\"");
  EXPECT_FALSE(figure->SetAnimation(1, "fly", false));
  EXPECT_EQ(figure->Entry(1), entry);
  // What a listener replaces is over, although it would end in the same frame.
  figure->SetAnimation(0, "wave", false)->completed.Add(figure, [&] { figure->SetAnimation(1, "wave", false); });
  figure->SetAnimation(1, "wave", false)->completed.Add(figure, [&] { ++ends; });
  Engine::Run(3);
  EXPECT_EQ(ends, 1);
  figure->Initialize();
  EXPECT_FALSE(figure->Entry(1));
}

TEST(Skeletons, LeaveOutWhatHasNoPicture) {
  auto skeleton = NewObject("figure", nullptr)->Add<Skeleton>();
  skeleton->data = New<SkeletonData>();
  skeleton->data->parts = {{.name = "lost", .sprite = Sprite::Create(nullptr, {0, 0, 99, 99}, {})}};
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  skeleton->DrawParts({}, {});
  Painter::End();
  auto screen = Painter::ScreenTexture();
  screen->ReadBack();
  EXPECT_EQ(screen->pixels[0], (Pixel{0, 0, 0, 255}));
}

// A face turns with its head, and moves as the shared clips say unless the figure says so itself.
TEST(Skeletons, HangTogetherAndShareTheirClips) {
  auto dot = Sprite::Create(DrawShapes(4, 4, {{.size = {8, 8}}}), {0, 0, 4, 4}, {0.5f, 0.5f});
  auto clips = New<SkeletonData>();
  clips->animations = {
      {"nod", 2, {{"head", {{.angle = 90}}}, {"eye", {{.at = {0, 10}}}}, {"lid", {{}}}, {"tail", {{.angle = 5}}}}}};
  auto data = New<SkeletonData>();
  data->clips = clips;
  // The eye is listed before the head it hangs on, so a parent may come later in the list. A part
  // that hangs on itself is reported.
  data->parts = {{.name = "eye", .parent = "head", .sprite = dot, .at = {50, 90}},
                 {.name = "head", .at = {50, 50}},
                 {.name = "lid", .sprite = dot, .at = {150, 50}, .isHidden = true},
                 {.name = "ring", .parent = "ring"}};
  ExpectLog("\"ring\" cannot hang on \"ring\"");
  data->OnValidate();
  ASSERT_EQ(data->animations.Count(), 1);
  EXPECT_EQ(data->animations[0].length, 2);
  EXPECT_EQ(data->animations[0].tracks.Count(), 3);  // it has no tail
  auto skeleton = NewObject("figure", nullptr)->Add<Skeleton>();
  skeleton->data = data;
  auto isSeenAt = [&](int x, int y) {
    Painter::Begin(nullptr, Color{0, 0, 0, 1});
    skeleton->DrawParts({}, {});
    Painter::End();
    auto screen = Painter::ScreenTexture();
    screen->ReadBack();
    return screen->pixels[static_cast<size_t>(x + y * screen->Width())].r > 200;
  };
  EXPECT_TRUE(isSeenAt(50, 90));
  EXPECT_FALSE(isSeenAt(150, 50));
  skeleton->SetAnimation(0, "nod", true);
  EXPECT_TRUE(isSeenAt(150, 50));
  // The eye lies 40 from the head along y. The clip moves it by 10 to 50, and the quarter turn of
  // the head swings that to the left: 50 - 50 = 0.
  EXPECT_TRUE(isSeenAt(0, 50) || isSeenAt(1, 50));
  data->animations = {{.name = "nod", .tracks = {{.part = "eye"}}}};
  data->OnValidate();
  // The figure's own nod replaces the shared track of the eye but not that of the head. The head
  // still turns, and the eye keeps its distance of 40: 50 - 40 = 10.
  EXPECT_TRUE(isSeenAt(10, 50));
}

TEST(Video, ShowsItsPicturesInTime) {
  auto screen = NewObject("canvas", nullptr);
  screen->Add<Canvas>();
  auto shown = NewObject("film", screen);
  shown->SetSize({100, 100});
  auto player = shown->Add<VideoPlayer>();
  player->Play();
  EXPECT_FALSE(player->IsPlaying()) << "there is no film";

  auto plain = [](uint8_t red) {
    auto texture = New<Texture>(1, 1);
    texture->pixels[0] = {red, 0, 0, 255};
    return Sprite::Create(texture, {0, 0, 1, 1}, {});
  };
  auto film = New<VideoClip>();
  film->width = film->height = 4, film->length = 1;
  // Two pictures share one second: the first is seen until 0.5, the second after it. The paused
  // second must not count, so 0.25 and 0.5 make about 0.75, the second picture.
  film->pictures = {plain(0), plain(255)};
  player->clip = film;
  player->Prepare();
  EXPECT_FALSE(player->IsPrepared());
  Engine::Step();
  EXPECT_TRUE(player->IsPrepared());

  auto red = [&] {
    // Drawing is on for this one step only, and each call lets one more frame pass.
    Engine::draws = true;
    Engine::Step();
    Engine::draws = false;
    player->target->ReadBack();
    return player->target->pixels[5].r;
  };
  player->Play();
  Engine::Run(0.25f);
  EXPECT_EQ(red(), 0);
  player->Pause();
  Engine::Run(1);
  EXPECT_EQ(red(), 0);
  player->Play();
  Engine::Run(0.5f);
  EXPECT_EQ(red(), 255);
  Engine::Run(1);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(red(), 255) << "the last picture stays";
  player->loop = true;
  player->Play();
  Engine::Run(1.25f);
  EXPECT_TRUE(player->IsPlaying());
  // 1.25 seconds of a looping film lie 0.25 into the second round, so the first picture is seen
  // again.
  EXPECT_EQ(red(), 0);
}

}  // namespace
