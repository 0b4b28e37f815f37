/*
 * Draws random numbers around a mean, and random sets of indexes, for the leaderboard.
 */
#include "game/features/leaderboard/RandomUtil.hpp"

#include <cmath>
#include <numbers>

#include "engine/data/Random.hpp"

namespace PellucorGames::UlvastModule {

double RandomUtil::NormalRandom(double mean, double stdDev) {
  double radius = Random::Fraction(), angle = Random::Real01();  // a radius of 1 would lie infinitely far away
  // Box-Muller transform: two uniform draws give one normally distributed value, which is then
  // stretched by stdDev and moved to the mean.
  return std::sqrt(-2 * std::log(1 - radius)) * std::sin(2 * std::numbers::pi * (1 - angle)) * stdDev + mean;
}

List<int> RandomUtil::GetRandomIndexSet(int originalSetSize, int randomSetSize) {
  List<int> left, chosen;
  for (int i = 0; i < originalSetSize; ++i) left.push_back(i);
  // Each chosen index leaves the list, so none repeats until all are used up.
  while (chosen.Count() < randomSetSize && !left.empty()) {
    int place = Random::Below(left.Count());
    chosen.push_back(left[place]);
    left.RemoveAt(place);
  }
  while (chosen.Count() < randomSetSize && originalSetSize > 0) chosen.push_back(Random::Below(originalSetSize));
  return chosen;
}

}  // namespace PellucorGames::UlvastModule
