#include "game/levels/framework/toolkit/TapAnswers.hpp"

#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/ui/widgets/ButtonSfxController.hpp"

namespace {

// No longer than until the level lets the figure do something else.
class StartledFigure : public Component, public PointerTarget {
 public:
  void OnPointerDown(PointerEvent& event) override {
    event.isPassedOn = true;
    auto figure = object->Get<Skeleton>();
    if (!figure || figure->Entry(AnswerTrack)) return;
    if (!object->GetUp<Button>()) Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));
    before = figure->Entry(0);
    auto start = figure->SetAnimation(AnswerTrack, StartledClip, false);
    if (start) start->completed.Add(this, [this] { CalmDown(); });
  }
  void OnFrame() override {
    if (auto figure = object->Get<Skeleton>(); figure && figure->Entry(AnswerTrack) && figure->Entry(0) != before)
      CalmDown();
  }

  static inline const std::string StartledClip = "surprised";

 private:
  void CalmDown() { object->Get<Skeleton>()->ClearTrack(AnswerTrack); }

  Ref<TrackEntry> before;

  COMPONENT(StartledFigure, Component)
};
FIELDS(StartledFigure)

void Click(const Ref<SceneObject>& object) {
  auto button = object->Get<Button>();
  if (button && button->IsEnabled() && button->interactable) button->click.RaiseGuarded();
}

// A Drag that is switched off moves nothing yet.
bool MayBeMoved(const SceneObject& object) {
  auto drag = object.GetUp<Drag>();
  return drag && drag->IsEnabled();
}

// Pulled, the button beside it does what it does when it is tapped. Two fingers on what they can pinch pull nothing.
class PulledButton : public Component, public PointerTarget {
 public:
  void OnBeginDrag(PointerEvent& event) override {
    event.isPassedOn = true;
    if (MayBeMoved(*object)) return;
    if (std::exchange(event.isScroll, true)) return;  // no second answer from what it lies on, or when the finger lifts
    if (!object->Get<PinchGesture>() || Touch::Fingers().Count() <= 1) Click(object);
  }

  COMPONENT(PulledButton, Component)
};
FIELDS(PulledButton)

// One of several that belong together: pulled to its partner, it picks both.
class PulledPick : public Component, public PointerTarget {
 public:
  std::function<bool(const Ref<SceneObject>&, bool)> mayPick;

  void OnBeginDrag(PointerEvent& event) override {
    farthest = 0;
    if (MayBeMoved(*object)) event.isScroll = true;  // it still lies under the finger in the end, and would be clicked
    else Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft"));  // it stays, so it's heard
  }
  void OnDrag(PointerEvent& event) override {
    event.isPassedOn = true;
    farthest = std::max(farthest, event.finger->Travel().Length());
  }
  void OnEndDrag(PointerEvent& event) override {
    bool isTap = MayBeMoved(*object) && farthest < Touch::SwipeDistance;  // fingers slip
    if (isTap) return Click(object);
    auto partner = PickAt(event.position);
    if (partner == this) return;  // a tap, too
    if (mayPick(object, partner != nullptr)) Click(object);
    if (partner) Click(partner->object);
  }

 private:
  Ref<PulledPick> PickAt(Vector2 point) const {
    bool hidesOthers = MayBeMoved(*object);
    for (auto& hit : HitTest(point))
      if (!hidesOthers || !hit->object->IsBelow(*object)) return hit->object->GetUp<PulledPick>();
    return nullptr;
  }

  float farthest = 0;  // from where it was taken; what is put back there was not tapped

  COMPONENT(PulledPick, Component)
};
FIELDS(PulledPick)

bool IsToldToLevel(const TransitionStep& step) {
  auto calls = step.call.Authored();
  return std::any_of(calls.begin(), calls.end(),
                     [](auto& call) { return call->target.template As<BaseCellManager>(); });
}

bool IsAboutClues(const std::string& operation) {
  return operation == "FindClue" || operation == "CompleteProof" || operation == "ShowClueText" ||
         operation.starts_with("Clue");
}

bool IsOption(const Button& button) {
  auto calls = button.click.Authored();
  return std::any_of(calls.begin(), calls.end(), [](auto& call) {
    auto& operation = call->operation->name;
    return operation == "OnOptionButtonClick" || operation.ends_with("Answer");
  });
}

// A tap on it moves something or finds a clue, and decides nothing.
bool IsPlaything(const Button& button) {
  auto calls = button.click.Authored();
  return !calls.empty() && std::all_of(calls.begin(), calls.end(), [](auto& call) {
    if (IsAboutClues(call->operation->name)) return true;
    auto answer = call->target.template As<Transition>();
    return answer && call->operation->name == "Begin" &&
           std::none_of(answer->steps.begin(), answer->steps.end(), IsToldToLevel);
  });
}

// Whoever is asked about may be tapped or brought to what it is about.
bool MeansTheSamePulled(const Button& button) {
  auto& object = *button.object;
  if (MayBeMoved(object) || object.GetUp<ScrollView>()) return false;
  if (object.Get<SwipeGesture>() || object.Get<TwistGesture>()) return false;
  return IsPlaything(button) || IsOption(button);
}

}  // namespace

void StartleFigures(Ref<SceneObject> level) {
  for (auto& figure : level->GetAllDown<Skeleton>(WithInactive)) {
    auto object = figure->object;
    bool isBusy = (object->Get<PointerTarget>() && !object->Get<Button>()) || object->Get<Drag>();
    if (!isBusy && figure->AnimationNames().Contains(StartledFigure::StartledClip)) object->Add<StartledFigure>();
  }
}

void LetTouchesThrough(Ref<SceneObject> level) {
  for (auto& picture : level->GetAllDown<Image>(WithInactive)) {
    bool isFelt = picture->blocksFingers;
    for (auto place = picture->object; !isFelt && place && place != level; place = place->Parent())
      isFelt = static_cast<bool>(place->Get<PointerTarget>());
    if (!isFelt && picture->alphaHitMinimum == 0) picture->alphaHitMinimum = 0.5f;
  }
}

void AnswerButtons(Ref<SceneObject> level) {
  for (auto& button : level->GetAllDown<Button>(WithInactive)) {
    if (MeansTheSamePulled(*button)) button->object->Add<PulledButton>();
    if (!button->object->Get<SoundSource>() && !button->object->Get<Core::UI::ButtonSfxController>())
      button->click.Add(button, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft")); });
  }
}

bool IsAlsoPulled(const SceneObject& button) { return static_cast<bool>(button.Get<PulledButton>()); }

void AnswerPairing(Ref<SceneObject> level, std::function<bool(const Ref<SceneObject>&, bool)> mayPick) {
  for (auto& button : level->GetAllDown<Button>(WithInactive)) {
    auto calls = button->click.Authored();
    if (std::any_of(calls.begin(), calls.end(), [](auto& call) { return call->target.template As<BaseCellManager>(); }))
      button->object->Add<PulledPick>()->mayPick = mayPick;
  }
}
