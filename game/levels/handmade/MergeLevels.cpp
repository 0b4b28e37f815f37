/*
 * Holds the rules of several small levels in which one thing is dragged onto another. A meeting
 * reaches most managers through NextStepWithInteraction as a pair of objects, and a pair that fits
 * raises stepSize, lights up a part of a picture or starts a transition. When the count or the
 * picture is full, the ending starts, often behind a flag that keeps it from starting twice, and
 * waits for its animations before the level is reported as solved. In one level the pieces do the
 * matching themselves: they hold their own type and turn to the manager just for the last step.
 */
#include "engine/animation/Animator.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/kinds/DropCellManagers.hpp"
#include "game/levels/framework/toolkit/ContactListeners.hpp"

using Core::Managers::LevelManager;

// Things become one: a curtain, a nest of boxes, a whole picture.

// The bull is shy: he wants a curtain.
class Level112CellManager : public BaseCellManager {
 public:
  // A call counts as a step whatever the length of gos, but it takes a pair to freeze the first
  // object and start its transitions.
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize < questionStepSize) {
      if (gos.Count() == 2) {
        LogOf(*this).Info("Player: " + gos[0]->name + " Target: " + gos[1]->name);
        Freeze(gos[0]);
        Transitions::BeginSet(gos[0]);
      }
      ++stepSize;
    }
    // hasEnded lets End start once, although calls that come while End is waiting reach this line
    // again. With a questionStepSize of 1 the first call goes from 0 to 1 and starts End at once.
    if (stepSize == questionStepSize && !std::exchange(hasEnded, true)) Start(End());
  }
  void RedButtonOnClick() {
    if (buttonsAnimator) buttonsAnimator->SetTrigger("red");
  }
  void CheckFirstPos() { redButtonPosition = redButton->WorldPosition(); }
  // A press counts as a click if the button still lies where CheckFirstPos found it, so that
  // method has to run when the press begins. The tolerance takes up rounding errors; a button that
  // was dragged away just leaves a line in the log.
  void CheckIfRedBtnPositionChanged() {
    constexpr float Nothing = 0.00001f;
    if ((redButton->WorldPosition() - redButtonPosition).Length() < Nothing) RedButtonOnClick();
    else LogOf(*this).Info("moved from its place");
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    Transitions::BeginSet(bullSound);
  }

 private:
  Routine End() {
    AnnounceSuccess();
    co_await Seconds{0.3f};
    // The animator gets its trigger just when PlaySkeletonAnimation returns false. Success is
    // announced 2.8 seconds before the level ends: 0.3 until the bull moves and 2.5 for his way.
    if (!PlaySkeletonAnimation(1) && bullAnimator) bullAnimator->SetTrigger("move");
    co_await Seconds{2.5f};
    EndWithSuccess();
  }

  Ref<Animator> buttonsAnimator, bullAnimator;
  Ref<SceneObject> redButton, bullSound;
  Vector3 redButtonPosition;
  bool hasEnded = false;

  COMPONENT(Level112CellManager, BaseCellManager)
};
FIELDS(Level112CellManager, buttonsAnimator, bullAnimator, (redButton, Needed()), bullSound, RedButtonOnClick,
       CheckFirstPos, CheckIfRedBtnPositionChanged)

// Which box swallows which.
class Level114PlayerId : public Component {
 public:
  // Two pieces fit when their numbers are equal. Level114CellManager rewrites the number of the
  // target after a merge, so it tells the stage of the pile and is no lasting identity.
  int playerID = 0;
  COMPONENT(Level114PlayerId, Component)
};
FIELDS(Level114PlayerId, playerID)

// Boxes nest in each other, the doll on top.
class Level114CellManager : public BaseCellManager {
 public:
  // Has to be called when a piece is picked up: Merge refuses a dropped piece that isn't the
  // clicked one.
  void SetClickedObject(Ref<SceneObject> piece) { clickedObject = piece; }
  void ResetClickedObject() { clickedObject = nullptr; }
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize || gos.Count() != 2) return;
    LogOf(*this).Info("player : " + gos[0]->name);
    LogOf(*this).Info("target : " + gos[1]->name);
    Merge(gos[0], gos[1]);
    // A merge adds one step, so counting from 0 the level needs a questionStepSize of 3. With
    // less, the check at the top would refuse the later merges; with more, this condition would
    // stay false.
    if (stepSize == questionStepSize && boxSMerged && boxMMerged && boxLMerged) EndWithSuccess(1);
  }

 private:
  void Merge(Ref<SceneObject> dropped, Ref<SceneObject> target) {
    // The numbers lead from one merge to the next. A small box with 0 on a medium one with 0 makes
    // the medium one 1; that on a large one with 1 makes the large one 2; the doll with 2 then
    // fits. The flags keep this order, so equal numbers out of turn do nothing.
    auto first = dropped->Get<Level114PlayerId>(), second = target->Get<Level114PlayerId>();
    if (dropped != clickedObject || !first || !second || first->playerID != second->playerID) return;
    if (!boxSMerged && first->playerID == 0) {
      boxSMerged = true;
      Swallow(dropped, "S and M merged!");
      second->playerID = 1;
      MayMove(mediumBox, BoxMCEL);
    } else if (boxSMerged && !boxMMerged && first->playerID == 1) {
      boxMMerged = true;
      Swallow(dropped, "M and L merged!");
      second->playerID = 2;
      MayMove(doll, DollCEL);
    } else if (boxMMerged && !boxLMerged && first->playerID == 2) {
      boxLMerged = true;
      Swallow(dropped, "L and Doll merged!");
      // Swallow froze the dropped piece alone, so the target of the last merge has to lose its
      // Drag here to stay in its place.
      if (auto drag = target->Get<Drag>()) Destroy(drag);
    }
  }
  void Swallow(Ref<SceneObject> dropped, const std::string& message) {
    LogOf(*this).Info(message);
    Freeze(dropped);
    // Another contact from the same drag now finds no clicked object, so Merge turns it away and
    // the step can't count twice.
    clickedObject = nullptr;
    Transitions::BeginSetOnChild(dropped, 0);
    ++stepSize;
  }
  // Opens the next stage. The scene has to keep the listener off until then, or the piece could
  // report contacts before its turn.
  static void MayMove(Ref<SceneObject> piece, Ref<ContactListener> listener) {
    piece->tag = Core::Tag::Player;
    listener->SetEnabled(true);
  }

  Ref<SceneObject> clickedObject, doll, mediumBox;
  Ref<ContactListener> BoxMCEL, DollCEL;
  bool boxSMerged = false, boxMMerged = false, boxLMerged = false;

  COMPONENT(Level114CellManager, BaseCellManager)
};
FIELDS(Level114CellManager, doll, mediumBox, BoxMCEL, DollCEL, SetClickedObject, ResetClickedObject)

// Lifts a piece over all else in the level. The game shows levels in order 20, and what opens over them in order 30.
class Level114CanvasOrder : public Component {
 public:
  void OnStarted() override { cnvs->sortingOrder = canvasOrder; }

 private:
  Ref<Canvas> cnvs;
  // With 0 the piece would lie under the level's own 20, so the scene has to set this. A value of
  // 25 lifts it over the level and keeps it under what opens at 30.
  int canvasOrder = 0;

  COMPONENT(Level114CanvasOrder, Component)
};
FIELDS(Level114CanvasOrder, (cnvs, Needed()), canvasOrder)

enum class ObjectType { None = -1, SBox, MBox, LBox, SMBox, MLBox, SMLBox, Doll, Final };
ENUMERATION(ObjectType, None, SBox, MBox, LBox, SMBox, MLBox, SMLBox, Doll, Final)

// Small ones climb onto the next bigger one. The pile with everybody in it solves the level.
class Level114DraggableObject : public Component {
 public:
  // OnTriggerEntered asks this so that the dragged piece handles a meeting and the resting one
  // leaves it alone. A piece without a Drag counts as resting.
  bool IsDragging() const {
    auto drag = object->Get<Drag>();
    return drag && drag->isDragging;
  }
  // Piles are left out, because Lifted would replace the animation that shows who already sits on
  // them.
  void OnDragBegin() {
    if (DraggableType == ObjectType::SBox || DraggableType == ObjectType::MBox || DraggableType == ObjectType::LBox)
      Show(Lifted);
  }
  // The dragged one comes first.
  static ObjectType Combine(ObjectType dragged, ObjectType touched) {
    using enum ObjectType;
    // The order matters: SBox on MBox gives SMBox, but MBox on SBox gives None. SBox straight onto
    // LBox is None as well, since it skips the medium one.
    if (dragged == SBox && touched == MBox) return SMBox;
    if (dragged == MBox && touched == LBox) return MLBox;
    if ((dragged == SBox && touched == MLBox) || (dragged == SMBox && touched == LBox)) return SMLBox;
    return dragged == Doll && touched == SMLBox ? Final : None;
  }
  void SetType(ObjectType type) {
    constexpr float Medium = 0.8f, Small = 0.64f;
    // A repeated type stops here, so its animation doesn't start again and End doesn't run twice.
    if (DraggableType == type) return;
    DraggableType = type;
    bool isMedium = type == ObjectType::MBox || type == ObjectType::SMBox, isSmall = type == ObjectType::SBox;
    // The scale follows the lowest box: SMBox keeps the 0.8 of MBox, while MLBox and SMLBox stay
    // at 1 like the large one.
    float scale = isSmall ? Small : isMedium ? Medium : 1;
    if (_skeletonAnimationController) _skeletonAnimationController->object->localScale = {scale, scale, 1};
    if (type == ObjectType::SMBox || type == ObjectType::MLBox) Show(HasOne);
    if (type == ObjectType::SMLBox) Show(HasTwo);
    if (type != ObjectType::Final) return;
    Show(HasAll);
    // Dragging has to stop before End moves the pile, or a finger could pull against the tween.
    object->Get<Drag>()->SetEnabled(false);
    Start(End());
  }

  void OnTriggerEntered(Ref<Collider> other) override {
    auto touched = other->object->Get<Level114DraggableObject>();
    if (!touched || !IsDragging()) return;
    // It doesn't matter which of the last two is brought to the other.
    if (Combine(touched->DraggableType, DraggableType) == ObjectType::Final) {
      // Here the full pile is dragged and the doll rests. The pile is the one that stays, so its
      // drag ends first and the doll is hidden. A doll dragged onto the pile takes the way below,
      // which hides the doll too.
      object->Get<Drag>()->EndDrag();
      touched->object->SetActive(false);
      return SetType(ObjectType::Final);
    }
    auto both = Combine(DraggableType, touched->DraggableType);
    if (both == ObjectType::None) return Transitions::BeginSet(touched->object);
    // The touched piece lives on as the pile and the dragged one is hidden in it. A dragged SBox
    // on an MLBox thus leaves one SMLBox.
    touched->SetType(both);
    touched->Carry(*object);
    object->SetActive(false);
  }

 private:
  // PlaySkeletonAnimation gets these numbers as they are, so their order has to match the
  // animations of the skeleton.
  enum State { Lifted = 1, HasOne, HasTwo, HasAll };

  void Show(State state) {
    if (_skeletonAnimationController) _skeletonAnimationController->PlaySkeletonAnimation(state);
  }
  // The next one may also be put on the head of whoever has just climbed up.
  void Carry(const SceneObject& climber) {
    auto area = object->Get<BoxCollider>();
    // The lower edge stays and the upper one rises by the height of the climber. With a height of
    // 100, no offset and a climber of 60, bottom is -50 and top 110, so the area becomes 160 high
    // with an offset of 30.
    float bottom = area->offset.y - area->Extent().y / 2, top = object->Size().y / 2 + climber.Size().y;
    area->size.y = top - bottom;
    area->offset.y = (top + bottom) / 2;
  }
  Routine End() {
    constexpr float WayTime = 0.5f;
    // ExpectStep goes before the wait and NextStep after it, 2.5 seconds later: 0.5 for the way to
    // the parent's origin and 2 for the last animation.
    _cellManager->ExpectStep();
    Tweens::MoveLocal(object, {}, WayTime)->SetEase(Ease::Linear);
    co_await Seconds{WayTime + 2};
    _cellManager->NextStep();
  }

  Ref<BaseCellManager> _cellManager;
  ObjectType DraggableType = ObjectType::None;
  Ref<SkeletonAnimationController> _skeletonAnimationController;

  COMPONENT(Level114DraggableObject, Component)
};
FIELDS(Level114DraggableObject, (_cellManager, Needed()), DraggableType, _skeletonAnimationController, OnDragBegin)

// Strips of a torn dream, put together where two of them meet or in the dream itself. Their names are their numbers.
class Level331CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (IsWhole() || gos.Count() != 2) return;
    // Join shows the copy with the first strip, so until then each pair decides anew where the
    // picture will appear: at its second object. Later pairs leave it there.
    if (!finalObjectCopy->IsActive()) PlaceAt(*gos[1]);
    for (auto& each : gos) Join(each);
    if (sfx) sfx->Play();
    if (!IsWhole()) return;
    stepSize = questionStepSize - 1;  // only the flight into the dream is left
    Start(End());
  }
  // Flight and shrinking take the same half second, so the picture is gone just as it arrives. No
  // step is counted here; End does that after its own waits.
  void UfoFinalTransition() {
    constexpr float FlightTime = 0.5f;
    Tweens::Move(finalObjectCopy, thinkBubble->WorldPosition(), FlightTime)->SetEase(Ease::Linear);
    Tweens::Scale(finalObjectCopy, 0, FlightTime)->SetEase(Ease::Linear);
  }

 private:
  // The enabled images are the record of what has been joined. An empty list counts as whole, and
  // then no pair is taken.
  bool IsWhole() const {
    return std::all_of(finalObjectCopyImages.begin(), finalObjectCopyImages.end(),
                       [](auto& image) { return image->IsEnabled(); });
  }
  // None: no strip, but where one was laid.
  Ref<Image> PictureOf(const SceneObject& strip) const {
    // With five images the name "3" gives the image at index 3, while "7" and "-1" are out of
    // range and give null, as does a name that can't be read as a number.
    int32_t number = 0;
    bool isStrip = ParseInt(strip.name, number) && number >= 0 && number < finalObjectCopyImages.Count();
    return isStrip ? finalObjectCopyImages[number] : nullptr;
  }
  // A strip that already lies there stays where it is.
  void PlaceAt(const SceneObject& place) {
    auto picture = PictureOf(place);
    // The copy has to move first, because the next step reads where the picture lies after that.
    // With the place at x 10 and the picture 4 to the right of the copy, the picture is at 14; the
    // copy then goes to 20 - 14 = 6 and the picture lands on 10.
    finalObjectCopy->SetWorldPosition(place.WorldPosition());
    if (picture) finalObjectCopy->SetWorldPosition(place.WorldPosition() * 2 - picture->object->WorldPosition());
  }
  void Join(Ref<SceneObject> strip) {
    auto picture = PictureOf(*strip);
    // Whatever is no strip is passed over here, so a pair may hold one strip and the dream. A
    // strip whose picture already shows stays in the scene.
    if (!picture || picture->IsEnabled()) return;
    picture->SetEnabled(true);
    finalObjectCopy->SetActive(true);
    strip->SetActive(false);
    Destroy(strip);
  }
  Routine End() {
    ExpectStep();
    co_await Seconds{0.25f};
    Transitions::BeginOnly(finalTransitions);
    // The ending lasts 3 seconds with a skeleton and 1 without, counting the quarter second before
    // the transition.
    co_await Seconds{_skeletonAnimationController ? 2.75f : 0.75f};
    NextStep();
  }

  Ref<Transition> finalTransitions;
  Ref<SceneObject> finalObjectCopy, thinkBubble;
  List<Ref<Image>> finalObjectCopyImages;
  Ref<SoundSource> sfx;

  COMPONENT(Level331CellManager, BaseCellManager)
};
FIELDS(Level331CellManager, finalTransitions, finalObjectCopy, (thinkBubble, Needed()), finalObjectCopyImages, sfx,
       UfoFinalTransition)

// Nobody said which line. The scene's last transition solves the level.
class Level801CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    // The paper has to be below minY. With -100 a paper at -120 lets the pair through; at exactly
    // -100 it is ignored and gos[0] stays free.
    if (stepSize >= questionStepSize || gos.Count() != 2 || paperTransform->anchoredPosition.y >= minY) return;
    Transitions::BeginOnly(finalTransitions);
    Freeze(gos[0]);
  }

 private:
  Ref<Transition> finalTransitions;
  Ref<SceneObject> paperTransform;
  float minY = 0;

  COMPONENT(Level801CellManager, BaseCellManager)
};
FIELDS(Level801CellManager, finalTransitions, (paperTransform, Needed()), minY)

// The piggy bank is ticklish.
class Level108CellManager : public BaseCellManager {
 public:
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
    // sequence is null until End has built it, so it also marks that the ending has begun.
    if (stepSize == questionStepSize && !sequence) End();
  }

 private:
  void End() {
    constexpr float Time = 1;
    AnnounceSuccess();
    auto place = money->WorldPosition();
    // The money takes the pig's x and keeps its own height. This comes before the tweens are made,
    // since the flight of the pig takes its goal from the money's position at that moment.
    money->SetWorldPosition({piggy->WorldPosition().x, place.y, place.z});
    sequence = Sequence::Make(this);
    // Turn and flight share the first second, the money appears in the next, and the level ends
    // after two. Unscaled keeps this going when game time is slowed or stopped.
    sequence->Append(Tweens::Rotate(piggy, {0, 0, -180}, Time))
        ->Join(Tweens::Move(piggy, money->WorldPosition(), Time))
        ->Append(Tweens::Fade(money->Get<Image>(), 1, Time))
        ->OnComplete([this] { EndWithSuccess(); })
        ->Unscaled();
  }

  Ref<SceneObject> money, piggy;
  Ref<Sequence> sequence;

  COMPONENT(Level108CellManager, BaseCellManager)
};
FIELDS(Level108CellManager, (money, Needed()), (piggy, Needed()))

// Three socks for somebody with three legs.
class Level102CellManager : public DragTargetCollisionCellManager {
 public:
  // A sock goes onto the leg that it touched and dances with it.
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    constexpr float DressingTime = 0.15f;
    DragTargetCollisionCellManager::NextStepWithInteraction(gos);
    // As a child the sock follows each movement of the leg, and its way to the anchored zero point
    // is measured from the leg. gos has to hold both.
    gos[1]->SetParent(gos[0]);
    Tweens::MoveAnchored(gos[1], {}, DressingTime)->SetEase(Ease::OutQuad);
  }
  void OnFrame() override {
    constexpr int Legs = 3;
    // The count is compared first, so solved stays false until the third sock is on and then lets
    // the transition begin once.
    if (stepSize != Legs || std::exchange(solved, true)) return;
    Transitions::BeginOnly(finalTransitions);
  }

 private:
  Ref<Transition> finalTransitions;
  bool solved = false;

  COMPONENT(Level102CellManager, DragTargetCollisionCellManager)
};
FIELDS(Level102CellManager, finalTransitions)

// First the guards, then the balcony.
class Level828CellManager : public DragTargetCollisionCellManager {
 public:
  void OnFrame() override {
    constexpr int Guards = 2;
    // Levels with a skeleton skip this stage altogether. In the others the balcony can't be hit
    // until both guards are done, provided that the scene starts with its collider off.
    if (_skeletonAnimationController || stepSize != Guards || std::exchange(balconyActive, true)) return;
    balconyCollider->SetEnabled(true);
    Transitions::BeginOnly(wayClears);
  }

 private:
  Ref<Collider> balconyCollider;
  Ref<Transition> wayClears;
  bool balconyActive = false;

  COMPONENT(Level828CellManager, DragTargetCollisionCellManager)
};
FIELDS(Level828CellManager, (balconyCollider, Needed()), wayClears)
