/*
 * Runs five puzzle levels, each as a cell manager, and two machine parts, a reel and a wheel, that
 * keep turning by themselves once started. Clicks, swipes and drags come in through public methods
 * or subscribed events, and OnFrame, tweens or a Routine carry out what takes time. Where a second
 * input could disturb a movement, a state value, a flag or a switched-off drag turns it down. The
 * compass and the mirrors answer a mistake with EndWithFailure and then restore what was there,
 * while the claw just drops the wrong toy again. The drawing level leaves the judging to its base
 * class.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/kinds/DrawCompleteCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"

// Wembo's journey: episodes with a game of their own.

// The lock of his door is a compass: it turns to every digit that is typed.
class WJLevel8CellManager : public BaseCellManager {
 public:
  // The digit is also the index into CompassButtons, so that list has to run 0, 1, 2 and so on. A
  // click during a turn or a check is dropped, not kept for later.
  void OnButtonClicked(int digit) {
    if (CurrentCellState != WjCell8CompassState::None || digit < 0 || digit >= CompassButtons.Count()) return;
    Transitions::BeginSet(CompassButtons[digit]);
    // The digit is not in the text yet, so the sum of both is compared. That way success is
    // announced before the compass begins to turn; Evaluate compares again when the digit has been
    // added.
    if (PasswordText->text + std::to_string(digit) == Code) AnnounceSuccess();
    Start(TurnTo(digit));
  }
  // With digits entered the cross only takes these away.
  void MinimizeThirdPanel() {
    // A turn under way still has its digit to append, so clearing the text in the middle of it
    // would leave that digit standing alone.
    if (CurrentCellState != WjCell8CompassState::None) return;
    if (PasswordText->text.empty()) Transitions::BeginSet(closing);
    else PasswordText->text.clear();
  }

 private:
  enum class WjCell8CompassState { None, CompassMoving, EvaluatingEntry, Finalized };

  // Turns by at most spinSpeed * dt a frame, so at 100 degrees a second a half turn takes about
  // 1.8 seconds. The digit shows up in the text after the compass has arrived.
  Routine TurnTo(int digit) {
    CurrentCellState = WjCell8CompassState::CompassMoving;
    Vector2 way = CompassButtons[digit]->LocalPosition();
    // Angle 0 means straight up here, while atan2 counts from the right. A button at (100, 0)
    // gives 0 - 90 = -90, one at (0, 100) gives 90 - 90 = 0.
    float target = std::atan2(way.y, way.x) / DegreesToRadians - 90;
    for (float rest = WayTo(target); std::fabs(rest) >= 1; rest = WayTo(target)) {
      Show(Compass->LocalAngles().z + Clamp(rest, -spinSpeed * Time::dt, spinSpeed * Time::dt));
      co_await NextFrame{};
    }
    // The loop ends with less than a degree to go; this takes away the rest.
    Show(target);
    PasswordText->text += std::to_string(digit);
    // Has to come before Evaluate is started, which sets a state of its own that this line could
    // otherwise overwrite.
    CurrentCellState = WjCell8CompassState::None;
    if (PasswordText->text.size() == Code.size()) Start(Evaluate());
  }
  // A right entry leaves the state at Finalized, and nothing sets it back, so digits and cross
  // stay dead during the ending. A wrong one can be read for half a second before it is cleared
  // and input opens again.
  Routine Evaluate() {
    constexpr float Pause = 0.5f;
    CurrentCellState = WjCell8CompassState::EvaluatingEntry;
    if (PasswordText->text == Code) {
      CurrentCellState = WjCell8CompassState::Finalized;
      Transitions::BeginSet(ending);
      EndWithSuccess(endingTime);
      co_return;
    }
    EndWithFailure();
    co_await RealSeconds{Pause};
    PasswordText->text.clear();
    CurrentCellState = WjCell8CompassState::None;
  }
  // The shorter way round, between -180 and 180. From 170 to -170 the difference is -340, and the
  // remainder makes it 20.
  float WayTo(float angle) const { return std::remainder(angle - Compass->LocalAngles().z, 360.0f); }
  void Show(float angle) { Compass->SetLocalAngles({0, 0, angle}); }

  static inline const std::string Code = "7319";
  Ref<SceneObject> Compass, closing, ending;
  List<Ref<SceneObject>> CompassButtons;  // each writes its number
  Ref<RichText> PasswordText;
  float spinSpeed = 100;  // degrees a second
  float endingTime = 1.6f;
  WjCell8CompassState CurrentCellState = WjCell8CompassState::None;

  COMPONENT(WJLevel8CellManager, BaseCellManager)
};
FIELDS(WJLevel8CellManager, (Compass, Needed()), closing, ending, CompassButtons, (PasswordText, Needed()), spinSpeed,
       endingTime, OnButtonClicked, MinimizeThirdPanel)

// Something pink is under the mud. A SwipeListener on the same object has an area for each spot of dirt.
class WJlevel12CellManager : public BaseCellManager {
 public:
  void DisplaySecondPanel() { Transitions::BeginSet(secondPanel); }
  // The level ends here and not in OnSwipe: when the last spot is wiped just the cleaned
  // transition starts, and success waits for this call.
  void DisplayThirdPanel() {
    constexpr float Pause = 2;
    Transitions::BeginSet(thirdPanel);
    EndWithSuccess(Pause);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Comes before the subscription, because OnSwipe looks up isClean by area.
    isClean.assign(dirts.size(), false);
    object->Get<SwipeListener>()->OnFingerSwipeEvent.Add(this, &WJlevel12CellManager::OnSwipe);
  }
  // The sponge wipes whatever it is dragged over.
  void OnFrame() override {
    // The old place is exchanged on frames without a drag too. Otherwise the first frame of a new
    // drag would take everything since the last one for its direction.
    Vector2 place = sponge->object->WorldPosition(), way = place - std::exchange(spongePlace, place);
    if (!sponge->isDragging || way == Vector2()) return;
    for (int i = 0; i < dirts.Count(); ++i) {
      // Measured in the dirt's own space, so a turned or scaled spot is tested along its own
      // sides. One of 80 by 60 reaches 40 and 30 from its middle.
      Vector2 spot = dirts[i]->object->ToLocal(place), half = dirts[i]->object->Size() / 2;
      if (std::fabs(spot.x) < half.x && std::fabs(spot.y) < half.y) OnSwipe(SwipeListener::GetSwipeDirection(way), i);
    }
  }

 private:
  // Swipes and sponge both end up here, with area as the index into dirts. The mark is set at once
  // and not when the fill has run out, so a spot that is crossed for several frames is wiped once.
  void OnSwipe(char direction, int area) {
    if (area < 0 || area >= dirts.Count() || isClean[area]) return;
    isClean[area] = true;
    Wipe(dirts[area], direction);
    if (isClean.Contains(false)) return;
    // The spot wiped last needs WipeTime to vanish, and what follows waits for it.
    Later(this, WipeTime, [this] { Transitions::BeginSet(cleaned); });
  }
  // The dirt goes with the finger.
  void Wipe(const Ref<Image>& dirt, char direction) {
    dirt->type = ImageType::Filled;
    // With 'U' the image keeps the fill method and origin it has. Otherwise E and W empty it
    // sideways and the rest vertically, with origin 1 for E and N and 0 for the others, so
    // opposite swipes empty it from opposite sides.
    if (direction != 'U') {
      dirt->fillMethod = direction == 'E' || direction == 'W' ? FillMethod::Horizontal : FillMethod::Vertical;
      dirt->fillOrigin = direction == 'E' || direction == 'N';
    }
    Tweens::Field(dirt, &Image::fillAmount, 0, WipeTime)->SetEase(Ease::Linear);
  }

  static constexpr float WipeTime = 0.5f;
  List<Ref<Image>> dirts;
  Ref<Drag> sponge;
  Vector2 spongePlace;
  Ref<SceneObject> cleaned, secondPanel, thirdPanel;  // what then moves
  List<bool> isClean;

  COMPONENT(WJlevel12CellManager, BaseCellManager)
};
FIELDS(WJlevel12CellManager, dirts, (sponge, Needed()), cleaned, secondPanel, thirdPanel, DisplaySecondPanel,
       DisplayThirdPanel)

// Everybody to their own mirror: a picture fits the one that shows the same. It lies in a frame that can be lifted.
class RazovuJourney20CellManager : public BaseCellManager {
 public:
  // Notes where each draggable thing starts, before anything has moved. A Collider tells the two
  // kinds apart: with one it is a picture looking for its mirror, without one it is a frame.
  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& drag : object->GetAllDown<Drag>()) {
      homes.push_back({drag->object, drag->object->anchoredPosition, drag->object->localScale});
      if (drag->object->Get<Collider>()) {
        // LookUp runs a little later and asks again whether the drag is enabled, so a picture that
        // has been paired in the meantime is left alone.
        drag->end.Add(this, [this, thing = drag->object] { Later(this, 0, [this, thing] { LookUp(thing); }); });
      } else {
        drag->begin.Add(this, [frame = drag->object] { Tweens::KillAll(frame); });
        // The entry is copied into the callback; a reference into homes would dangle as soon as
        // the list grows.
        drag->end.Add(this, [this, frame = homes.back()] { HangBack(frame); });
      }
    }
  }
  // The picture comes first in the pair, the mirror second. LookUp and HangBack go through here as
  // well, so the same checks hold for them. A switched-off drag marks a picture that is travelling
  // or matched.
  void NextStepWithInteraction(const List<Ref<SceneObject>>& pair) override {
    if (pair.Count() != 2 || stepSize >= questionStepSize || !Hangs(*pair[1])) return;
    auto drag = pair[0]->Get<Drag>();
    if (!drag || !drag->IsEnabled()) return;  // on its way it crosses others
    drag->EndDrag();
    drag->SetEnabled(false);
    bool isRight = pair[0]->Get<Image>()->sprite == pair[1]->Get<Image>()->sprite;
    Travel(pair[0], pair[1], isRight);
    if (isRight) Match(pair);
    else Later(this, TimeOfMistake, [this, thing = pair[0]] { ComeBack(thing); });
  }

 private:
  // Travel has four steps of PhaseTime, 4 * 0.5 = 2 seconds, and TimeOfMistake is just as long, so
  // a wrong picture is sent back when it has gone through them. Change one and the other has to
  // follow.
  static constexpr float PhaseTime = 0.5f, TimeOfMistake = 2;
  struct Home {
    Ref<SceneObject> thing;
    Vector2 place;
    Vector3 scale;
  };

  // Whoever is set on the floor before his own mirror needn't be lifted to it.
  void LookUp(const Ref<SceneObject>& thing) {
    if (!thing->Get<Drag>()->IsEnabled()) return;
    if (auto mirror = TwinOf(thing); mirror && IsAbove(*mirror->Parent(), *thing))
      NextStepWithInteraction({thing, mirror});
  }
  // A mirror that was brought to whom it shows goes back to the wall, and he goes with it.
  void HangBack(const Home& frame) {
    auto mirror = frame.thing->Child(0), owner = TwinOf(mirror);
    // Asked before the frame flies off, since the answer depends on where it was let go. The
    // pairing waits for the landing, because a mirror that doesn't hang is refused.
    bool isBrought = owner && IsAbove(*frame.thing, *owner);
    auto flight = FlyHome(frame.thing, frame.place);
    if (isBrought) flight->OnComplete([this, owner, mirror] { NextStepWithInteraction({owner, mirror}); });
  }
  // Height doesn't count, just the distance sideways: 149 is near enough, 150 is not.
  static bool IsAbove(const SceneObject& frame, const SceneObject& thing) {
    constexpr float Near = 150;
    return std::fabs(frame.anchoredPosition.x - thing.anchoredPosition.x) < Near;
  }
  // Within one unit of its first place a frame counts as hanging; one that is held or still flying
  // further off does not.
  bool Hangs(const SceneObject& mirror) const {
    return std::any_of(homes.begin(), homes.end(), [frame = mirror.Parent()](auto& home) {
      return home.thing == frame && (frame->anchoredPosition - home.place).Length() < 1;
    });
  }
  // The twin is the first other object with a Collider and the same sprite, so each object with a
  // Collider needs an Image. Both callers cope with null.
  Ref<SceneObject> TwinOf(const Ref<SceneObject>& thing) const {
    for (auto& collider : object->GetAllDown<Collider>())
      if (collider->object != thing && collider->object->Get<Image>()->sprite == thing->Get<Image>()->sprite)
        return collider->object;
    return nullptr;
  }
  // Whoever sees his own picture turns to it.
  void Travel(const Ref<SceneObject>& thing, const Ref<SceneObject>& target, bool isRight) {
    constexpr float Proud = 1.2f;
    // Brings the thing to the width of the mirror's picture: 200 wide before one of 100 at scale
    // 1, it gets 0.5. A negative x scale of the mirror carries over and flips him, but not before
    // a wrong mirror.
    Vector3 scale = target->localScale * (target->Size().x / thing->Size().x);
    if (!isRight) scale.x = std::fabs(scale.x);
    Sequence::Make(thing)
        ->Append(Tweens::MoveAnchored(thing, object->ToLocal(target->ToWorld({})), PhaseTime))
        ->AppendCallback([this] { Transitions::PlaySound(rotationSfx); })
        ->Append(Tweens::Rotate(thing, target->Parent()->LocalAngles(), PhaseTime))
        ->Append(Tweens::Scale(thing, thing->localScale * Proud, PhaseTime))
        ->Append(Tweens::Scale(thing, scale, PhaseTime));
  }
  // Without colliders neither of the two is found by TwinOf again, and the frame can no longer be
  // lifted. After the last pair the closing movement waits 2 seconds for Travel, and
  // EndWithSuccess gets 2 + 1.5 = 3.5.
  void Match(const List<Ref<SceneObject>>& pair) {
    for (auto& thing : pair) Destroy(thing->Get<Collider>());
    pair[1]->Parent()->Get<Drag>()->SetEnabled(false);
    Transitions::BeginSet(pair[1]);
    if (++stepSize < questionStepSize) return;
    Later(this, 4 * PhaseTime, [this] { Transitions::BeginSet(effectedObject); });
    EndWithSuccess(4 * PhaseTime + finalTranstionEndTime);
  }
  void ComeBack(const Ref<SceneObject>& thing) {
    EndWithFailure();
    // What is left of Travel would pull against the way home. The angle goes to zero because Home
    // keeps none, and the drag comes back on arrival, so nothing is paired on the way.
    Tweens::KillAll(thing);
    for (auto& home : homes) {
      if (home.thing != thing) continue;
      Tweens::Rotate(thing, {}, PhaseTime);
      Tweens::Scale(thing, home.scale, PhaseTime);
      Tweens::MoveAnchored(thing, home.place, PhaseTime)->OnComplete([thing] { thing->Get<Drag>()->SetEnabled(true); });
    }
  }

  float finalTranstionEndTime = 1.5f;
  Ref<SceneObject> effectedObject;  // what moves in the end
  Ref<SoundClip> rotationSfx;
  List<Home> homes;

  COMPONENT(RazovuJourney20CellManager, BaseCellManager)
};
FIELDS(RazovuJourney20CellManager, finalTranstionEndTime, effectedObject, rotationSfx)

// The whale jumps through what is drawn: the circle lights up where it is.
class RazovuJourney21CellManager : public DrawCompleteCellManager {
 public:
  void UpdateCycleInputSuccessState() override {
    // Taken before the base class handles the success, so the glimpse is placed by the points as
    // they were drawn.
    auto centre = DrawLineControllerComponent->GetCenterOfPoints();
    DrawCompleteCellManager::UpdateCycleInputSuccessState();
    Glimpse(hiddenImage, centre, 0);
  }

 private:
  Ref<Image> hiddenImage;

  COMPONENT(RazovuJourney21CellManager, DrawCompleteCellManager)
};
FIELDS(RazovuJourney21CellManager, hiddenImage)

// A reel of a slot machine: its symbols run past the window as long as the lever is held, and slow down after it.
class WJLevel23SlotController : public Component {
 public:
  // The speed is kept from before: after a stop the reel starts again from leastSpeed, not from
  // zero.
  void Spin() { currentSlotState = SlotState::Spinning; }
  void SlowDown() {
    if (currentSlotState == SlotState::Spinning) currentSlotState = SlotState::SlowingDown;
  }

  void OnFrame() override {
    if (currentSlotState == SlotState::Idle || !clue) return;
    bool isSpinning = currentSlotState == SlotState::Spinning;
    // From 0 to 2000 takes two thirds of a second, from there down to 100 about 6.3 seconds. While
    // slowing, the speed is held at leastSpeed or above, so the reel creeps on until the clue
    // comes round.
    if (isSpinning) speed = std::min(speed + spinAcceleration * Time::dt, spinMaxSpeed);
    else speed = std::max(speed - spinDeceleration * Time::dt, leastSpeed);
    float step = speed * Time::dt;
    Move(isClockwise ? -step : step);
    // The clue moves one step a frame, so it can't jump over a band of one step on either side of
    // the middle. The last Move then shifts the whole reel by what is missing, which keeps the
    // spacing.
    bool mayStop = !isSpinning && speed <= leastSpeed && std::fabs(clue->anchoredPosition.y) <= step;
    if (!mayStop) return;
    currentSlotState = SlotState::Idle;
    Move(-clue->anchoredPosition.y);
  }

 private:
  enum class SlotState { Idle, Spinning, SlowingDown };
  static constexpr float MIN_SPEED = 100;

  // What leaves on one side comes in again on the other.
  void Move(float way) {
    // Five items 150 apart make a length of 750. One that gets to -380 is past -375 and comes in
    // again at 370.
    float length = spacing * static_cast<float>(Items.Count());
    for (auto& item : Items) {
      float& y = item->anchoredPosition.y;
      y += way;
      if (std::fabs(y) > length / 2) y -= std::copysign(length, y);
    }
  }

  List<Ref<SceneObject>> Items;  // evenly spaced around the middle of the window
  Ref<SceneObject> clue;         // the one of them at which it stops
  bool isClockwise = true;       // downwards
  float spacing = 150, speed = 0;
  float spinMaxSpeed = 2000, spinAcceleration = 3000, spinDeceleration = 300;
  float leastSpeed = MIN_SPEED;  // at which it may stop
  SlotState currentSlotState = SlotState::Idle;

  COMPONENT(WJLevel23SlotController, Component)
};
FIELDS(WJLevel23SlotController, Items, clue, isClockwise, spacing, spinMaxSpeed, spinAcceleration, spinDeceleration,
       leastSpeed, Spin, SlowDown)

// Faster and faster while its button is held, then slowly to a stop.
class FortuneWheel : public Component {
 public:
  void StartRoulette() { isHeld = true, speed = spinStartSpeed; }
  void StopRoulette() { isHeld = false; }

  void OnFrame() override {
    constexpr float Gain = 50, Loss = 90;  // degrees a second, each second
    // The last loss can take the speed a little below zero; tested before the turning, it never
    // turns the wheel backwards. From 300 it runs out in about 3.3 seconds.
    if (speed <= 0) return;
    object->SetLocalAngles(object->LocalAngles() + Vector3{0, 0, speed * Time::dt});
    if (!isHeld) speed -= Loss * Time::dt;
    else if (speed < spinMaxSpeed) speed += Gain * Time::dt;
  }

 private:
  float spinStartSpeed = 30, spinMaxSpeed = 300, speed = 0;
  bool isHeld = false;

  COMPONENT(FortuneWheel, Component)
};
FIELDS(FortuneWheel, spinStartSpeed, spinMaxSpeed, StartRoulette, StopRoulette)

// One of the toys snores; the claw has to find it.
class WJLevel23CellManager : public BaseCellManager {
 public:
  void StartGoingLeft() { way = -1; }
  void StopGoingLeft() { Stop(-1); }
  void StartGoingRight() { way = 1; }
  void StopGoingRight() { Stop(1); }
  void BeginClawTransition() {
    if (isGrabbing) return;
    isGrabbing = true;
    Start(Grab());
  }

  void OnFrame() override {
    if (!ClawMechanism->IsActiveInHierarchy()) way = 0;  // closed with a finger still on a button
    if (way == 0 || isGrabbing) return;
    float x = ClawMechanism->anchoredPosition.x + static_cast<float>(way) * clawSpeed * Time::dt;
    ClawMechanism->anchoredPosition.x = Clamp(x, Left(), Right());
  }

 private:
  static constexpr int Sleeper = 3;
  static constexpr float WayDown = 0.5f, WayUp = 0.75f;

  float Left() const { return clawLeftMost->anchoredPosition.x; }
  float Right() const { return clawRightMost->anchoredPosition.x; }
  // Letting go ends just the button's own direction. With left held, right pressed and left
  // released, way is already 1 and the claw goes on to the right.
  void Stop(int direction) {
    if (way == direction) way = 0;
  }
  // Divides the claw's range evenly among the toys. From -300 to 300 with six of them, a claw at
  // 50 has a share of 0.583, times 6 is 3.5, so toy 3. At the right end the result is one past the
  // list and becomes -1, as does a range without length.
  int ToyUnderClaw() const {
    float length = Right() - Left();
    if (!(length > 0)) return -1;
    float share = (ClawMechanism->anchoredPosition.x - Left()) / length;
    int toy = static_cast<int>(share * static_cast<float>(toys.Count()));
    return toy < toys.Count() ? toy : -1;
  }
  // The toy is settled before the claw moves, and success is announced at once. On the way to the
  // ending isGrabbing stays true, so the claw can't be started again.
  Routine Grab() {
    int index = ToyUnderClaw();
    if (index == Sleeper) AnnounceSuccess();
    auto drag = ClawMechanism->Get<Drag>();
    if (drag) drag->EndDrag(), drag->interactable = false;
    auto place = ClawMechanism->anchoredPosition;
    Tweens::MoveAnchored(ClawMechanism, place - Vector2{0, depth}, WayDown);
    co_await Seconds{WayDown};
    auto toy = index < 0 ? nullptr : toys[index];
    // Read while the toy still hangs in its old parent, as the position counts from there. For the
    // same reason it is given back to toysCollection before it moves home.
    auto home = toy ? toy->anchoredPosition : Vector2();
    if (toy) toy->SetParent(ClawMechanism), Tweens::MoveAnchoredAxis(toy, Axis::X, 0, 0.1f);
    Tweens::MoveAnchored(ClawMechanism, place, WayUp);
    if (index == Sleeper) {
      Transitions::BeginSet(ending);
      EndWithSuccess(endingTime);
      co_return;
    }
    co_await Seconds{WayUp};
    if (toy) {
      toy->SetParent(toysCollection);
      Tweens::MoveAnchored(toy, home, WayDown)->SetEase(Ease::InQuad);
    }
    isGrabbing = false;
    if (drag) drag->interactable = true;
  }

  Ref<SceneObject> ClawMechanism, clawLeftMost, clawRightMost, toysCollection, ending;
  List<Ref<SceneObject>> toys;  // from left to right
  float clawSpeed = 450, depth = 260, endingTime = 2;
  int way = 0;
  bool isGrabbing = false;

  COMPONENT(WJLevel23CellManager, BaseCellManager)
};
FIELDS(WJLevel23CellManager, ClawMechanism, (clawLeftMost, Needed()), (clawRightMost, Needed()), toysCollection, ending,
       toys, clawSpeed, depth, endingTime, StartGoingLeft, StopGoingLeft, StartGoingRight, StopGoingRight,
       BeginClawTransition)
