/*
 * Runs each piece of work on a detached thread of its own.
 */
#include "engine/time/Tasks.hpp"

#include <thread>

namespace engine {

void Worker::Begin(std::function<void()> work) { std::thread(std::move(work)).detach(); }

}  // namespace engine
