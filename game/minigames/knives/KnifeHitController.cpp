/*
 * Runs the knife game with one live knife at a time. SpawnKnife puts it up, OnFingerDown throws
 * it, and the knife reports back through OnKnifeStuck or OnKnifeStruck. Either the next knife
 * follows, or Win or Lose runs under gameOver. ReStart ends whatever is running and sets
 * everything back to the state that OnCreated has recorded.
 */
#include "game/minigames/knives/KnifeHitController.hpp"

#include "engine/animation/Skeleton.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/knives/KnifeHitCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"
#include "game/ui/UIManager.hpp"

FIELDS(KnifeHitController, (GameUI, Needed()), knifeCount, knifeSpawnPosition, (knifeObject, Needed()),
       (cracksObject, Needed()), cracks, icePieces, (shatteredIceObject, Needed()), (iceFront, Needed()),
       (fish, Needed()), (aquarium, Needed()), (log, Needed()), ReStart, FailGame, RestartGame, WinGame)

namespace {

constexpr float TimeToLook = 1, TimeBetweenThrows = 0.3f;

}  // namespace

void KnifeHitController::OnCreated() {
  TallWorldController::OnCreated();
  _initialKnifeCount = knifeCount;
  // Recorded before a win can move them, for PutBack.
  places.Add({fish, fish->LocalPosition(), fish->LocalAngles()});
  for (auto& piece : icePieces)
    places.Add({piece->object, piece->object->LocalPosition(), piece->object->LocalAngles()});
}

void KnifeHitController::OnStarted() {
  // The icons must be there before SpawnKnife marks the first one as used.
  GameUI->SetInitialDisplayedKnifeCount(knifeCount);
  log->StartRotation();
  SpawnKnife();
  _isAlive = true;
  StartCooldown(TimeToLook);
}

// What waited for its time ended when it was hidden.
void KnifeHitController::OnEnabled() {
  TallWorldController::OnEnabled();
  // On the first enabling OnStarted has yet to set up the game, so only later ones start it anew.
  if (_isAlive) ReStart();
}

void KnifeHitController::SpawnKnife() {
  if (isKnifeLive) return;
  GameUI->DecrementDisplayedKnifeCount();
  // With 3 knives the first spawn leaves 2 and the third leaves 0, so OnKnifeStuck finds none left
  // just when the third one sticks.
  --knifeCount;
  _knifeInstance = CopyAt(knifeObject->object, object, knifeSpawnPosition)->Get<KnifeBehaviour>();
  _knifeInstance->SetGameController(this);
  isKnifeLive = true;
}

void KnifeHitController::OnFingerDown(Vector2 position) {
  bool isAsked = Core::UI::UIManager::CurrentState() == Core::GuiState::ChallengeSecondChance;
  if (isGameOver || !IsCoolDownEnded() || isAsked) return;
  if (!isKnifeLive && knifeCount > 0) SpawnKnife();
  TallWorldController::OnFingerDown(position);
  if (_knifeInstance) {
    _knifeInstance->Throw();
    Feel::Sound("Whoosh");
  }
  StartCooldown(TimeBetweenThrows);
}

void KnifeHitController::OnKnifeStuck(Ref<KnifeBehaviour> knife) {
  _stKnives.Add(knife);
  // The knife now belongs to _stKnives. Were it still held here, a tap would throw it again and
  // ReStart would destroy it twice. The live flag must fall too, or SpawnKnife would return at
  // once.
  _knifeInstance = nullptr;
  isKnifeLive = false;
  Feel::Sound("KnockWood");
  Feel::Vibrate(Feel::UIVibrationType::Medium);
  ShowCrack();
  if (knifeCount > 0) return SpawnKnife();
  isGameOver = true;
  _manager->AnnounceSuccess();
  // Success is announced now, but the next step comes only after about 0.3 + 0.25 + 2.3 = 2.85
  // seconds.
  gameOver = Start(Win());
}

void KnifeHitController::OnKnifeStruck() {
  isKnifeLive = false;
  // Blocks taps while the knife falls. _knifeInstance is kept, so that ReStart can destroy the
  // fallen knife.
  isGameOver = true;
  Feel::Sound("ClinkMetal");
  Feel::Vibrate(Feel::UIVibrationType::Heavy);
  gameOver = Start(Lose());
}

void KnifeHitController::ShowCrack() {
  constexpr int Draws = 21;
  if (cracks.empty()) return;
  int crack = Random::Below(cracks.Count());
  // Draws at most 21 times for a hidden crack, so it also ends when all are shown. With one of ten
  // still hidden it misses that one about once in nine, and then nothing new appears.
  for (int draw = 1; draw < Draws && cracks[crack]->IsActive(); ++draw) crack = Random::Below(cracks.Count());
  cracks[crack]->SetActive(true);
}

void KnifeHitController::BreakIce() {
  constexpr float Sideways = 2.9f, Upwards = 2.1f;
  cracksObject->SetActive(false);
  shatteredIceObject->SetActive(true);
  for (auto& piece : icePieces) {
    piece->AddImpulse({Random::Real(-Sideways, Sideways), Random::Real(-Upwards, Upwards)});
    piece->gravityScale = 1;
  }
  iceFront->SetActive(false);
  Feel::Sound("ClinkGlass");
}

Routine KnifeHitController::Win() {
  constexpr float BeforeSwim = 0.3f, SwimsASecond = 4, AfterSwim = 2.3f;
  BreakIce();
  co_await Seconds{BeforeSwim};
  Vector3 from = fish->WorldPosition(), to = aquarium->WorldPosition();
  to.z = 0;
  for (float share = 0; share < 1;) {
    // The swim takes a quarter of a second. The cap makes the last step land exactly on the
    // aquarium: frames of 0.1 seconds give 0.4, 0.8 and 1.
    share = std::min(1.0f, share + Time::dt * SwimsASecond);
    fish->SetWorldPosition(Lerp(from, to, share));
    fish->localScale = Lerp(Vector3{1, 1, 1}, aquarium->localScale, share);
    co_await NextFrame{};
  }
  fish->SetLocalAngles({});
  if (auto figure = fish->GetDown<Skeleton>()) figure->Play("happy");
  Feel::Sound("Splash");
  co_await Seconds{AfterSwim};
  WinGame();
}

void KnifeHitController::WinGame() { _manager->NextStep(); }

Routine KnifeHitController::Lose() {
  constexpr float TimeToFall = 1.3f;
  co_await Seconds{TimeToFall};
  ReStart();
}

void KnifeHitController::ReStart() {
  auto ending = std::exchange(gameOver, {});
  PutBack();
  for (auto& crack : cracks) crack->SetActive(false);
  knifeCount = _initialKnifeCount;
  for (auto& knife : _stKnives) Destroy(knife->object);
  _stKnives.clear();
  GameUI->ResetDisplayKnives(knifeCount);
  log->StartRotation();
  if (_knifeInstance) Destroy(_knifeInstance->object);
  // The live flag must be cleared before SpawnKnife, which then also replaces the pointer to the
  // knife just destroyed.
  isKnifeLive = isGameOver = false;
  SpawnKnife();
  StartCooldown(TimeToLook);
  ending.Stop();  // last, since it may be the one that calls
}

// An interrupted win has moved them.
void KnifeHitController::PutBack() {
  iceFront->SetActive(true), cracksObject->SetActive(true), shatteredIceObject->SetActive(false);
  // Stopped and made weightless first, or the pieces would drift away again from their restored
  // places.
  for (auto& piece : icePieces) piece->velocity = {}, piece->angularVelocity = 0, piece->gravityScale = 0;
  for (auto& [thing, position, angles] : places) thing->SetLocalPosition(position), thing->SetLocalAngles(angles);
  fish->localScale = {1, 1, 1};
  if (auto figure = fish->GetDown<Skeleton>()) figure->Play("sad");
}
