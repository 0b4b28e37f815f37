#pragma once
#include <functional>

// The levels in their order, played by fingers through win panels and the map.
namespace Road {

// From the present level on through this one. Gives the number of the one that could not be passed, or 0.
int PlayThrough(int last, const std::function<void(int level)>& whenPassed = {});

}  // namespace Road
