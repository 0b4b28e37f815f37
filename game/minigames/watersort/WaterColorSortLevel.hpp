#pragma once
#include "engine/core/List.hpp"

// One layer: so many units of a colour.
struct LiquidData {
  int groupId = 0;  // the colour's number in the palette
  int value = 0;
  bool operator==(const LiquidData&) const = default;
};

// What a glass begins with: a colour for each unit, from the bottom.
struct LevelColumn {
  List<int> values;
  // Neighbours of one colour are one layer.
  List<LiquidData> GetLiquidDatas() const;
};

struct WaterColorSortLevel {
  List<LevelColumn> map;
};
