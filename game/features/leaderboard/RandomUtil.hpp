#pragma once
#include "engine/core/List.hpp"

namespace PellucorGames::UlvastModule::RandomUtil {

double NormalRandom(double mean, double stdDev);
// So many different indexes below the size of the original set; when more are wanted than it has, some come again.
List<int> GetRandomIndexSet(int originalSetSize, int randomSetSize);

}  // namespace PellucorGames::UlvastModule::RandomUtil
