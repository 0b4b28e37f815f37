/*
 * Gives testers an on-screen panel that lists values and actions and lets them change or run them
 * during play. Inject arms the menu key and a long press in a corner, and either opens a copy of
 * the panel's template. Once started, the panel wires its tabs, shows the first and starts a
 * routine that keeps the lines current. A tab yields groups, and Fill turns the open ones into
 * lines that pair a row's description with its object on screen. Presses and changes run guarded,
 * leave their outcome in the message and refresh the lines, unless a press closes the panel.
 */
#include "game/debug/DebugPanel.hpp"

#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Needed.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/InputField.hpp"
#include "game/config/Faldren.hpp"
#include "game/debug/DebugOptions.hpp"
#include "game/debug/DebugValues.hpp"
#include "game/debug/Orvane.hpp"

using PellucorGames::Jorbitt::ModulePage;

FIELDS(DebugPanel, (rows, Needed()), (view, Needed()), (message, Needed()), (group, Needed()), (textRow, Needed()),
       (numberRow, Needed()), (switchRow, Needed()), (valueRow, Needed()), (buttonsRow, Needed()), (button, Needed()),
       (tabs, Needed()), (closeButton, Needed()), Close)

namespace {

constexpr float SecondsOfLongPress = 1.5f, CornerShare = 0.12f, FarthestTravel = 30, SecondsBetweenLooks = 0.5f,
                SecondsToThink = 3, ButtonPlace = 248;
constexpr Color TabColor{0.23f, 0.27f, 0.41f, 1}, ChosenTabColor{0.3f, 0.55f, 0.94f, 1};

// Both sides of the corner are measured by the screen's width, so it is a square: 120 pixels at a
// width of 1000. Where the finger went down decides, and one that has travelled too far is
// dragging, not pressing.
bool IsLongPressInCorner(const Finger& finger) {
  float corner = CornerShare * static_cast<float>(Screen::width);
  return finger.age >= SecondsOfLongPress && finger.Travel().Length() < FarthestTravel &&
         finger.startPosition.x < corner && finger.startPosition.y > static_cast<float>(Screen::height) - corner;
}

}  // namespace

void DebugPanel::Inject() {
  // OnStarted closes a panel while this is false, so it is set before a handler can open one.
  isForTesters = true;
  Touch::MenuPressed.Add(NoOwner, [] { shown ? shown->Close() : Open(); });
  Touch::FingerUpdate.Add(NoOwner, [](const Ref<Finger>& finger) {
    // A finger that stays down would pass the test again on later updates; the look at shown keeps
    // it from opening a second panel.
    if (!shown && IsLongPressInCorner(*finger)) Open();
  });
  for (auto page : ModulePage::All) page->Rows();  // some gather what they show from now on
  // Overrides are written into the loaded configurations, so they wait for Faldren. They are
  // applied whatever result it reports.
  PellucorGames::FaldrenModule::Faldren::Instance().WhenReady([](PellucorGames::Jorbitt::InitializationResult) {
    using namespace PellucorGames::OrvaneModule;
    OrvaneUtility::OverrideConfigs(Orvane::Registry().FaldrenOverrides);
  });
}

void DebugPanel::Open() {
  auto object = Copy(Assets::Load<SceneObject>("Wexmoor/DebugPanel"), nullptr);
  Scenes::KeepAcrossScenes(object);
  shown = object->Get<DebugPanel>();
}

void DebugPanel::OnStarted() {
  // Its template alone must not open it either.
  if (!isForTesters) return LogOf(*this).Warn("only builds for testers have it"), Close();
  for (int i = 0; i < tabs.Count(); ++i) tabs[i]->click.Add(this, [this, i] { ShowTab(i); });
  closeButton->click.Add(this, &DebugPanel::Close);
  ShowTab(0);
  Start(KeepUpToDate());
}

// What there is.

List<DebugPanel::Group> DebugPanel::Options() {
  List<Group> groups;
  // The category is copied into the function, because the group calls it long after this loop has
  // ended.
  for (auto& [title, category] : OrderedMap<std::string, std::string>{{"General", DebugOptions::TOPCATEGORY},
                                                                      {"Levels", DebugOptions::TOPCATEGORYLEVELCHEAT},
                                                                      {"Profile", DebugOptions::TOPCATEGORYPROFILE},
                                                                      {"Older", DebugOptions::OBSOLETECATEGORY}})
    groups.push_back({title, [category = category] { return DebugOptions::Instance().Rows(category); }, true});
  return groups;
}

List<DebugPanel::Group> DebugPanel::Modules() {
  List<Group> groups;
  // These groups start closed, so on this tab a page is asked for its rows only once its heading
  // is tapped.
  for (auto page : ModulePage::All) groups.push_back({page->Name(), [page] { return page->Rows(); }});
  return groups;
}

List<DebugPanel::Group> DebugPanel::Values() {
  List<Group> groups;
  for (auto& category : DebugValues::Categories())
    groups.push_back({category, [category] { return DebugValues::Rows(category); }});
  DebugRow forget{"ForgetOverrides", nullptr, nullptr, DebugValues::ForgetOverrides};
  forget.asksFirst = true;
  groups.push_back({"All", [forget] { return List<DebugRow>{forget}; }, true});
  return groups;
}

// How it is shown.

void DebugPanel::ShowTab(int tab) {
  for (int i = 0; i < tabs.Count(); ++i) tabs[i]->object->Get<RawImage>()->color = i == tab ? ChosenTabColor : TabColor;
  // The groups are built anew, so tapping a tab again also returns them to their first open or
  // closed state.
  groups = tab == 0 ? Options() : tab == 1 ? Modules() : Values();
  Fill();
  // Only a change of tab moves the view; folding a group calls Fill alone and leaves this position
  // unset.
  view->SetVerticalNormalized(1);
}

void DebugPanel::Fill() {
  // Switched off as well as destroyed, so that the old lines take up no room even if destruction
  // comes a little later.
  for (auto& old : rows->Children()) old->SetActive(false), Destroy(old);
  // The lines refer to the objects just destroyed, so they have to go before Refresh walks through
  // them.
  lines.clear();
  for (int i = 0; i < groups.Count(); ++i) AddGroup(i);
  Refresh();
}

void DebugPanel::AddGroup(int index) {
  auto heading = Copy(group, rows);
  heading->name = groups[index].title;
  heading->Child("Title")->Get<TextGraphic>()->text = groups[index].title;
  // The click rebuilds the whole list, this heading included, so it keeps an index instead of any
  // reference to what is shown.
  heading->Get<Button>()->click.Add(this, [this, index] { groups[index].isOpen ^= true, Fill(); });
  // A button row left half full by the group above must not take in this group's first button.
  buttons = nullptr;
  if (!groups[index].isOpen) return;
  for (auto& row : groups[index].rows()) row.press ? AddButton(row) : AddRow(row);
}

void DebugPanel::AddButton(const DebugRow& row) {
  bool isSecond = buttons != nullptr;
  // Buttons stand in pairs. Of three in a row, the first makes a line and sits at -248, the second
  // takes the other place at 248 and clears the open line, and the third makes a new line.
  auto line = isSecond ? std::exchange(buttons, nullptr) : buttons = Copy(buttonsRow, rows);
  auto added = Copy(button, line);
  added->name = row.name;
  added->anchoredPosition = {isSecond ? ButtonPlace : -ButtonPlace, 0};
  if (row.asksFirst) added->Get<Image>()->sprite = Assets::Load<Sprite>("Shared/Screens/PlainRed");
  added->Get<Button>()->click.Add(this, [this, row] { Press(row); });
  lines.push_back({row, added});
}

void DebugPanel::AddRow(const DebugRow& row) {
  // A value ends a half-full button row, so that a later button appears below it and not above.
  buttons = nullptr;
  Line line{row, Copy(PatternOf(row), rows)};
  line.object->name = row.name;
  line.object->Child("Label")->Get<TextGraphic>()->text = DebugValues::Words(row.name);
  if (row.setter) AddField(line);
  lines.push_back(line);
}

Ref<SceneObject> DebugPanel::PatternOf(const DebugRow& row) const {
  auto value = row.getter();
  if (!row.setter) return valueRow;
  if (value.Is<bool>()) return switchRow;
  // Text with fixed choices gets the number pattern too, since it is stepped through; only free
  // text, or a value still absent, gets the text pattern.
  return row.choices.empty() && (value.IsAbsent() || value.Is<std::string>()) ? textRow : numberRow;
}

void DebugPanel::AddField(Line& line) {
  auto row = line.row;
  // The children of the copied pattern tell what kind of line it is. The switch reads its value at
  // the click, as it may have changed since the line was built.
  if (auto toggle = line.object->Child("Button"))
    return (void)toggle->Get<Button>()->click.Add(this, [this, row] { Change(row, !row.getter().Get<bool>()); });
  line.object->Child("Field")->Get<InputField>()->submitted.Add(this, [this, row](const std::string& text) {
    auto value = DebugValues::Typed(row, text);
    if (value.IsAbsent()) message->text = "This can't be " + text;
    else Change(row, value);
  });
  if (auto less = line.object->Child("Less")) less->Get<Button>()->click.Add(this, [this, row] { Step(row, -1); });
  if (auto more = line.object->Child("More")) more->Get<Button>()->click.Add(this, [this, row] { Step(row, 1); });
}

Routine DebugPanel::KeepUpToDate() {
  for (;;) {
    Refresh();
    // Real seconds, so that the lines stay current even while game time stands still.
    co_await RealSeconds{SecondsBetweenLooks};
  }
}

void DebugPanel::Refresh() {
  // Only a refresh withdraws the question. Asked at second 10, it is due to end at 13 and goes
  // with the first refresh after that.
  if (Time::unscaledNow > askedUntil) asked.clear();
  for (auto& line : lines) {
    // Guarded line by line, so that one getter that fails does not keep the others from being
    // shown.
    if (!line.row.press) Guarded(line.row.name, [&] { ShowValue(line); });
    else
      line.object->Child("Label")->Get<TextGraphic>()->text =
          line.row.name == asked ? "Really?" : DebugValues::Words(line.row.name);
  }
}

void DebugPanel::ShowValue(const Line& line) {
  auto value = line.row.getter();
  if (auto toggle = line.object->Child("Button")) {
    toggle->Get<Image>()->sprite =
        Assets::Load<Sprite>(value.Get<bool>() ? "Shared/Screens/ToggleOn" : "Shared/Screens/ToggleOff");
  } else if (auto field = line.object->Child("Field")) {
    auto input = field->Get<InputField>();
    // A field that is being typed in is left alone, or the regular refresh would overwrite the
    // unfinished text.
    if (!input->IsActive()) input->text = value.ToText();
  } else {
    line.object->Child("Value")->Get<TextGraphic>()->text = value.ToText();
  }
}

// What is done.

void DebugPanel::Press(const DebugRow& row) {
  // The first tap only notes the row's name and asks; a second one on the same name, while the
  // question stands, goes through. A tap on another such row moves the question there.
  if (row.asksFirst && asked != row.name) {
    asked = row.name, askedUntil = Time::unscaledNow + SecondsToThink;
    message->text = "This can't be taken back. Tap again if you mean it.";
    return Refresh();
  }
  asked.clear();
  auto before = Log::Lines().size();
  bool isDone = Guarded(row.name, row.press);
  auto log = Log::Lines();
  // If the action logged anything, its last log line is the answer shown; otherwise a plain done
  // or failed is.
  message->text = log.size() > before ? log.back().text.substr(0, log.back().shown)
                                      : DebugValues::Words(row.name) + (isDone ? ": done" : " failed");
  if (row.closesPanel) return Close();
  Refresh();
}

void DebugPanel::Change(const DebugRow& row, const Value& value) {
  bool isDone = Guarded(row.name, [&] { row.setter(value); });
  // The value is read back, not repeated from the input: a remote value whose override waits for
  // the next start still shows the present one.
  message->text = DebugValues::Words(row.name) + (isDone ? ": " + row.getter().ToText() : " could not be changed");
  Refresh();
}

void DebugPanel::Step(const DebugRow& row, int direction) { Change(row, DebugValues::Next(row, direction)); }
