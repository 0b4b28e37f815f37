/*
 * Gathers a glass's units into layers from the bottom: 1, 1, 2 becomes two units of 1 below one of
 * 2.
 */
#include "game/minigames/watersort/WaterColorSortLevel.hpp"

#include "engine/core/Table.hpp"

RECORD(LevelColumn, values)
RECORD(WaterColorSortLevel, map)

List<LiquidData> LevelColumn::GetLiquidDatas() const {
  List<LiquidData> layers;
  for (int colour : values) {
    if (layers.empty() || layers.back().groupId != colour) layers.push_back({colour, 0});
    ++layers.back().value;
  }
  return layers;
}
