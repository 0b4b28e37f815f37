#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/ModuleDebugger.hpp"

// By which testers see and change everything while the game runs: the debug options, the pages of the modules and all
// remote values.
class DebugPanel : public Component {
 public:
  using DebugRow = PellucorGames::Jorbitt::DebugRow;

  // Only in builds for testers. From then on the panel opens by the menu key and by a long press in the upper left
  // corner, and overridden remote values hold.
  static void Inject();
  static void Open();
  void Close() { Destroy(object); }

  void OnStarted() override;

 private:
  struct Group {
    std::string title;
    std::function<List<DebugRow>()> rows;
    bool isOpen = false;
  };
  struct Line {
    DebugRow row;
    Ref<engine::SceneObject> object;
  };

  static List<Group> Options();
  static List<Group> Modules();
  static List<Group> Values();
  void ShowTab(int tab);
  void Fill();
  void AddGroup(int index);
  void AddRow(const DebugRow& row);
  void AddButton(const DebugRow& row);
  void AddField(Line& line);
  Ref<engine::SceneObject> PatternOf(const DebugRow& row) const;

  Routine KeepUpToDate();
  void Refresh();
  static void ShowValue(const Line& line);
  void Press(const DebugRow& row);
  void Change(const DebugRow& row, const Value& value);
  void Step(const DebugRow& row, int direction);

  Ref<engine::SceneObject> rows, group, textRow, numberRow, switchRow, valueRow, buttonsRow, button;
  Ref<ScrollView> view;
  Ref<TextGraphic> message;
  List<Ref<Button>> tabs;
  Ref<Button> closeButton;

  List<Group> groups;
  List<Line> lines;
  Ref<engine::SceneObject> buttons;  // a row with room for one more
  std::string asked;                 // by the first press on what cannot be taken back
  double askedUntil = 0;

  static inline Ref<DebugPanel> shown;
  static inline bool isForTesters = false;

  COMPONENT(DebugPanel, Component)
};
