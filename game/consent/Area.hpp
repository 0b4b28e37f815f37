#pragma once
#include <cstdint>

namespace Core {

// The privacy regulation that holds where the player is.
enum class Area : int32_t { Safe = 0, EuropeEconomicArea = 1, California = 2 };

}  // namespace Core
