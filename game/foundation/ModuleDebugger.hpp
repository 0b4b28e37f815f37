#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/core/Table.hpp"

namespace PellucorGames::Jorbitt {

class ModuleBase;

// One line or button that a debug page declares. Nothing shows them yet.
struct DebugRow {
  std::string name;
  std::function<Value()> getter;
  std::function<void(const Value&)> setter;  // none: read-only
  std::function<void()> press;               // of a button
  int sortPriority = 0;
};

// What a tester would want to see of a module and do with it.
class ModulePage {
 public:
  virtual ~ModulePage() = default;

  // Counts as initialised 5 seconds later.
  void Initialize();
  bool IsInitialized() const { return isInitialized; }
  // In the order in which they would be shown.
  List<DebugRow> Rows();

 protected:
  virtual ModuleBase& Base() = 0;
  // The standard rows; pages extend it.
  virtual void InitializeRequiredParameters();
  virtual void InitializeOptionalParameters() {}

  bool HasRow(const std::string& name) const {
    for (auto& row : rows)
      if (row.name == name) return true;
    return false;
  }
  void AddRequiredView(std::string name, std::function<Value()> getter,
                       std::function<void(const Value&)> setter = nullptr, int sortPriority = 0) {
    rows.push_back({std::move(name), std::move(getter), std::move(setter), nullptr, sortPriority});
  }
  void AddOptionalView(std::string name, std::function<Value()> getter,
                       std::function<void(const Value&)> setter = nullptr, int sortPriority = 0) {
    AddRequiredView(std::move(name), std::move(getter), std::move(setter), sortPriority);
  }
  void AddRequiredButton(std::string name, std::function<void()> press, int sortPriority = 0) {
    rows.push_back({std::move(name), nullptr, nullptr, std::move(press), sortPriority});
  }
  void AddOptionalButton(std::string name, std::function<void()> press, int sortPriority = 0) {
    AddRequiredButton(std::move(name), std::move(press), sortPriority);
  }

 private:
  List<DebugRow> rows;
  bool isInitialized = false;
};

// Generic over the page, its module and the module's configuration.
template <class D, class M, class C>
class ModuleDebugger : public ModulePage {
 public:
  static D& Instance() {
    static D& page = *new D;
    return page;
  }
  static M& Module() { return M::Instance(); }
  static Ref<C> ModuleConfig() { return M::Config(); }

 protected:
  ModuleBase& Base() override { return Module(); }
};

}  // namespace PellucorGames::Jorbitt
