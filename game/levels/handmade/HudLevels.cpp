#include "engine/animation/Animator.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/foundation/TransformUtil.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/kinds/Finale.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FliesHome.hpp"
#include "game/levels/framework/toolkit/LevelCharacter.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/UIManager.hpp"

using Core::Managers::LevelManager, Core::UI::UIManager;
namespace Tag = Core::Tag;

// What solves these is not in the level but on the game's own screen. Where the screen has no such thing, the level
// brings one.

namespace {

Ref<Sprite> IconOf(const char* tag) {
  auto screens = UIManager::Instance();
  return screens ? screens->GameScreen()->GetIcon(tag) : nullptr;
}

void TakeAwayMovement(const Ref<SceneObject>& thing) {
  Freeze(thing);
  if (auto circle = thing->Get<CircleCollider>()) Destroy(circle);
}

}  // namespace

// Two presents are missing.
class GiftLevelManager : public BaseCellManager {
 public:
  void OnCreated() override {
    BaseCellManager::OnCreated();
    giftSize = gift1->object->Size();
    Borrow(gift1, Tag::GiftIcoRewarded);
    Borrow(gift2, Tag::GiftIcoInsta);
  }
  void OnDestroyed() override {
    for (auto& gift : {gift1, gift2})
      if (gift && !gift->object->IsBelow(*object)) Destroy(gift->object);
  }

 protected:
  // A moment later, when the game's screen stands still.
  void Borrow(const Ref<Image>& gift, const char* tag) {
    constexpr float Pause = 1.5f;
    if (auto icon = IconOf(tag)) gift->sprite = icon;
    auto source = FindByTag(tag);
    if (!source) return;
    gift->color.a = 0, gift->takesTouches = false;
    Later(this, Pause, [gift, source] {
      if (source) {
        gift->object->SetWorldPosition(source->WorldPosition());
        gift->object->SetParent(source);
        gift->object->localScale = {1, 1, 1};  // the screen may still be growing
        if (auto picture = source->Get<Image>()) gift->sprite = picture->sprite, gift->object->SetSize(source->Size());
      }
      gift->color = {1, 1, 1, 1}, gift->takesTouches = true;
    });
  }
  // On the game's screen it was as small as the picture there.
  void Unpack(const Ref<SceneObject>& gift) {
    TakeAwayMovement(gift);
    gift->SetSize(giftSize);
  }
  void TakeBack() {
    for (auto& gift : {gift1, gift2}) gift->object->SetParent(object);
  }

  Ref<Image> gift1, gift2;
  Ref<SceneObject> finalTransition;
  float finalTransitionWaitTime = 1;
  Vector2 giftSize;

 private:
  COMPONENT(GiftLevelManager, BaseCellManager)
};
FIELDS(GiftLevelManager, gift1, gift2, finalTransition, finalTransitionWaitTime)

// Any present will do.
class Level313CellManager : public GiftLevelManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize) return;
    Unpack(gos[0]);
    Freeze(gos[1]);  // full
    Tweens::Move(gos[0], gos[1]->WorldPosition(), PlacingTime);
    Transitions::BeginSetOnChild(gos[0], 0);
    if (++stepSize < questionStepSize) return;
    Transitions::BeginSet(finalTransition);
    TakeBack();
    EndWithSuccess(finalTransitionWaitTime);
  }

  void OnCreated() override {
    GiftLevelManager::OnCreated();
    if (auto icon = IconOf(Tag::GiftIcoRewarded)) giftFinal->sprite = icon;
  }

 private:
  static constexpr float PlacingTime = 0.2f;

  Ref<Image> giftFinal;  // one more for the others

  COMPONENT(Level313CellManager, GiftLevelManager)
};
FIELDS(Level313CellManager, (giftFinal, Needed()))

// Who gets which present.
class Level314PlayerId : public Component {
 public:
  int playerID = 0;

  COMPONENT(Level314PlayerId, Component)
};
FIELDS(Level314PlayerId, playerID)

// Each present fits one of two.
class Level314CellManager : public GiftLevelManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    constexpr float PlacingTime = 0.4f;
    if (stepSize >= questionStepSize) return;
    auto gift = gos[0], place = gos[1];
    auto own = gift->Get<Level314PlayerId>(), wanted = place->Get<Level314PlayerId>();
    if (!own || !wanted || own->playerID != wanted->playerID) return Transitions::BeginSet(place);
    Unpack(gift);
    Tweens::Move(gift, place->WorldPosition(), PlacingTime)->OnComplete([gift] {
      Transitions::BeginSetOnChild(gift, 0);
    });
    if (++stepSize < questionStepSize) return;
    LaterScaled(this, PlacingTime, [this] { TakeBack(); });
    StartFinale(*this, finalTransition, finalTransitionWaitTime, 0);
  }
  void OnHiddenGiftDragBegin() {
    LogOf(*this).Debug("Gift1 drag start.");
    isHiddenGiftDragged = true;
  }
  void OnHiddenGiftDragEnd() {
    LogOf(*this).Debug("Gift1 drag end.");
    isHiddenGiftDragged = false;
  }

  void OnCreated() override {
    GiftLevelManager::OnCreated();
    if (!FindByTag(Tag::GiftIcoRewarded)) ClampHiddenGift();
  }
  void OnFrame() override {
    if (!isHiddenGiftDragged || isHiddenGiftClamped) return;
    if (object->ToLocal(gift1->object->WorldPosition()).y <= dragGift2->minY) return;
    ClampHiddenGift();
    gift1->object->SetSize(giftSize);
    gift1->object->Get<FliesHome>()->SettleAt(freePlace);
  }

 private:
  // Once it has come up into the level it stays there, as the other one does.
  void ClampHiddenGift() {
    LogOf(*this).Debug("Gift1 clamped.");
    gift1->object->SetParent(object);
    dragGift1->clampX = dragGift2->clampX, dragGift1->minX = dragGift2->minX, dragGift1->maxX = dragGift2->maxX;
    dragGift1->clampY = dragGift2->clampY, dragGift1->minY = dragGift2->minY, dragGift1->maxY = dragGift2->maxY;
    isHiddenGiftClamped = true;
  }

  Ref<Drag> dragGift1, dragGift2;
  Vector2 freePlace;  // of the hidden gift, once it is in the level
  bool isHiddenGiftDragged = false, isHiddenGiftClamped = false;

  COMPONENT(Level314CellManager, GiftLevelManager)
};
FIELDS(Level314CellManager, (dragGift1, Needed()), (dragGift2, Needed()), freePlace, OnHiddenGiftDragBegin,
       OnHiddenGiftDragEnd)

// Copies of the game's own pictures of one kind lie over them and can be dragged. The pictures come back in the end.
class BorrowedIconLevelManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    sources = FindAllByTag(borrowedTag);
    if (!sources.empty() && backupPlace) backupPlace->SetWorldPosition(sources[0]->WorldPosition());
    for (int i = 0; i < std::max(copiesNeeded, sources.Count()); ++i)
      AddCopy(sources.empty() ? backupPlace : sources[i % sources.Count()]);
    if (hidesSources) ShowSources(false);
  }
  void OnDestroyed() override {
    if (hidesSources) ShowSources(true);
    for (auto& copy : copies)
      if (copy) Destroy(copy);
  }
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    constexpr float PlacingTime = 0.3f, UntilSuccess = 0.9f;
    if (gos.Count() != 2 || IsFinished()) return;
    for (auto& thing : gos) TakeAwayMovement(thing);
    if (placedWidth > 0) {
      float scale = placedWidth / gos[0]->Size().x;
      Tweens::Scale(gos[0], {scale, scale, 1}, PlacingTime);
    }
    Tweens::Move(gos[0], gos[1]->WorldPosition(), PlacingTime)->OnComplete([copy = gos[0], place = gos[1]] {
      copy->SetWorldPosition(place->WorldPosition());  // it may have moved meanwhile
      copy->SetParent(place);                          // and moves with it
    });
    Transitions::BeginSet(gos[0]);
    if (++placed < copiesNeeded) return;
    LaterScaled(this, UntilSuccess, [this] {
      if (skeletonController) skeletonController->SetSuccess();
      Transitions::BeginSet(finalTransition);
    });
    OnAllPlaced(UntilSuccess);
  }

 protected:
  virtual void OnAllPlaced(float endingBegins) {
    ExpectStep();
    LaterScaled(this, endingBegins + endingTime, [this] { NextStep(); });
  }
  bool IsFinished() const { return placed == copiesNeeded; }

  Ref<LevelCharacter> skeletonController;  // who is glad of it

 private:
  // Beside the picture, so that a finger finds it there.
  void AddCopy(const Ref<SceneObject>& place) {
    auto copy = Copy(copyTemplate, place->Parent());
    copies.Add(copy);
    AnswerDrags(copy);
    copy->SetSiblingIndex(place->SiblingIndex() + 1);
    auto picture = copy->Get<Image>();
    if (auto icon = IconOf(borrowedTag.c_str())) picture->sprite = icon;
    Core::Utility::TransformUtil::EquateUiRect(copy, place, {});
    // Where the button around it is still growing there are no places in the world.
    Core::Utility::TransformUtil::SetAnchors(copy, place->anchorMin, place->anchorMax);
    copy->anchoredPosition = place->anchoredPosition;
    if (appearsAfter > 0) Later(this, appearsAfter, [copy] { copy->SetActive(true); });
    else copy->SetActive(true);
  }
  void ShowSources(bool on) {
    for (auto& source : sources)
      if (auto picture = source ? source->Get<Image>() : nullptr) picture->visible = on;
  }

  std::string borrowedTag;
  int copiesNeeded = 1;
  bool hidesSources = true;
  float appearsAfter = 0;  // seconds
  float placedWidth = 0;   // on its target; 0: as wide as on the game's screen
  float endingTime = 2;    // until the step counts
  Ref<SceneObject> copyTemplate, backupPlace, finalTransition;
  List<Ref<SceneObject>> sources, copies;
  int placed = 0;

  COMPONENT(BorrowedIconLevelManager, BaseCellManager)
};
FIELDS(BorrowedIconLevelManager, borrowedTag, copiesNeeded, hidesSources, appearsAfter, placedWidth, endingTime,
       copyTemplate, backupPlace, finalTransition, skeletonController)

// A shop that is still open, and has to be larger.
class Level810CellManager : public BorrowedIconLevelManager {
 public:
  void OnFrame() override {
    constexpr float Enough = 1.5f;
    auto pinch = shield->Get<PinchGesture>();
    if (!pinch || shield->localScale.x <= Enough) return;
    Destroy(pinch);
    Transitions::BeginSet(opening);
  }

 private:
  // The opening calls NextStep.
  void OnAllPlaced(float) override {}

  Ref<SceneObject> shield;  // has a PinchGesture
  Ref<SceneObject> opening;

  COMPONENT(Level810CellManager, BorrowedIconLevelManager)
};
FIELDS(Level810CellManager, (shield, Needed()), opening)

// The film is the game's own video button.
namespace Levels::_1213::Scripts {

class Level1213SkeletonController : public LevelCharacter {
 public:
  Level1213SkeletonController() { successLoops = true; }

  COMPONENT(Level1213SkeletonController, LevelCharacter)
};
FIELDS(Level1213SkeletonController)

class Level1213CellManager : public BorrowedIconLevelManager {
  COMPONENT(Level1213CellManager, BorrowedIconLevelManager)
};
FIELDS(Level1213CellManager)

}  // namespace Levels::_1213::Scripts

// The ride costs one of the player's own coins.
namespace Levels::_1215::Scripts {

class Level1215SkeletonController : public LevelCharacter {
 public:
  Level1215SkeletonController() { idleLoops = false; }

  COMPONENT(Level1215SkeletonController, LevelCharacter)
};
FIELDS(Level1215SkeletonController)

class Level1215CellManager : public BorrowedIconLevelManager {
 public:
  void SetIdle() {
    if (!IsFinished() && skeletonController) skeletonController->SetIdle();
  }

  COMPONENT(Level1215CellManager, BorrowedIconLevelManager)
};
FIELDS(Level1215CellManager, SetIdle)

}  // namespace Levels::_1215::Scripts

// A car without wheels runs on other people's feet.
class Level28CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize >= questionStepSize) return;
    LogOf(*this).Debug("Player: " + gos[0]->name + " Target: " + gos[1]->name);
    for (auto& thing : gos) Freeze(thing);  // no second wheel fits there
    Tweens::Move(gos[0], gos[1]->WorldPosition(), 0.2f);
    Transitions::BeginSet(gos[0]);
    ++stepSize;
  }
  void StopCar() {
    stopButton->interactable = false;
    CarAnim->SetTrigger("stop");
    afterCarRepair->SetActive(false);
    carStop->Play();
    Start(stepSize == questionStepSize ? End() : DriveOn());
  }

 private:
  Routine DriveOn() {
    co_await Seconds{1};
    afterCarRepair->SetActive(true);
    co_await Seconds{2.3f};
    CarAnim->SetTrigger("move");
    stopButton->interactable = true;
  }
  Routine End() {
    MenAnim->SetTrigger("move");
    AnnounceSuccess();
    co_await Seconds{1};
    carRepair->Play();
    co_await Seconds{3};
    EndWithSuccess();
  }

  Ref<Animator> CarAnim, MenAnim;
  Ref<SoundSource> carRepair, carStop;
  Ref<SceneObject> afterCarRepair;  // what is seen a moment after it was stopped in vain
  Ref<Button> stopButton;

  COMPONENT(Level28CellManager, BaseCellManager)
};
FIELDS(Level28CellManager, (CarAnim, Needed()), (MenAnim, Needed()), (carRepair, Needed()), (carStop, Needed()),
       (afterCarRepair, Needed()), (stopButton, Needed()), StopCar)
