/*
 * Builds the rows of a module's debug page. The rows are made anew at each request, so the values
 * and the start button follow the module's present configuration.
 */
#include "game/foundation/ModuleDebugger.hpp"

#include <algorithm>
#include <climits>

#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/Module.hpp"

namespace PellucorGames::Jorbitt {
namespace {

constexpr float SecondsUntilShown = 5;

Routine WaitAndMark(bool* isInitialized) {
  co_await RealSeconds{SecondsUntilShown};
  *isInitialized = true;
}

}  // namespace

void ModulePage::Initialize() {
  if (!All.Contains(this)) All.push_back(this);
  // The flag is written through a pointer 5 real seconds later, so the page has to live at least
  // that long.
  if (!isInitialized) MainThreadDispatcher::Instance()->Enqueue(WaitAndMark(&isInitialized));
}

void ModulePage::InitializeRequiredParameters() {
  // The getters keep this reference and run later, so the module must outlive the rows.
  auto& module = Base();
  // Priorities counted up from INT_MIN put these rows before those with the default 0.
  AddRequiredView(
      "Enabled", [&module] { return Value(module.ConfigAsset() && module.ConfigAsset()->Enabled()); }, nullptr,
      INT_MIN);
  AddRequiredView(
      "Ready", [&module] { return Value(module.Ready()); }, nullptr, INT_MIN + 1);
  AddRequiredView(
      "State", [&module] { return Value(EnumName(module.State().Value())); }, nullptr, INT_MIN + 2);
  AddRequiredView(
      "FailureReason", [&module] { return Value(EnumName(module.FailureReason())); }, nullptr, INT_MIN + 3);
  AddRequiredView(
      "InitializationDuration", [&module] { return Value(module.InitializationDuration()); }, nullptr, INT_MIN + 5);
  if (auto config = module.ConfigAsset(); !config || !config->AutoInitialize)
    AddRequiredButton("Initialize", [&module] { module.Initialize(); });
}

List<DebugRow> ModulePage::Rows() {
  rows.clear();
  InitializeRequiredParameters();
  InitializeOptionalParameters();
  // Stable, so rows of equal priority keep the order in which they were added.
  std::stable_sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.sortPriority < b.sortPriority; });
  return rows;
}

}  // namespace PellucorGames::Jorbitt
