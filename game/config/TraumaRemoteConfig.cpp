/*
 * Turns the questionnaire's comma-separated start levels into numbers and finds the lowest.
 */
#include "game/config/TraumaRemoteConfig.hpp"

namespace PellucorGames::GameUtilities::Models {

FIELDS(TraumaRemoteConfig, traumaTestVariant, traumaTestResultVariant, traumaIntroForced, traumaSubjectVariant,
       traumaTestStartLevels)

List<int> TraumaRemoteConfig::StartLevels() const {
  List<int> levels;
  // Entries that aren't numbers are left out: "10,x,30" gives 10 and 30.
  for (auto& entry : SplitEntries(traumaTestStartLevels, ","))
    if (int32_t level = 0; ParseInt(entry, level)) levels.push_back(level);
  return levels;
}

int TraumaRemoteConfig::MinimumStartLevel() const {
  auto levels = StartLevels();
  // The text needn't be sorted: "30,10,20" gives 10.
  return levels.empty() ? 0 : *std::min_element(levels.begin(), levels.end());
}

}  // namespace PellucorGames::GameUtilities::Models
