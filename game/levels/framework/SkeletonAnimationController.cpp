/*
 * Plays an object's skeleton animations by their number in the state list, with the state's sound
 * and event. OnValidate fills in missing references from the same object, OnCreated plays the
 * starting state if there is one, and level scripts can then ask for others.
 */
#include "game/levels/framework/SkeletonAnimationController.hpp"

RECORD(SkeletonAnimationState, name, loop, clip, began)
FIELDS(SkeletonAnimationController, _startingAnimationIndex, _skeletonGraphic, _source, _states, PlaySkeletonAnimation,
       FillStates)

void SkeletonAnimationController::OnValidate() {
  if (!_skeletonGraphic) _skeletonGraphic = object->Get<Skeleton>();
  bool hasClips = std::any_of(_states.begin(), _states.end(), [](auto& state) { return state.clip; });
  if (_source || !hasClips) return;
  // Looked for only when a state has a clip, so silent characters need no sound source.
  _source = object->Get<SoundSource>();
  if (!_source) LogOf(object).Error("The states have clips, but there is no sound source");
}

void SkeletonAnimationController::OnCreated() {
  // The default index of -1 is no state, so nothing plays at the start.
  if (HasState(_startingAnimationIndex)) PlaySkeletonAnimation(_startingAnimationIndex);
}

void SkeletonAnimationController::PlaySkeletonAnimation(int index) { PlaySkeletonAnimationAndReturnTrack(index); }

// Over what the skeleton plays by itself.
Ref<TrackEntry> SkeletonAnimationController::PlaySkeletonAnimationAndReturnTrack(int index) {
  constexpr int Track = 1;
  if (!HasState(index)) {
    LogOf(object).ErrorFormat("There is no animation state {0}", index);
    return nullptr;
  }
  auto& state = _states[index];
  LogOf(object).DebugFormat("Playing animation state {0}", index);
  if (state.clip && _source) _source->PlayOneShot(state.clip);
  else if (state.clip) LogOf(object).Error("The sound source is missing");
  LastTrack = _skeletonGraphic->SetAnimation(Track, state.name, state.loop);
  // Raised after LastTrack is set, so listeners can already use the new track.
  state.began.RaiseGuarded();
  return LastTrack;
}

void SkeletonAnimationController::FillStates() {
  // Drops what was set on the old states as well: loops, clips and listeners.
  _states.clear();
  for (auto& name : _skeletonGraphic->AnimationNames()) _states.Add({name, false, nullptr, {}});
}
