#pragma once
#include "game/foundation/ModuleDebugger.hpp"

// What the debug panel's rows hold, and how it is typed and stepped through.
namespace DebugValues {

using PellucorGames::Jorbitt::DebugRow;

// "Clear all levels" for "ClearAllLevels".
std::string Words(const std::string& name);

// A value of the row's own type; absent if the text is none.
Value Typed(const DebugRow& row, const std::string& text);
// One step further, within the row's bounds.
Value Next(const DebugRow& row, int direction);

// The remote values by their configurations. What is changed there stays overridden on this device.
List<std::string> Categories();
List<DebugRow> Rows(const std::string& category);
// From the next start on this device has everybody's values again.
void ForgetOverrides();

}  // namespace DebugValues
