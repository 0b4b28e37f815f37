#include "game/startup/StartUpTable.hpp"

const StartUp& StartUpTable() {
  static const StartUp table{.earliest = {}, .beforeScene = {}, .afterScene = {}};
  return table;
}
