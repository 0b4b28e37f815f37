#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Json.hpp"

namespace engine {

// JSON files below assets/. A level is made of dozens, and to read them takes longer than all the rest: another thread
// does it before the level is made.
namespace ParsedFiles {

std::shared_ptr<const Json> Get(const std::string& file);
// Calls make on the main thread, perhaps frames later, with all read that the file at this path refers to.
void ReadAhead(const std::string& path, std::function<void()> make);

}  // namespace ParsedFiles

}  // namespace engine
