#include "game/levels/framework/toolkit/Onlooker.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Random.hpp"

FIELDS(Onlooker)

namespace {

constexpr int AnswerTrack = 1;

}  // namespace

void Onlooker::Cheer(const Ref<SceneObject>& level) {
  bool isHeard = false;
  for (auto& one : level->GetAllDown<Onlooker>()) {
    if (std::exchange(one->isGlad, true)) continue;
    one->Begin(one->Jump());
    if (!std::exchange(isHeard, true)) Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Happy"));
  }
}
void Onlooker::Sigh(const Ref<SceneObject>& level) {
  for (auto& one : level->GetAllDown<Onlooker>()) one->Begin(one->HangHead());
}

// As large as the figure is, standing on its own feet.
void Onlooker::OnCreated() {
  figure = object->Get<Skeleton>();
  Rect bounds = figure->Bounds();
  object->pivot = {-bounds.x / bounds.width, -bounds.y / bounds.height};
  object->SetSize({bounds.width, bounds.height});
}
void Onlooker::OnEnabled() { Begin(Chat()); }
void Onlooker::OnDisabled() {
  isGlad = false;
  figure->ClearTrack(AnswerTrack);
}

void Onlooker::Begin(Routine routine) {
  doing.Stop();
  doing = Start(std::move(routine));
}

Routine Onlooker::Chat() {
  constexpr float ShortestPause = 3, LongestPause = 11, ChatTime = 1.6f;
  for (;;) {
    co_await Seconds{Random::Real(ShortestPause, LongestPause)};
    figure->SetAnimation(AnswerTrack, "talk", true);
    co_await Seconds{ChatTime};
    figure->ClearTrack(AnswerTrack);
  }
}

// Not all at once, and joy lasts as long as the level is seen.
Routine Onlooker::Jump() {
  constexpr float LongestPause = 0.2f, Height = 70, JumpTime = 0.4f;
  constexpr int Jumps = 3;
  co_await Seconds{Random::Real(0, LongestPause)};
  figure->SetAnimation(AnswerTrack, "happy", true);
  for (int i = 0; i < Jumps; ++i) {
    Tweens::PunchPosition(object, {0, Height}, JumpTime, 1, 0);
    co_await Seconds{JumpTime};
  }
}

Routine Onlooker::HangHead() {
  constexpr float SorryTime = 2;
  figure->SetAnimation(AnswerTrack, "sad", true);
  co_await Seconds{SorryTime};
  figure->ClearTrack(AnswerTrack);
  doing = Start(Chat());
}
