#pragma once
#include "engine/animation/Skeleton.hpp"
#include "engine/sound/SoundSource.hpp"

// One of a character's animations, with its sound.
struct SkeletonAnimationState {
  std::string name;
  bool loop = false;
  Ref<SoundClip> clip;
  Event<> began;  // what else happens when it begins
};

// Level scripts play a character's animations by number.
class SkeletonAnimationController : public Component {
 public:
  Ref<TrackEntry> LastTrack;

  void PlaySkeletonAnimation(int index);
  // None for a number that the character does not have.
  Ref<TrackEntry> PlaySkeletonAnimationAndReturnTrack(int index);
  // One state for each of the character's animations, in their order.
  void FillStates();

  void OnValidate() override;
  void OnCreated() override;

 private:
  bool HasState(int index) const { return index >= 0 && index < _states.Count(); }

  int _startingAnimationIndex = -1;
  Ref<Skeleton> _skeletonGraphic;
  Ref<SoundSource> _source;
  List<SkeletonAnimationState> _states{{"00_IDLE", true, nullptr, {}}, {"01_MECHANIC", false, nullptr, {}}};

  COMPONENT(SkeletonAnimationController, Component)
};
