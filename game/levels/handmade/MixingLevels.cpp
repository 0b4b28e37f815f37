#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/kinds/PlaceCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"

// Colours are mixed, a die is rolled, and a cat is asked.

enum class BrushColor { Blue, Yellow, Green };
ENUMERATION(BrushColor, Blue, Yellow, Green)

struct PaleFruit {
  Ref<Image> fruit;
  BrushColor wanted = BrushColor::Green;
};
RECORD(PaleFruit, fruit, wanted)

// Green has to be mixed. The ending calls NextStep.
class Level1036CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    constexpr float Passing = 0.3f;  // so long what has its colour keeps it
    if (!brush->Get<Drag>()->isDragging) return;
    auto touched = Touched();
    bool isNew = touched != std::exchange(last, touched);
    touchTime = isNew ? 0 : touchTime + Time::dt;
    if (!touched || solved) return;
    if (touched != yellowPot && touched != bluePot) {
      if (isNew ? !HasItsColor(touched) : touchTime > Passing) Paint(*touched->Get<Image>());
    } else if (isNew) {
      auto own = touched == yellowPot ? BrushColor::Yellow : BrushColor::Blue;
      auto other = touched == yellowPot ? BrushColor::Blue : BrushColor::Yellow;
      Dip(brushColor == other ? BrushColor::Green : own);
    }
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    Dip(brushColor);
  }

 private:
  static Color Paints(BrushColor color) {
    constexpr float Whole = 255;
    if (color == BrushColor::Blue) return {0, 108 / Whole, 183 / Whole, 1};
    if (color == BrushColor::Yellow) return {1, 208 / Whole, 0, 1};
    return {116 / Whole, 165 / Whole, 19 / Whole, 1};
  }
  // Its tip lies on it, or what is so far over its middle.
  bool IsOn(const SceneObject& thing, float height = TipHeight) const {
    Vector2 part = thing.ToLocal(brush->ToWorld({0, brush->Size().y * height, 0})), half = thing.Size() / 2;
    return std::fabs(part.x) < half.x && std::fabs(part.y) < half.y;
  }
  Ref<SceneObject> Touched() const {
    for (auto& pot : {yellowPot, bluePot})
      if (IsOn(*pot) || IsOn(*pot, 0)) return pot;  // also when it stands in there upside down
    for (auto& fruit : fruits)
      if (IsOn(*fruit.fruit->object)) return fruit.fruit->object;
    return nullptr;
  }
  void Dip(BrushColor color) {
    brushColor = color;
    for (int i = 0; i < brushes.Count(); ++i) brushes[i]->SetActive(i == static_cast<int>(color));
  }
  static bool IsRight(const PaleFruit& one) { return one.fruit->color == Paints(one.wanted); }
  bool HasItsColor(const Ref<SceneObject>& thing) const {
    return std::any_of(fruits.begin(), fruits.end(),
                       [&](auto& one) { return one.fruit->object == thing && IsRight(one); });
  }
  void Paint(Image& fruit) {
    fruit.color = Paints(brushColor);
    if (!std::all_of(fruits.begin(), fruits.end(), IsRight)) return;
    solved = true;
    Transitions::BeginSet(finalTransition);
  }

  static constexpr float TipHeight = 0.3f;  // over its middle, as a share of its height
  Ref<SceneObject> brush, yellowPot, bluePot;
  List<Ref<SceneObject>> brushes;  // as it looks with each colour
  BrushColor brushColor = BrushColor::Blue;
  List<PaleFruit> fruits;
  Ref<SceneObject> finalTransition, last;
  float touchTime = 0;
  bool solved = false;

  COMPONENT(Level1036CellManager, BaseCellManager)
};
FIELDS(Level1036CellManager, brush, yellowPot, bluePot, brushes, brushColor, fruits, finalTransition)

// A box that is rolled up or down and turned to the sides, until it shows its last face, the one with a door. A
// SwipeGesture beside it calls OnFingerSwipe, the ending NextStep.
class Level1064CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    int drawn = Random::Below((Faces - 1) * Turns);  // never the last face
    face = drawn / Turns, turn = drawn % Turns;
    Show();
  }
  void OnFingerSwipe(Ref<Finger> finger) {
    if (solved || ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
    switch (SwipeListener::GetSwipeDirection(finger->Travel())) {
      case 'W': turn = (turn + Turns - 1) % Turns; break;
      case 'E': turn = (turn + 1) % Turns; break;
      case 'N': face = (face + 1) % Faces; break;
      case 'S': face = (face + Faces - 1) % Faces; break;
    }
    Show();
    Transitions::BeginSet(rolled);
    solved = face == Faces - 1;
    if (solved) Transitions::BeginSet(transition);
  }

 private:
  static constexpr int Faces = 6, Turns = 4;

  void Show() {
    int picture = face * Turns + turn;
    if (picture < sprites.Count()) dice->sprite = sprites[picture];
  }

  Ref<Image> dice;
  List<Ref<Sprite>> sprites;  // each face in four turns
  Ref<SceneObject> rolled, transition;
  int face = 0, turn = 0;
  bool solved = false;

  COMPONENT(Level1064CellManager, BaseCellManager)
};
FIELDS(Level1064CellManager, (dice, Needed()), sprites, rolled, transition, OnFingerSwipe)

// The cat knows who forgot her, but wants three things first.
class Level781CellManager : public PlaceCellManager {
 public:
  void RunToFish() {
    constexpr float Time = 0.5f;
    Tweens::Move(cat, fish->ToWorld(besideFish), Time);
  }
  void Accuse(bool isRight) {
    if (isFinalized) return;
    if (!IsComplete()) return DisplayShowYourProofText();
    if (!isRight) return EndWithFailure();
    isFinalized = true;
    Transitions::BeginSet(confession);
  }

 private:
  Ref<SceneObject> cat, fish;
  Vector3 besideFish;
  Ref<SceneObject> confession;  // calls NextStep
  bool isFinalized = false;

  COMPONENT(Level781CellManager, PlaceCellManager)
};
FIELDS(Level781CellManager, cat, (fish, Needed()), besideFish, confession, RunToFish, Accuse)
