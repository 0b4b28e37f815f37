#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.hpp"
#include "engine/scene/SceneObject.hpp"

namespace engine {

// What a game does at the three points of its start, each once and in order. A fault ends its own row alone.
struct StartUp {
  struct Row {
    const char* name;
    std::function<void()> run;
  };
  std::vector<Row> earliest;     // clocks, log, preferences and configurations work; there are no objects yet
  std::vector<Row> beforeScene;  // objects made here are kept across scenes
  std::vector<Row> afterScene;   // the first scene's objects are created and enabled, not started
};

// The frame loop. A game is driven by Play; tests and tools drive frames themselves.
namespace Engine {

// Runs the table and brings up scene 0, or one template alone in its place.
void Start(const StartUp& table, const std::string& alone = {});
// Brings up a level, screen or scene by itself, on a canvas unless it has its own. None if it cannot be read.
Ref<SceneObject> Show(const std::string& path);
// Until the player leaves: frames in real time, in the open window.
void Play();
// Tells everyone, destroys the scenes and writes what is stored.
void Quit();

// Runs frames of exactly 1/60 s, one physics step each, without waiting for real time.
void Step(int frames = 1);
void Run(float seconds);

// One frame of the given real length.
void Frame(int64_t ticks);

inline Event<> frameBegan;
inline Event<> frameEnded;  // it is drawn, too

// Off: frames of stepped runs lay out but draw nothing.
inline bool draws = false;

}  // namespace Engine

}  // namespace engine
