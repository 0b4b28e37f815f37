#pragma once
#include <string>

#include "engine/core/List.hpp"

// What stand-ins keep between runs, in a folder of their own beside the game's data.
namespace StandInData {

std::string PathOf(const std::string& name);
// A JSON object of single values, each as text. Empty if there is no such file.
OrderedMap<std::string, std::string> ReadTexts(const std::string& name);
// What cannot be kept is logged: the service answers all the same.
bool WriteTexts(const std::string& name, const OrderedMap<std::string, std::string>& texts);
// By which a service knows this installation: the "id" in that file, made when it is first asked for.
std::string InstallationId(const std::string& name);

}  // namespace StandInData
