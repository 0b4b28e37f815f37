#pragma once
#include <gtest/gtest.h>

#include <string>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/draw/Painter.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/time/Time.hpp"

// A test fails when anything logs a warning, an error or a fault that it did not expect. Expected ones must come.
void ExpectLog(const std::string& part);
// These may come or not.
void AllowLog(const std::string& part);
void WatchLog();  // for the program's start

// The variable SEED, with which a failure shows itself again and other games of chance are played, or this one.
uint64_t WantedSeed(uint64_t otherwise);

// A folder that this process alone uses and that is removed at its end.
const std::string& TemporaryFolder();

// One level alone, by its folder's name.
inline Ref<SceneObject> ShowLevel(const std::string& level) { return Engine::Show("Levels/" + level + "/Level"); }

// Keeps the phone's picture in the folder that the variable PICTURES names, to be looked at.
void SavePicture(const std::string& name);
void SavePicture(const std::string& name, RenderTexture& picture);
