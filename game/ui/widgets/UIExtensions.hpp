#pragma once
#include "engine/draw/Colored.hpp"
#include "engine/scene/Component.hpp"

namespace Core::UI {

namespace UIExtensions {
// Grows and falls back to where it began.
Routine ScalePulse(Ref<SceneObject> place, Vector3 startScale, float duration, float pulse);
// For a moment nothing there takes a touch: what a hasty finger taps first was meant for what lay there before. Gives
// the lock, which covers the place and goes by itself.
Ref<SceneObject> Shield(Ref<SceneObject> place, float seconds = 0.6f);
}  // namespace UIExtensions

// From what is shown to fully there, or gone, in game time.
namespace UIRoutineExtensions {
Routine ScaleIn(Ref<SceneObject> place, float duration);
Routine ScaleOut(Ref<SceneObject> place, float duration);
Routine FadeIn(Ref<Colored> image, float duration);
Routine FadeOut(Ref<Colored> image, float duration);
inline Handle Start(Routine routine) { return Routines::Start(std::move(routine)); }
inline void Stop(const Handle& handle) { handle.Stop(); }
}  // namespace UIRoutineExtensions

}  // namespace Core::UI
