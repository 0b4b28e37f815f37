/*
 * Plays named clips on track 1 of a skeleton, taken from the same object when none is set.
 */
#include "game/levels/framework/toolkit/LevelCharacter.hpp"

FIELDS(LevelCharacter, skeleton, idle, success, successLoops, SetIdle, SetSuccess)

void LevelCharacter::OnValidate() {
  if (!skeleton) skeleton = object->Get<Skeleton>();
}

void LevelCharacter::Play(const std::string& clip, bool loop) {
  constexpr int Track = 1;
  if (skeleton) skeleton->SetAnimation(Track, clip, loop);
}
