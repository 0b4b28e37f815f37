/*
 * Plays the river puzzle: characters sit in slots, and slot membership decides where each one is
 * and whether thieves are alone. Drops and taps both lead to Board or Land, which end in Place,
 * while the boat goes through TryMoveBoat and then Arrive. Arrive compares the banks and either
 * lets the game go on or calls Lose, which starts ResetGame after a pause. The flag isBoatMoving
 * locks out moves during a crossing and also between a loss and the reset. The level is solved
 * once all characters have slots on the right bank.
 */
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/touch/Drag.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

using Core::Managers::AudioManager;

// Somebody who wants to cross: an officer or a thief.
class RiverCrossingCharacterBehaviour : public Component {
 public:
  bool isPolice = false;
  // It keeps its value during a drag, so a refused drop can still send the character back.
  Ref<SceneObject> slot;  // where it stands or sits

  // Slot and parent change together and must stay in step: some checks compare the slot, others
  // count the children of a place.
  void StandIn(Ref<SceneObject> place) {
    slot = place;
    object->SetParent(place, Keep::Local);
    object->SetLocalPosition({});
    object->SetLocalAngles({});
  }
  // Thieves run off to that side after a moment, officers look after them. 0: in the boat.
  void Fail(int side, float moment) {
    // Side is -1 for left and 1 for right. Taking the absolute value first makes the result
    // independent of an earlier flip, and 0 is left out because it would flatten the figure.
    if (side) skeletonGraphic->scaleX = static_cast<float>(side) * std::fabs(skeletonGraphic->scaleX);
    skeletonGraphic->Play(failAnimation);
    if (side) _audioSourceSfx->Play();
    if (!side || isPolice) return;
    auto run = Tweens::MoveAnchoredAxis(object, Axis::X, escapeOffsetX * static_cast<float>(side), escapeMoveDuration);
    // The tween is kept so that Calm can end it, even while the interval is still running.
    escape = Sequence::Make(object)->AppendInterval(moment)->Append(run->SetEase(Ease::InQuad));
  }
  // Undoes Fail. It has to come before the character is put back in a slot, or a run still under
  // way could carry it off again.
  void Calm() {
    // Empty for officers and for anyone who has not run yet.
    if (escape) escape->Kill();
    _audioSourceSfx->Stop();
    skeletonGraphic->scaleX = 1;
    skeletonGraphic->Play(idleAnimation);
  }

 private:
  Ref<Skeleton> skeletonGraphic;
  Ref<SoundSource> _audioSourceSfx;  // siren or footsteps of the chase
  std::string idleAnimation = "idle", failAnimation = "fail";
  float escapeOffsetX = 1000, escapeMoveDuration = 0.075f;
  Ref<Tween> escape;

  COMPONENT(RiverCrossingCharacterBehaviour, Component)
};
FIELDS(RiverCrossingCharacterBehaviour, isPolice, (skeletonGraphic, Needed()), (_audioSourceSfx, Needed()),
       idleAnimation, failAnimation, escapeOffsetX, escapeMoveDuration)

// Officers and thieves share one boat, and no thief may be anywhere without an officer.
class RiverCrossingCellManager : public BaseCellManager {
 public:
  using Character = Ref<RiverCrossingCharacterBehaviour>;
  using Places = List<Ref<SceneObject>>;

  void TryMoveBoat();
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override;
  void ResetGame() override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Place(const Character& character, Ref<SceneObject> slot, const Ref<SoundClip>& sound);
  void Step(const Character& character);
  void Board(const Character& character);
  void Land(const Character& character, const SceneObject& bank);
  void Arrive(bool isEscape);
  void StirAboard();
  void Lose();
  void PlaceAll();
  void Play(const Ref<SoundClip>& clip) {
    if (clip && _audioSourceSfx) _audioSourceSfx->PlayOneShot(clip);
  }
  void OnMusicChanged(bool isOn);

  // During a crossing this is still the bank the boat left, because boatOnLeft changes in Arrive.
  const Places& SlotsHere() const { return boatOnLeft ? leftBankSlots : rightBankSlots; }
  static Ref<SceneObject> FreeOf(const Places& slots);
  bool IsAboard(const Character& character) const { return boatSlots.Contains(character->slot); }
  // Whether there is a thief in these places, and no officer.
  bool AreThievesAlone(const Places& slots) const;
  bool IsAnybodyIn(const Places& slots) const;

  Ref<SceneObject> boat, leftBoatPoint, rightBoatPoint, escapePoint, leftBank, rightBank, infoText;
  // The left bank needs at least one slot for each character, since PlaceAll pairs them by index.
  Places leftBankSlots, rightBankSlots, boatSlots;
  List<Character> characters;  // officers first
  Ref<SoundSource> _audioSourceBg, _audioSourceSfx;
  Ref<SoundClip> _buttonClick, _failX, _slideBoat, _slideBoatBack, _characterPutInBoat, _characterPutInBank;
  float boatMoveDuration = 0.6f;
  // Lose sets isBoatMoving as a lock too; PlaceAll releases it.
  bool boatOnLeft = true, isBoatMoving = false;
  Handle comingReset;  // after a failure
  Handle stirring;

  COMPONENT(RiverCrossingCellManager, BaseCellManager)
};
FIELDS(RiverCrossingCellManager, boat, (leftBoatPoint, Needed()), rightBoatPoint, escapePoint, leftBank, rightBank,
       (infoText, Needed()), leftBankSlots, rightBankSlots, boatSlots, characters, _audioSourceBg, _audioSourceSfx,
       _buttonClick, _failX, _slideBoat, _slideBoatBack, _characterPutInBoat, _characterPutInBank, boatMoveDuration,
       TryMoveBoat)

void RiverCrossingCellManager::OnCreated() {
  BaseCellManager::OnCreated();
  for (auto& character : characters) {
    // Whoever is dropped anywhere else goes back.
    character->object->Get<Drag>()->end.Add(this, [character] { character->StandIn(character->slot); });
    character->object->Get<TapGesture>()->tapped.Add(this, [this, character](Ref<Finger>) { Step(character); });
  }
  // The opening layout comes from the same code as the one after a failure.
  PlaceAll();
}

void RiverCrossingCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  AudioManager::BgFxEvent.Add(this, &RiverCrossingCellManager::OnMusicChanged);
  // Called once by hand, so the current setting applies without waiting for the event.
  OnMusicChanged(AudioManager::Instance()->IsBgMusicOn());
}

void RiverCrossingCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  AudioManager::BgFxEvent.Remove(this, &RiverCrossingCellManager::OnMusicChanged);
}

void RiverCrossingCellManager::OnMusicChanged(bool isOn) {
  if (!_audioSourceBg) return;
  if (isOn) AudioManager::PlaySoftly(_audioSourceBg);
  else _audioSourceBg->Stop();
}

void RiverCrossingCellManager::PlaceAll() {
  // A tween left running would pull the boat away from the left point again.
  Tweens::KillAll(boat);
  boat->SetWorldPosition(leftBoatPoint->WorldPosition());
  boatOnLeft = true, isBoatMoving = false;
  for (int i = 0; i < characters.Count(); ++i) characters[i]->StandIn(leftBankSlots[i]);
}

// The pending reset is stopped first, so a reset that comes earlier by another way is not followed
// by a second one. Calm runs before PlaceAll because it ends the escapes.
void RiverCrossingCellManager::ResetGame() {
  comingReset.Stop();
  stirring.Stop();
  for (auto& character : characters) character->Calm();
  PlaceAll();
}

// Gives the first empty slot in list order, or null if all are taken. Empty means without
// children, so a slot must not hold scene objects other than characters.
Ref<SceneObject> RiverCrossingCellManager::FreeOf(const Places& slots) {
  auto free = std::find_if(slots.begin(), slots.end(), [](auto& slot) { return slot->ChildCount() == 0; });
  return free == slots.end() ? nullptr : *free;
}

// Empty places give false. One thief gives true, one thief with one officer gives false, and the
// number of thieves does not matter.
bool RiverCrossingCellManager::AreThievesAlone(const Places& slots) const {
  bool hasThief = false, hasOfficer = false;
  for (auto& character : characters)
    if (slots.Contains(character->slot)) (character->isPolice ? hasOfficer : hasThief) = true;
  return hasThief && !hasOfficer;
}

bool RiverCrossingCellManager::IsAnybodyIn(const Places& slots) const {
  return std::any_of(slots.begin(), slots.end(), [](auto& slot) { return slot->ChildCount() > 0; });
}

void RiverCrossingCellManager::NextStepWithInteraction(const List<Ref<SceneObject>>& gos) {
  auto character = gos[0]->Get<RiverCrossingCharacterBehaviour>();
  auto drag = gos[0]->Get<Drag>();
  // Only a character still held by the player counts; Place ends the drag, so the same drag is not
  // handled twice.
  if (!character || !drag->isDragging || isBoatMoving) return;
  // Any target but the boat goes to Land, which sends the character back unless it is the bank
  // where the boat lies.
  gos[1] == boat ? Board(character) : Land(character, *gos[1]);
}

// Tapped, a character goes by itself where it may be dragged.
void RiverCrossingCellManager::Step(const Character& character) {
  constexpr float StepTime = 0.2f;
  if (isBoatMoving) return;
  // Board and Land put the character into its slot at once. It is then set back to where it was
  // and slides to the slot's origin, so the rules already see the new state while the picture
  // catches up.
  auto from = character->object->WorldPosition();
  IsAboard(character) ? Land(character, *(boatOnLeft ? leftBank : rightBank)) : Board(character);
  character->object->SetWorldPosition(from);
  Tweens::MoveLocal(character->object, {}, StepTime);
}

void RiverCrossingCellManager::Board(const Character& character) {
  auto seat = FreeOf(boatSlots);
  // A character on the far bank, or one already aboard, is not in these slots and keeps its own
  // place.
  bool mayBoard = seat && SlotsHere().Contains(character->slot);
  Place(character, mayBoard ? seat : character->slot, mayBoard ? _characterPutInBoat : _characterPutInBank);
}

void RiverCrossingCellManager::Land(const Character& character, const SceneObject& bank) {
  // Compared by address: it must be the very bank object at the boat's side.
  bool isHere = &bank == (boatOnLeft ? leftBank : rightBank).Get();
  auto free = isHere && IsAboard(character) ? FreeOf(SlotsHere()) : nullptr;
  Place(character, free ? free : character->slot, _characterPutInBank);
  // Nobody may be left in the boat, as its seats are not among the right bank's slots.
  bool isSolved = std::all_of(characters.begin(), characters.end(),
                              [this](auto& one) { return rightBankSlots.Contains(one->slot); });
  if (isSolved) EndWithSuccess();
}

void RiverCrossingCellManager::Place(const Character& character, Ref<SceneObject> slot, const Ref<SoundClip>& sound) {
  Play(sound);
  // The new slot is set before the drag ends, because the handler added in OnCreated returns a
  // character to whatever slot it has then.
  character->StandIn(slot);
  character->object->Get<Drag>()->EndDrag();
}

void RiverCrossingCellManager::TryMoveBoat() {
  constexpr float InfoTime = 1.2f;
  Play(_buttonClick);
  if (isBoatMoving) return;
  if (!IsAnybodyIn(boatSlots)) {
    infoText->SetActive(true);
    LaterScaled(infoText, InfoTime, [this] { infoText->SetActive(false); });
    return;
  }
  isBoatMoving = true;
  stirring.Stop();
  // Decided before departure and handed on to Arrive, so the outcome fits the point the boat was
  // sent to.
  bool isEscape = AreThievesAlone(boatSlots);
  auto there = isEscape ? escapePoint : boatOnLeft ? rightBoatPoint : leftBoatPoint;
  Play(there == leftBoatPoint ? _slideBoatBack : _slideBoat);
  Tweens::Move(boat, there->WorldPosition(), boatMoveDuration)->OnComplete([this, isEscape] { Arrive(isEscape); });
}

void RiverCrossingCellManager::Arrive(bool isEscape) {
  if (isEscape) return Lose();
  isBoatMoving = false;
  boatOnLeft = !boatOnLeft;
  // Those still aboard count for neither bank. If an officer arrives on the right in the boat and
  // a thief stands there alone, the game is lost.
  if (AreThievesAlone(leftBankSlots) || AreThievesAlone(rightBankSlots)) return Lose();
  if (!boatOnLeft && !IsAnybodyIn(leftBankSlots)) StirAboard();
}

// All are across, but whoever still sits in the boat wants to get out.
void RiverCrossingCellManager::StirAboard() {
  constexpr float Pause = 1.6f, Angle = 8, StirTime = 0.6f;
  constexpr int Swings = 3;
  // Each round plans the next and replaces the handle, so Stop always reaches the pending one. The
  // rounds end when the boat leaves or the game is reset.
  stirring = LaterScaled(this, Pause, [this] {
    for (auto& character : characters)
      if (IsAboard(character) && !character->object->Get<Drag>()->isDragging)
        Tweens::PunchRotation(character->object, {0, 0, Angle}, StirTime, Swings);
    StirAboard();
  });
}

void RiverCrossingCellManager::Lose() {
  constexpr float Pause = 2, Hesitation = 0.7f;
  isBoatMoving = true;  // nobody gets in or out any more
  Play(_failX);
  for (auto& character : characters) {
    int side = leftBankSlots.Contains(character->slot) ? -1 : rightBankSlots.Contains(character->slot) ? 1 : 0;
    // For someone in the boat this looks at the right bank, but Fail ignores the moment when side
    // is 0.
    bool isGuarded = !AreThievesAlone(side < 0 ? leftBankSlots : rightBankSlots);
    // Unguarded thieves start at once, guarded ones 0.7 seconds later.
    character->Fail(side, isGuarded ? Hesitation : 0);  // one sees who ran first
  }
  Failure();
  // With the default run of 0.075 seconds, the latest thief is gone after 0.775 seconds, well
  // before the reset.
  comingReset = LaterScaled(this, Pause, [this] { ResetGame(); });
}
