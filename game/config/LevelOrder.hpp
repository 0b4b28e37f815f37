#pragma once
#include <string>

#include "engine/core/List.hpp"

// The shipped order of the main levels, as assets/Levels/Order.txt has it.
namespace LevelOrder {

const List<std::string>& Questions();
const List<std::string>& OfFirstVersion();  // for its profiles
// Content without a place, places without content, and what stands twice.
List<std::string> Mistakes();

}  // namespace LevelOrder
