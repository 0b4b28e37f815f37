#pragma once
#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"

namespace PellucorGames::Jorbitt {

class ModuleBase;

// One line or button that a debug page declares, for the panel that only testers have.
struct DebugRow {
  std::string name;
  std::function<Value()> getter;
  std::function<void(const Value&)> setter;  // none: read-only
  std::function<void()> press;               // of a button
  int sortPriority = 0;
  // How it is changed.
  List<std::string> choices{};  // the value is one of these texts
  double step = 1, low = -std::numeric_limits<double>::max(), high = std::numeric_limits<double>::max();
  bool asksFirst = false;    // a press cannot be taken back
  bool closesPanel = false;  // a press shows something in the game
};

// What a tester would want to see of a module and do with it.
class ModulePage {
 public:
  virtual ~ModulePage() = default;
  static inline List<ModulePage*> All;  // of the modules that have been shown in

  virtual std::string Name() const = 0;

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
  // The value is one of these texts.
  void AddRequiredChoice(std::string name, List<std::string> choices, std::function<Value()> getter,
                         std::function<void(const Value&)> setter) {
    AddRequiredView(std::move(name), std::move(getter), std::move(setter));
    rows.back().choices = std::move(choices);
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
  // The configuration's, which is called after its module.
  std::string Name() const override { return Replaced(Table::Of(typeid(C))->name, "Config", ""); }
  static M& Module() { return M::Instance(); }
  static Ref<C> ModuleConfig() { return M::Config(); }

 protected:
  ModuleBase& Base() override { return Module(); }
};

}  // namespace PellucorGames::Jorbitt
