/*
 * Judges drops in several separate puzzles, each with its own manager. NextStepWithInteraction
 * receives the dropped thing first and its target second, and ignores pairs that do not fit.
 * Several levels count accepted drops in stepSize until questionStepSize is reached, and two also
 * want a typed number. Where a wrong arrangement must be undone, a coroutine flies the pieces back
 * to positions noted in OnStarted and then makes them usable again. The crown levels instead
 * accept a single drop and move on after timed animations.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/DropCellManagers.hpp"
#include "game/levels/framework/toolkit/ContactListeners.hpp"

using Core::Managers::LevelManager;

// Where something is dropped is judged: the right order, the right place, the right chain.

namespace {

// Pieces and slots are named by their numbers, from 1; 0 for anything else.
int NumberOf(const SceneObject& object) {
  int32_t number = 0;
  // "3" gives 3, while "0", "-2" and "Slot" give 0 and a log entry. Callers can therefore reject
  // everything below 1 with one range check.
  if (ParseInt(object.name, number) && number > 0) return number;
  LogOf(object).Error("This name is no number");
  return 0;
}

// The colliders are destroyed, not switched off, so nothing here can make the object a target
// again.
void FreezeAll(const Ref<SceneObject>& object) {
  Freeze(object);
  for (auto& collider : object->GetAll<Collider>()) Destroy(collider);
}

}  // namespace

// The birds are woken one after another, then counted.
class Level27CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize || gos.Count() != 2) return;
    auto target = gos[1];
    // Counting starts at 0, so the first bird must be named "0", the next "1". Any other target is
    // ignored without a failure.
    if (target->name != std::to_string(tempStepSize)) return;
    if (fallSfxSource) fallSfxSource->Play();
    FreezeAll(target);
    Transitions::BeginSet(target);
    // Read before the counter goes up: entry 0 belongs to the first bird. If the list is shorter,
    // the scale stays as it is.
    if (tempStepSize < scaleList.Count()) scaleObject->localScale = Vector3(1, 1, 1) * scaleList[tempStepSize];
    ++tempStepSize, ++stepSize;
  }
  void NextStepWithValues(const List<std::string>& values) override {
    int number;
    if (!TryGetInputValue(number, values)) return;
    // The number is checked before the birds. A wrong one fails at any time, while the right one
    // with birds still asleep only brings up the request for proof.
    if (number != answer) Failure();
    else if (tempStepSize == questionStepSize) EndWithSuccess();
    else DisplayShowYourProofText();
  }

  // DropStone measures the throw from this position and time.
  void LiftStone() { liftedFrom = stone->anchoredPosition, liftTime = Time::now; }
  // Thrown instead of carried, it flies on to the bird.
  void DropStone() {
    constexpr float Quick = 0.3f, Far = 100, Flight = 0.15f;
    auto bird = object->Child(std::to_string(tempStepSize));
    // Both limits must be met: 150 units upwards in 0.2 seconds is a throw, 60 units in the same
    // time or 150 in half a second is a plain drop.
    bool isThrown = Time::now - liftTime < Quick && stone->anchoredPosition.y - liftedFrom.y > Far;
    // Without a next bird that is active there is nothing to fly to, so even a throw ends as a
    // plain drop.
    if (!isThrown || !bird || !bird->IsActive()) return Transitions::BeginSet(stone);
    auto drag = stone->Get<Drag>();
    // The player must not seize the stone in flight; the drag comes back before the stone's own
    // transition begins.
    drag->SetEnabled(false);
    Tweens::Move(stone, bird->WorldPosition(), Flight)->OnComplete([this, drag] {
      drag->SetEnabled(true);
      Transitions::BeginSet(stone);
    });
  }

 private:
  // tempStepSize is both the number of birds woken and the name of the next one.
  int answer = 0, tempStepSize = 0;
  Ref<SceneObject> scaleObject, stone;
  Vector2 liftedFrom;
  double liftTime = 0;
  Ref<SoundSource> fallSfxSource;
  List<float> scaleList;

  COMPONENT(Level27CellManager, BaseCellManager)
};
FIELDS(Level27CellManager, answer, (scaleObject, Needed()), (stone, Needed()), fallSfxSource, scaleList, LiftStone,
       DropStone)

// Ends of the same colour belong to the same worm.
class Level257CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    constexpr int Pairs = 2;
    if (gos.Count() != 2 || !ShowTheSame(*gos[0], *gos[1])) return;
    LogOf(*this).Debug("Player: " + gos[0]->name + " Target: " + gos[1]->name);
    for (auto& end : gos) {
      FreezeAll(end);
      Transitions::BeginSet(end);
    }
    // The first merge compares 1 with 2 and changes nothing, the second sets the flag. Because of
    // the |= it then stays set.
    allColorsOpened |= ++tempMergeCounter == Pairs;
  }
  void NextStepWithValues(const List<std::string>& values) override {
    int number;
    if (!TryGetInputValue(number, values)) return;
    // The right number given before both pairs are joined is a failure too.
    if (!allColorsOpened || number != answer) return EndWithFailure();
    NextStep();
  }

 private:
  int answer = 0, tempMergeCounter = 0;
  bool allColorsOpened = false;

  COMPONENT(Level257CellManager, BaseCellManager)
};
FIELDS(Level257CellManager, answer)

// Numbered pieces want the right numbered slots.
class Level268CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (isResetting || stepSize >= questionStepSize || gos.Count() != 2) return;
    int piece = NumberOf(*gos[0]), slot = NumberOf(*gos[1]);
    // Also catches the 0 that NumberOf returns for a bad name, before the numbers become indexes.
    if (piece < 1 || piece > playerTransforms.Count() || slot < 1 || slot > imageList.Count()) return;
    Tweens::Move(gos[0], gos[1]->WorldPosition(), FlightTime);
    // Piece and slot are both closed, so a slot holds one piece at a time and a placed piece
    // leaves only through its button.
    SetPieceFree(piece, false);
    boxColliders[slot - 1]->SetEnabled(false);
    // Stored by slot: piece 3 dropped on slot 1 makes entry 0 a 3 and shows button 2 of the list.
    tmpAnswers[slot - 1] = piece;
    buttonList[piece - 1]->object->SetActive(true);
    imageList[slot - 1]->color = Taken;
    if (++stepSize == questionStepSize) Judge();
  }
  // Takes a placed piece away again.
  void ResetPosition(int index) {
    if (isResetting || index < 1 || index > playerTransforms.Count()) return;
    buttonList[index - 1]->object->SetActive(false);
    Tweens::Move(playerTransforms[index - 1], defaultPositions[index - 1], FlightTime)->OnComplete([this, index] {
      // If a reset began meanwhile, it clears the board itself and this piece needs no release.
      if (!isResetting) Release(index);
    });
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // As long as the pieces but indexed by slot, so the scene must not have more slots than
    // pieces. 0 means empty, which is why pieces count from 1.
    tmpAnswers = List<int>(playerTransforms.size(), 0);
    for (auto& piece : playerTransforms) defaultPositions.push_back(piece->WorldPosition());
    for (auto& button : buttonList) button->object->SetActive(false);
  }

 private:
  static constexpr float FlightTime = 0.2f;
  static constexpr Color Taken{0.78431374f, 0.78431374f, 0.78431374f, 1};

  // Runs when enough pieces are placed. With answers 2, 1, 3 and pieces 2, 3, 1 the second slot
  // already differs, and one difference resets the whole board.
  void Judge() {
    for (int slot = 0; slot < imageList.Count(); ++slot)
      if (tmpAnswers[slot] != answerList[slot]) {
        Failure();
        Start(ResetAll());
        return;
      }
    EndWithSuccess(0.5f);
  }
  void SetPieceFree(int piece, bool on) {
    // The slots' colliders come first in the list: with 4 slots, piece 2 has index 4 + 2 - 1 = 5.
    boxColliders[imageList.Count() + piece - 1]->SetEnabled(on);
    dragList[piece - 1]->SetEnabled(on);
  }
  void Release(int piece) {
    SetPieceFree(piece, true);
    auto found = std::find(tmpAnswers.begin(), tmpAnswers.end(), piece);
    // A piece found in no slot means there is nothing to free, so the board is put back to its
    // start.
    if (found == tmpAnswers.end()) {
      Start(ResetAll());
      return;
    }
    *found = 0;
    auto slot = found - tmpAnswers.begin();
    boxColliders[slot]->SetEnabled(true);
    imageList[slot]->color = Color();
    CountPlaced();
  }
  // Counted afresh from the slots instead of stepping down, so it always agrees with them: 2, 0, 1
  // gives 3 - 1 = 2.
  void CountPlaced() {
    stepSize = static_cast<int>(tmpAnswers.size() - std::count(tmpAnswers.begin(), tmpAnswers.end(), 0));
  }
  Routine ResetAll() {
    // A removal under way must not count once more.
    isResetting = true;
    for (auto& button : buttonList) button->object->SetActive(false);
    for (int i = 0; i < playerTransforms.Count(); ++i)
      Tweens::Move(playerTransforms[i], defaultPositions[i], FlightTime);
    // Longer than the flight of 0.2 seconds, so the pieces are home before their colliders and
    // drags work again.
    co_await Seconds{0.3f};
    for (auto& collider : boxColliders) collider->SetEnabled(true);
    for (auto& drag : dragList) drag->SetEnabled(true);
    for (auto& image : imageList) image->color = Color();
    std::fill(tmpAnswers.begin(), tmpAnswers.end(), 0);
    CountPlaced();
    // Comes last, since until here drops and removals are refused.
    isResetting = false;
  }

  List<Ref<Collider>> boxColliders;  // of the slots, then of the pieces
  List<Ref<SceneObject>> playerTransforms;
  List<Ref<Drag>> dragList;
  List<Ref<Button>> buttonList;
  List<Ref<Image>> imageList;  // one a slot
  // Both are indexed by slot and hold piece numbers.
  List<int> answerList, tmpAnswers;
  List<Vector3> defaultPositions;
  bool isResetting = false;

  COMPONENT(Level268CellManager, BaseCellManager)
};
FIELDS(Level268CellManager, boxColliders, playerTransforms, dragList, buttonList, imageList, answerList, ResetPosition)

// One place, several candidates. The scene's last transition solves the level.
class Level285CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize || gos.Count() != 2) return;
    Tweens::Move(gos[0], gos[1]->WorldPosition(), FlightTime);
    // Things without a box collider are passed over.
    for (auto& thing : gos)
      if (auto collider = thing->Get<BoxCollider>()) collider->SetEnabled(false);
    if (auto drag = gos[0]->Get<Drag>()) drag->SetEnabled(false);
    // Holds the latest piece alone, so with several steps the last drop decides.
    tmpAnswer = NumberOf(*gos[0]);
    if (++stepSize != questionStepSize) return;
    if (answer == tmpAnswer) {
      stepSize = 0;
      // Waits until the piece has landed.
      LaterScaled(this, FlightTime, [this] { Transitions::BeginOnly(finalTransition); });
    } else {
      Failure();
      Start(Reset());
    }
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& piece : playerTransforms) defaultPositions.push_back(piece->WorldPosition());
  }

 private:
  static constexpr float FlightTime = 0.2f;

  Routine Reset() {
    constexpr float WayBack = 0.5f;
    for (int i = 0; i < playerTransforms.Count(); ++i) Tweens::Move(playerTransforms[i], defaultPositions[i], WayBack);
    // 0.8 seconds in all: the way back and a short rest before anything can be grabbed.
    co_await Seconds{WayBack + 0.3f};
    for (auto& collider : boxColliders) collider->SetEnabled(true);
    for (auto& drag : dragList) drag->SetEnabled(true);
    tmpAnswer = 0;
  }

  Ref<Transition> finalTransition;
  List<Ref<Collider>> boxColliders;
  List<Ref<SceneObject>> playerTransforms;
  List<Ref<Drag>> dragList;
  int answer = 0, tmpAnswer = 0;
  List<Vector3> defaultPositions;

  COMPONENT(Level285CellManager, BaseCellManager)
};
FIELDS(Level285CellManager, finalTransition, boxColliders, playerTransforms, dragList, answer)

// The match lights the candle, the candle everything else.
class Level303CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize || gos.Count() != 2) return;
    auto &thing = gos[0]->name, &target = gos[1]->name;
    bool isStove = target == "GasStove", isDevice = isStove || target == "GasLamp";
    if (thing == "MatchStick") Strike(target, isDevice);
    // Each device counts once, so carrying the candle to the same one again adds no step.
    if (thing == "Candle" && isCandleLighted && isDevice && !lit.Contains(target)) {
      lit.Add(target);
      Transitions::BeginOnly(isStove ? lightGasStoveTransitions : lightGasLampTransitions);
      // The match counts as burnt out from here and must be struck on the box again.
      isMatchLighted = false;
      ++stepSize;
    }
    // Once this holds, the check at the top turns further drops away and End is not started twice
    // by them.
    if (stepSize == questionStepSize) Start(End());
  }
  // The steps are counted anew, so that what burns already has to be lit again.
  void Failure() override {
    // The candle keeps burning after a failure; Reset is what puts it out.
    lit.clear();
    BaseCellManager::Failure();
  }
  void Reset() {
    stepSize = 0;
    lit.clear();
    isMatchLighted = isCandleLighted = false;
    Transitions::BeginOnly(resetTransitions);
  }

 private:
  // A burning match at a stove or lamp is lost and counts as a failure. At the candle it lights
  // the candle and stays lit itself. An unlit one can only be struck on the box, and other
  // combinations do nothing.
  void Strike(const std::string& target, bool isDevice) {
    if (isMatchLighted && isDevice) {
      Transitions::BeginOnly(resetMatchTransitions);
      isMatchLighted = false;
      Failure();
    } else if (isMatchLighted && target == "Candle") {
      isCandleLighted = true;
      Transitions::BeginOnly(lightCandleTransitions);
    } else if (!isMatchLighted && target == "MatchBox") {
      Transitions::BeginOnly(lightMatchTransitions);
      isMatchLighted = true;
    }
  }
  // The level ends 1.5 seconds after success is announced, with the final transitions starting
  // halfway.
  Routine End() {
    AnnounceSuccess();
    co_await Seconds{0.75f};
    Transitions::BeginOnly(finalTransitions);
    co_await Seconds{0.75f};
    EndWithSuccess();
  }

  Ref<Transition> lightMatchTransitions, lightCandleTransitions, lightGasLampTransitions, lightGasStoveTransitions,
      resetMatchTransitions, resetTransitions, finalTransitions;
  bool isMatchLighted = false, isCandleLighted = false;
  List<std::string> lit;  // by the candle

  COMPONENT(Level303CellManager, BaseCellManager)
};
FIELDS(Level303CellManager, lightMatchTransitions, lightCandleTransitions, lightGasLampTransitions,
       lightGasStoveTransitions, resetMatchTransitions, resetTransitions, finalTransitions, Reset)

// Somebody needs a crown, and the town has used the halves.
class CrownLevelManager : public BaseCellManager {
 protected:
  static constexpr float FlightTime = 0.3f;

  // Works with local positions, so thing and target must share a parent or have parents that lie
  // alike.
  static void FlyTo(const Ref<SceneObject>& thing, const Ref<SceneObject>& target) {
    if (auto drag = thing->Get<Drag>()) drag->interactable = false;
    Tweens::MoveLocal(thing, target->LocalPosition(), FlightTime)->SetEase(Ease::InOutSine);
  }

  COMPONENT(CrownLevelManager, BaseCellManager)
};
FIELDS(CrownLevelManager)

class Level336CellManager : public CrownLevelManager {
 public:
  void AddCrownLefSide(Ref<SceneObject> side) {
    Attach(side, {-61, 10, 0});
    // Set after Attach, because the angle is relative to the new parent, crownCenter.
    side->SetLocalAngles({0, 0, -5});
  }
  void AddCrownRightSide(Ref<SceneObject> side) { Attach(side, {59, -1, 0}); }
  // Swaps the joined halves for the whole crown: they shrink to a tenth, the crown appears at the
  // same spot, and then it is brought to full size.
  void CrownCompleted() {
    constexpr float Time = 0.1f, Small = 0.1f;
    Tweens::Scale(crownCenter, Small, Time)->SetEase(Ease::InOutSine)->OnComplete([this] {
      crown->SetActive(true);
      crown->SetWorldPosition(crownCenter->WorldPosition());
      crownCenter->SetActive(false);
      Tweens::Scale(crown, 1, Time);
    });
  }
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    // The count is tested first, so a call with a wrong number of objects does not use up the one
    // chance.
    if (gos.Count() != 2 || std::exchange(isWorn, true)) return;
    FlyTo(crown, gos[1]);
    DelayedNextStep(FlightTime + 1);
  }

 private:
  void Attach(const Ref<SceneObject>& side, Vector3 place) {
    constexpr float Pause = 0.2f;
    constexpr int Sides = 2;
    // Without this return a half reported twice would be counted as both.
    if (side->Parent() == crownCenter) return;  // it lay there when the other one came
    ++crownSides;
    if (auto drag = side->Get<Drag>()) drag->interactable = false, drag->EndDrag();
    side->SetParent(crownCenter);
    Tweens::MoveLocal(side, place, FlightTime)->SetEase(Ease::InOutSine);
    // Both halves start this delay of 0.5 seconds. If they come 0.1 seconds apart, both checks
    // find two sides, and isCompleted lets only the first one through.
    LaterScaled(this, FlightTime + Pause, [this] {
      if (crownSides == Sides && !std::exchange(isCompleted, true)) CrownCompleted();
    });
  }

  Ref<SceneObject> crown, crownCenter;
  int crownSides = 0;
  bool isCompleted = false, isWorn = false;

  COMPONENT(Level336CellManager, CrownLevelManager)
};
FIELDS(Level336CellManager, (crown, Needed()), crownCenter, AddCrownLefSide, AddCrownRightSide, CrownCompleted)

class Level336CollisionController : public ContactCall {
  COMPONENT(Level336CollisionController, ContactCall)
};
FIELDS(Level336CollisionController)

// The princess was there all the time.
class Level337CellManager : public CrownLevelManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (gos.Count() != 2 || std::exchange(isWorn, true)) return;
    FlyTo(gos[0], gos[1]);
    Start(Change());
  }

 private:
  // Takes 5.3 seconds in all: 1.3 for the flight and a pause, 2 for the change of colours, and 2
  // more after the speech bubble has gone.
  Routine Change() {
    constexpr float Time = 2;
    ExpectStep();
    co_await Seconds{FlightTime + 1};
    for (auto& past : {girl, hiddenCrown}) Tweens::Tint(past, fadeOutColor, Time);
    for (auto& present : {crown, princess}) Tweens::Tint(present, Color(), Time);
    // As long as the tints, so the bubble vanishes when the princess is fully shown.
    co_await Seconds{Time};
    speechBubble->SetActive(false);
    co_await Seconds{2};
    NextStep();
  }

  Ref<Colored> girl, princess, hiddenCrown, crown;
  Ref<SceneObject> speechBubble;
  Color fadeOutColor;
  bool isWorn = false;

  COMPONENT(Level337CellManager, CrownLevelManager)
};
FIELDS(Level337CellManager, girl, princess, hiddenCrown, crown, (speechBubble, Needed()), fadeOutColor)
