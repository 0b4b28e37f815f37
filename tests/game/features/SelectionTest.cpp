/*
 * Builds small widgets in code, or one from a template, then clicks, drags or resizes them and
 * reads their state. The hand-made ones get their inner fields by name through Give(). Where a
 * widget reads those fields on becoming active, its object is switched off while it is put
 * together. The wheel also needs Dreskel started and a canvas above it before it is made.
 */
#include "engine/assets/Template.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/features/settings/SelectionWidgets.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "tests/support/Finger.hpp"

using namespace Core::UI;

namespace {

template <class T>
void Give(Component& component, const char* field, T value) {
  // The field is looked up by its name at run time, so renaming it in the component breaks the
  // test without a compile error. T is deduced from the argument, which is why callers convert a
  // reference to the field's own type first.
  Write(component, FieldOf(component, field), std::move(value));
}

Ref<ToggleController> MakeToggle(const std::string& label, bool isChecked) {
  auto object = NewObject(label, nullptr);
  // Stays inactive until the fields are filled, so the toggle does not wake up with its text, tick
  // and button still unset.
  object->SetActive(false);
  auto toggle = object->Add<ToggleController>();
  auto text = NewObject("Label", object)->Add<RichText>();
  text->text = label;
  Give(*toggle, "toggleText", Ref<TextGraphic>(text));
  Give(*toggle, "foreground", NewObject("Tick", object)->Add<Image>());
  Give(*toggle, "toggleButton", object->Add<Button>());
  Give(*toggle, "isChecked", isChecked);
  object->SetActive(true);
  return toggle;
}

TEST(Selection, OneOrMany) {
  for (bool takesMany : {false, true}) {
    List<Ref<ToggleController>> toggles{MakeToggle("A", true), MakeToggle("B", false), MakeToggle("C", true)};
    auto object = NewObject("Group", nullptr);
    object->SetActive(false);
    auto group = object->Add<MultipleChoiceSelectionController>();
    Give(*group, "toggles", toggles);
    Give(*group, "allowMultipleSelection", takesMany);
    object->SetActive(true);
    // A and C both start checked. With a single choice the first one wins and C is dropped; with
    // many, both stay, joined by a comma in the order of the toggles.
    EXPECT_EQ(group->ActiveSelection(), takesMany ? "A,C" : "A");
    toggles[1]->object->Get<Button>()->click.Raise();
    EXPECT_EQ(group->ActiveSelection(), takesMany ? "A,B,C" : "B");
    EXPECT_EQ(group->ActiveSelectionIfSingleChoice(), takesMany ? 0 : 1);
    toggles[1]->object->Get<Button>()->click.Raise();
    EXPECT_EQ(group->ActiveSelection(), takesMany ? "A,C" : "") << "none may be left";
  }
}

TEST(Selection, TheWheelStopsAtANumber) {
  Assets::AddRoot("tests/assets");
  AllowLog("No save file found");
  PellucorGames::DreskelModule::Dreskel::Instance().Initialize();
  auto canvas = NewObject("Canvas", nullptr);
  canvas->Add<Canvas>();
  auto picker = Templates::Make("Templates/Picker", canvas)->Get<MagneticSwipeDropDownController>();
  List<int> chosen;
  picker->OnSelectionChange.Add(picker, [&](int index) { chosen.push_back(index); });
  auto scaleOf = [](const char* number) { return Find(number)->localScale.x; };
  // Indices start at 0 and the numbers at 1, so index 3 is "4". Setting it from code turns the
  // wheel but raises no OnSelectionChange.
  picker->SetCurrentSelectionIndex(3);
  Engine::Run(0.5f);
  EXPECT_FLOAT_EQ(scaleOf("4"), 1.4f);
  EXPECT_FLOAT_EQ(scaleOf("6"), 0.8f);
  EXPECT_EQ(chosen, List<int>{}) << "nobody has turned it";

  // Let go between two numbers.
  auto middle = MiddleOf("Picker");
  finger.Press(middle);
  finger.MoveTo(middle + Vector2{0, 200}, 0.5f);
  Engine::Run(0.3f);
  EXPECT_TRUE(picker->IsScrolling());
  EXPECT_EQ(chosen, List<int>{}) << "a finger still holds it";
  finger.Lift();
  Engine::Run(1);
  LookAt("picker");
  EXPECT_EQ(chosen, List<int>{5});
  EXPECT_EQ(picker->CurrentSelectionText(), "6");
  EXPECT_FLOAT_EQ(scaleOf("6"), 1.4f);
  EXPECT_FALSE(picker->IsScrolling());

  // Thrown, it stops at the first one.
  finger.DragTo(middle, middle - Vector2{0, 230}, 0.05f);
  Engine::Run(3);
  EXPECT_EQ(chosen, (List<int>{5, 0}));
}

TEST(Selection, StacksWhatShows) {
  auto stack = NewObject("Stack", nullptr)->Add<VerticalContentFitter>();
  List<Ref<SceneObject>> parts;
  for (float height : {100.0f, 50.0f, 60.0f}) {
    parts.push_back(NewObject("Part", stack->object));
    parts.back()->SetSize({200, height});
  }
  parts[1]->SetActive(false);
  Give(*stack, "subContents", parts);
  stack->PlaceSubContents();
  // The hidden part takes no room: 100 + 60 = 160. Positions count from the middle, so the top
  // edge is at 80, the first centre at 80 - 50 = 30 and the last at 80 - 100 - 30 = -50.
  EXPECT_EQ(stack->object->Size().y, 160);
  EXPECT_EQ(parts[0]->LocalPosition().y, 30);
  EXPECT_EQ(parts[2]->LocalPosition().y, -50);
}

TEST(Selection, DotsAreCopiedAndHidden) {
  auto row = NewObject("Dots", nullptr);
  auto dots = row->Add<ThreePointPageIndexerController>();
  List<Ref<Image>> points;
  for (int i = 0; i < 3; ++i) points.push_back(NewObject("Dot", row)->Add<Image>());
  Give(*dots, "points", points);
  dots->SetMaxIndexCount(5);
  EXPECT_EQ(row->ChildCount(), 5);
  dots->SetActiveIndex(4);
  EXPECT_EQ(dots->ActiveIndex(), 4);
  // Lowering the limit hides the surplus dots instead of removing them. MaxIndexCount() goes on
  // reporting 5, so index 4 remains valid and 5 is the first one refused.
  dots->SetMaxIndexCount(3);
  EXPECT_EQ(dots->MaxIndexCount(), 5);
  EXPECT_FALSE(row->Child(4)->IsActive());
  ExpectLog("Index is out of range: 5");
  dots->SetActiveIndex(5);
  EXPECT_EQ(dots->ActiveIndex(), 4);
}

}  // namespace
