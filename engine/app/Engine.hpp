#pragma once
#include <cstdint>

#include "engine/core/Event.hpp"

namespace engine {

// The frame loop. A game is driven by Play; tests and tools drive frames themselves.
namespace Engine {

// Runs frames of exactly 1/60 s, one physics step each, without waiting for real time.
void Step(int frames = 1);
void Run(float seconds);

// One frame of the given real length.
void Frame(int64_t ticks);

inline Event<> frameBegan;

// Off: frames of stepped runs lay out but draw nothing.
inline bool draws = false;

}  // namespace Engine

// Runs an action of any thread on the main one, at the start of the next frame, in order of arrival.
namespace MainThread {
void Post(std::function<void()> action);
bool IsCurrent();
// Also runs what the drained actions post.
void Drain();
}  // namespace MainThread

}  // namespace engine
