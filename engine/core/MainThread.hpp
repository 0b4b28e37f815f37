#pragma once
#include <functional>

namespace engine {

// Runs an action of any thread on the main one, at the start of the next frame, in order of arrival.
namespace MainThread {
void Post(std::function<void()> action);
bool IsCurrent();
// Also runs what the drained actions post.
void Drain();
}  // namespace MainThread

}  // namespace engine
