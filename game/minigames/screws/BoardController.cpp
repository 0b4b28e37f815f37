/*
 * Runs a board of screws and hinged blocks: which holes are screwed, which blocks each screw pins
 * and which hint holes are still locked. CarryScrew makes a move: it checks both holes, asks the
 * physics space whether the blocks over the target line up, then shifts the screw and pins them.
 * Hole numbers index Holes and _holeControllers alike; hint numbers index _hintIndexes,
 * _hintObjects and _hintUnlockStates. Watched hints are kept by question in rwWatchedHints, from
 * which OnEnabled unlocks them again, so SetUpHints must have sized the states by then.
 */
#include "game/minigames/screws/BoardController.hpp"

#include "engine/scene/Scene.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/UIManager.hpp"

using Core::Managers::LevelManager, Core::UI::GameScreenController, Core::UI::UIManager;

FIELDS(BoardController, _screwTemplate, _screwRoot, _blocks, _holeControllers, _screwedIndexes, _holeRadius,
       _hintIndexes, _hintObjects)

namespace {

constexpr float HoleDetectTolerance = 0.15f, MIN_HEIGHT = -15;

}  // namespace

void BoardController::OnValidate() {
  HoledTileController::OnValidate();
  if (!_hintIndexes.empty()) return;
  auto root = object;
  while (root->Parent()) root = root->Parent();
  LogOf(object).Error("No hint has been defined for this level " + root->name + ".");
}

void BoardController::OnCreated() {
  // Screws go in before the blocks are added to their holes, the same order as in CarryScrew.
  MakeScrews();
  PinBlocks();
  SetUpHints();
}

void BoardController::OnEnabled() {
  // Blocks on different layers slide past each other; only those on the same layer can collide.
  for (auto& one : _blocks)
    for (auto& other : _blocks)
      if (one->Layer() != other->Layer()) Physics2D::IgnorePair(one->ColliderComp, other->ColliderComp);
  // Walks a copy, because UnlockExtra looks up the same list and may add to it.
  for (int hint : List<int>(rwWatchedHints[LevelManager::CurrentQuestionId])) UnlockExtra(hint, true);
}

void BoardController::OnDestroyed() {
  // The event is static and outlives the board, so the handler has to be taken off.
  GameScreenController::OnHintEnableStatusChanged.Remove(this, &BoardController::HintsEnabledChanged);
}

void BoardController::MakeScrews() {
  // Hole numbers are used for both lists, so with unequal counts no screw is made.
  if (_holeControllers.Count() != Holes.Count()) return LogOf(object).Error("Insufficient parameters");
  for (int hole : _screwedIndexes) MakeScrew(hole);
}

void BoardController::MakeScrew(int hole) {
  if (!_screwRoot) _screwRoot = NewObject("ScrewRoots", object->Parent());
  auto screw = Copy(_screwTemplate, _screwRoot);
  screw->name = "Screw" + std::to_string(hole);
  Vector2 place = Holes[hole]->WorldPosition();
  screw->SetWorldPosition(place);
  screw->SetActive(true);
  auto controller = screw->Get<ScrewController>();
  controller->SetLook(hole);
  _holeControllers[hole]->SetScrew(controller);
}

void BoardController::PinBlocks() {
  for (auto& block : _blocks)
    for (int hole : block->HolesOnBoard) _holeControllers[hole]->AddBlock(block);
}

bool BoardController::IsHole(int index) const {
  bool isHole = index >= 0 && index < Holes.Count();
  if (!isHole) LogOf(object).Error("There is no hole " + std::to_string(index) + ".");
  return isHole;
}

// True when no block lies over the hole, or when each one there has a hole of its own in line with
// it; pinned then lists them. On false the list may be partly filled and is not to be used.
bool BoardController::FindBlocksAt(int hole, List<Ref<HingedTileController>>& pinned) const {
  Vector2 place = Holes[hole]->WorldPosition();
  for (auto& collider : PhysicsSpace2D::Of(object)->OverlapCircle(place, _holeRadius)) {
    auto block = collider->object->Get<HingedTileController>();
    int own;
    if (!block) continue;
    // A block's own hole counts as in line within 0.15; otherwise the block covers the place and
    // nothing can be screwed in.
    if (!block->TryGetHoleAt(place, own, HoleDetectTolerance)) return false;
    pinned.Add(block);
  }
  return true;
}

bool BoardController::SayBlocked() const {
  return LogOf(*this).Info("Target hole is blocked by another block!"), false;
}

// Takes a hole as empty even where blocks lie over it, so long as their holes line up. Unlike
// IsOpen, it doesn't ask whether a hint still locks the hole.
bool BoardController::CheckHoleIfEmpty(int targetHoleIndex) const {
  if (!IsHole(targetHoleIndex)) return false;
  if (IsScrewed(targetHoleIndex))
    return LogOf(object).Error("Target hole " + std::to_string(targetHoleIndex) + " is already screwed."), false;
  List<Ref<HingedTileController>> pinned;
  return FindBlocksAt(targetHoleIndex, pinned) || SayBlocked();
}

// Every refusal comes before the first change, so a failed move leaves both holes as they were.
// With the same hole as source and target, the screw only plays its animation and the result is
// true.
bool BoardController::CarryScrew(int sourceHoleIndex, int targetHoleIndex) {
  if (!IsHole(sourceHoleIndex) || !IsHole(targetHoleIndex)) return false;
  auto source = _holeControllers[sourceHoleIndex], target = _holeControllers[targetHoleIndex];
  auto refuse = [&](const std::string& why) { return LogOf(object).Error(why), false; };
  auto name = "Target hole " + std::to_string(targetHoleIndex);
  bool isRewarded;
  int hint;
  // A screw's own hole is always taken by itself, so this test is skipped when source and target
  // are the same.
  if (source != target && target->IsScrewed()) return refuse(name + " is already screwed.");
  if (source != target && CheckHoleForHint(targetHoleIndex, isRewarded, hint))
    return refuse(name + " is hint, and still not unlocked.");
  if (!source->IsScrewed()) return refuse("Source hole have no screw associated");
  if (source == target) return source->Screw()->StartScrewAnim(), true;

  List<Ref<HingedTileController>> pinned;
  if (!FindBlocksAt(targetHoleIndex, pinned)) return SayBlocked();
  Ref<ScrewController> screw;
  source->TryRemoveScrew(screw);
  target->SetScrew(screw);
  screw->CarryScrew({Vector2(Holes[targetHoleIndex]->WorldPosition())});
  // Going through _blocks adds each block once and in the board's order, even if pinned holds it
  // twice.
  for (auto& block : _blocks)
    if (pinned.Contains(block)) target->AddBlock(block);
  return true;
}

void BoardController::ShowWhatHolds(Vector2 place) const {
  constexpr float Finger = 0.3f;
  Ref<HingedTileController> touched;
  for (auto& collider : PhysicsSpace2D::Of(object)->OverlapCircle(place, Finger))
    if (auto block = collider->object->Get<HingedTileController>())
      if (!touched || block->Layer() > touched->Layer()) touched = block;
  if (!touched) return;
  Feel::Sound("KnockWood");
  for (auto& hole : _holeControllers)
    if (hole->IsPinned(touched->Body())) hole->Screw()->Shake();
}

void BoardController::ShowScrews() const {
  Feel::Sound("TapSoft");
  for (auto& hole : _holeControllers)
    if (hole->IsScrewed()) hole->Screw()->Shake();
}

void BoardController::ShowFreeHoles(bool on) {
  areFreeHolesShown = on;
  // When the marks are switched off, IsOpen isn't asked, which spares a physics query for each
  // hole.
  for (int hole = 0; hole < _holeControllers.Count(); ++hole) _holeControllers[hole]->SetWanted(on && IsOpen(hole));
}

// What swings may cover a hole, or give it free.
void BoardController::OnFrame() {
  if (areFreeHolesShown) ShowFreeHoles(true);
}

bool BoardController::IsOpen(int hole) const {
  bool isRewarded;
  int hint;
  List<Ref<HingedTileController>> pinned;
  // The physics query stands last, so it runs only for holes that are unscrewed and not locked by
  // a hint.
  return !IsScrewed(hole) && !CheckHoleForHint(hole, isRewarded, hint) && FindBlocksAt(hole, pinned);
}

bool BoardController::CheckIfAllBlocksUnscrewed() const {
  // A block counts as gone once its local height is -15 or less, so one at -14 still holds up the
  // end. A board without blocks is done at once.
  for (auto& block : _blocks)
    if (block->object->LocalPosition().y > MIN_HEIGHT) return false;
  return true;
}

void BoardController::SetUpHints() {
  _hintUnlockStates.assign(_hintObjects.size(), false);
  // Without a UIManager the hints count as enabled.
  HintsEnabledChanged(!UIManager::Instance() || GameScreenController::IsHintsEnabled());
  GameScreenController::OnHintEnableStatusChanged.Add(this, &BoardController::HintsEnabledChanged);
}

void BoardController::HintsEnabledChanged(bool isEnabled) {
  // The exchange yields the former value, so being told the same state twice does nothing. Only
  // the first hint follows this switch.
  if (std::exchange(_isHintActive, isEnabled) == isEnabled || _hintObjects.empty()) return;
  _hintObjects[0]->Initialize(!isEnabled);
}

bool BoardController::CheckHoleForHint(int targetHoleIndex, bool& isRewardedHint, int& hintIndex) const {
  hintIndex = _hintIndexes.IndexOf(targetHoleIndex);
  // Hint 0 is a rewarded one only while hints are switched off; hints 1 and up always are.
  isRewardedHint = hintIndex > 0 || (hintIndex == 0 && !_isHintActive);
  // Both outputs are filled in even when the result is false. True means that the hole belongs to
  // a hint and is still locked.
  return hintIndex >= 0 && hintIndex < _hintUnlockStates.Count() && !_hintUnlockStates[hintIndex];
}

void BoardController::UnlockExtra(int index, bool delayedUnlock) {
  if (index < 0 || index >= _hintObjects.Count()) return LogOf(object).Error("Wrong hint index");
  // Ends a repeated unlock early, so the hint object is told only once.
  if (_hintUnlockStates[index]) return;
  _hintUnlockStates[index] = true;
  _hintObjects[index]->Unlock(delayedUnlock);
  // The hole may just have become open. Passing the present flag renews marks that are shown and
  // leaves hidden ones hidden.
  ShowFreeHoles(areFreeHolesShown);
  auto& watched = rwWatchedHints[LevelManager::CurrentQuestionId];
  if (!watched.Contains(index)) watched.Add(index);
}

void BoardController::Reward(const std::string& question, int hint) {
  // If the board of this question is there, the hint is unlocked at once and UnlockExtra notes it
  // as watched. Otherwise it is only noted, and OnEnabled unlocks it when that question's board
  // comes up.
  if (auto board = FindFirst<BoardController>(); board && LevelManager::CurrentQuestionId == question)
    return board->UnlockExtra(hint, true);
  auto& watched = rwWatchedHints[question];
  if (!watched.Contains(hint)) watched.Add(hint);
}
