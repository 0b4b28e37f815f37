#pragma once

namespace Core {

// The very first start goes straight into a level, without the map.
namespace FirstTimePlayHelper {

bool IsFirstLevelPlayed();
void InitiatePhase();

}  // namespace FirstTimePlayHelper

}  // namespace Core
