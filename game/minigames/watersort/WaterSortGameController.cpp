/*
 * Builds the water sort board, turns taps and drags into pours and finds out when the level is
 * won. What the finger asks for waits in a queue; OnFrame takes from it while no pour is under
 * way, and Choose and Drop raise, lower or pour the glasses. OnDecided is raised as soon as the
 * deciding pour has begun, OnSuccessDelegate only when the liquid has arrived. SetLevelData has to
 * come first, since it makes the glasses.
 */
#include "game/minigames/watersort/WaterSortGameController.hpp"

#include "engine/core/Needed.hpp"
#include "engine/ui/Hit.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"

using Core::Managers::AdsManager;

FIELDS(WaterSortGameController, hasRewardedHolder, (_holderTemplate, Needed()), _holderParent, _stands, _layoutStep,
       _levelHolderData, _levelList, _extendedLevelList, _winningHolders, (_winParticles, Needed()),
       (_smilingFace, Needed()), (_extendedVersionObjects, Needed()), _winningHolderLiquids, _successHolderLocation)

void WaterSortGameController::SetLevelData(int index, bool isExtended) {
  auto& levels = isExtended ? _extendedLevelList : _levelList;
  // A level with a recipe also needs its winning glass at the same index; otherwise the board's
  // own data is used.
  bool isThere = index >= 0 && index < levels.Count() && (!isExtended || index < _winningHolders.Count());
  _selectedLevelData = isThere ? levels[index] : _levelHolderData;
  if (isThere && isExtended) _winningHolderData = _winningHolders[index];
  // Only ever switched on: plain levels 0 and 1 keep what the field says, and from 2 on there is
  // an extra glass.
  hasRewardedHolder |= isExtended || index > 1;
  LoadLevel();
}

void WaterSortGameController::LoadLevel() {
  // A copy, so that the extra glass is not added to the level's data again at each restart.
  auto columns = _selectedLevelData.map.empty() ? _levelHolderData.map : _selectedLevelData.map;
  if (hasRewardedHolder) columns.push_back({});
  _winningLiquids = _winningHolderData.GetLiquidDatas();
  auto places = PositionsForHolders(columns.Count(), HasRecipe());
  for (int i = 0; i < columns.Count(); ++i) {
    auto holder = Copy(_holderTemplate, _holderParent);
    holder->object->name = "Glass" + std::to_string(i + 1);
    holder->place->object->name = "Place" + std::to_string(i + 1);
    holder->object->SetLocalPosition(places[i] * _layoutStep);
    holder->NeedsReward = hasRewardedHolder && i + 1 == columns.Count();
    // The reward outlasts a restart. It must be given before Init, which shows the icon by whether
    // the glass is locked, and the position above must be set before Init too.
    if (holder->NeedsReward && _isRewardGiven) holder->AfterRewardedAdWatched();
    holder->Init(columns[i].GetLiquidDatas());
    holder->place->pressed.Add(this, [this, holder] { OnClickHolder(holder); });
    _holders.push_back(holder);
  }
  ShowStands(places);
  if (HasRecipe()) ShowRecipe();
}

List<Vector2> WaterSortGameController::PositionsForHolders(int count, bool isExtended) {
  float distance = isExtended ? 2.0f : 2.5f, lowered = isExtended ? 5 : 0;
  bool hasTwoRows = count > (isExtended ? 6 : 4);
  // Five glasses without a recipe stand in rows of three and two, at -2.5, 0, 2.5 and at -1.25,
  // 1.25, so each row is centred on 0.
  int top = hasTwoRows ? (count + 1) / 2 : count;
  float width = std::max(6 * distance, distance * static_cast<float>(top + 1)), height = width / 0.6f;
  List<Vector2> places;
  for (int i = 0; i < count; ++i) {
    bool isBelow = i >= top;
    int column = isBelow ? i - top : i, inRow = isBelow ? count - top : top;
    float row = !hasTwoRows ? 0 : isBelow ? -height / 6 : height / 6;
    places.push_back({(static_cast<float>(column) - static_cast<float>(inRow - 1) / 2) * distance, row - 1 - lowered});
  }
  return places;
}

// As wide as the glasses on them.
void WaterSortGameController::ShowStands(const List<Vector2>& places) {
  constexpr float Below = 16, Room = 206;
  for (int i = 0; i < _stands.Count(); ++i) {
    float height = i == 0 ? places.front().y : places.back().y, reach = 0;
    bool isUsed = i == 0 || height != places.front().y;
    // Comparing the heights exactly works because all places of a row get theirs from the same
    // sum. The row is centred, so twice its greatest x is the distance between its outer glasses.
    for (auto& place : places)
      if (place.y == height) reach = std::max(reach, place.x);
    _stands[i]->SetActive(isUsed);
    _stands[i]->SetLocalPosition({0, height * _layoutStep.y - Below});
    _stands[i]->SetWidth(2 * reach * _layoutStep.x + Room);
  }
}

void WaterSortGameController::ShowRecipe() {
  _extendedVersionObjects->SetActive(true);
  auto& units = _winningHolderData.values;
  for (int i = 0; i < _winningHolderLiquids.Count(); ++i) {
    _winningHolderLiquids[i]->object->SetActive(i < units.Count());
    if (i < units.Count()) _winningHolderLiquids[i]->color = _holderTemplate->ColorOf(units[i]);
  }
}

void WaterSortGameController::OnEnabled() {
  Core::Managers::AxonEvents::RewardedAdOpportunity();
  Touch::FingerUp.Add(this, &WaterSortGameController::OnLetGo);
  if (!_isOver) CheckAndGameOver();  // the last pour may have been cut off
}

void WaterSortGameController::OnDisabled() {
  Touch::FingerUp.Remove(this, &WaterSortGameController::OnLetGo);
  PauseGame();
}

// What is under way has been counted already.
void WaterSortGameController::PauseGame() {
  // The pour must end before the glasses are put to rest, or it would go on moving one. Its
  // callback does not come then, so IsTransfer is cleared here, or OnFrame would take no more
  // taps.
  _pour.Stop();
  IsTransfer = false;
  _tapped.clear();
  for (auto& holder : _holders) holder->Rest();
}

void WaterSortGameController::ResetGame() {
  if (_isOver) return;
  PauseGame();
  // The place is not a child of its glass and has to be destroyed by itself.
  for (auto& holder : _holders) Destroy(holder->place->object), Destroy(holder->object);
  _holders.clear();
  LoadLevel();
}

Ref<Holder> WaterSortGameController::HolderAt(Vector2 place) const {
  auto hits = HitTest(place);
  // Only the first hit counts, so a glass covered by something else is not found.
  for (auto& holder : _holders)
    if (!hits.empty() && hits[0]->object->IsBelow(*holder->place->object)) return holder;
  return nullptr;
}

void WaterSortGameController::OnLetGo(Ref<Finger> finger) {
  auto dragged = HolderAt(finger->startPosition), holder = HolderAt(finger->position);
  // Letting go over the same glass is no drag.
  if (dragged && holder && dragged != holder) _tapped.Add({holder, dragged});
}

void WaterSortGameController::OnFrame() {
  // Several may be taken in one frame, until one of them starts a pour; the rest wait for its end.
  while (!_isOver && !IsTransfer && !_tapped.empty()) {
    auto [holder, dragged] = _tapped.TakeNext();
    if (dragged) Drop(dragged, holder);
    else Choose(holder);
  }
}

void WaterSortGameController::Choose(Ref<Holder> holder) {
  _putDown = nullptr;
  if (holder->IsFullAndSuccess()) return;
  auto found = std::find_if(_holders.begin(), _holders.end(), [](auto& other) { return other->IsPending; });
  auto raised = found == _holders.end() ? nullptr : *found;
  if (holder->IsLocked()) {
    if (raised) raised->ClearPending();
    return ShowRewardedFromColorWaterSortGamePlay();
  }
  if (raised && raised != holder) {
    // An empty glass would have taken the pour, so the one raised below holds something.
    if (MayPour(*raised, *holder)) return Pour(raised, holder);
    raised->ClearPending();
    return holder->StartPending();
  }
  if (raised) raised->ClearPending(), _putDown = raised;
  else if (!holder->IsEmpty()) holder->StartPending();
}

// The source must hold something, as its top layer is read. With a recipe any colour may go onto
// any other, since the mixture is what is wanted.
bool WaterSortGameController::MayPour(const Holder& source, const Holder& target) const {
  if (target.IsLocked() || target.IsFull()) return false;
  return HasRecipe() || target.IsEmpty() || target.Liquids().back().groupId == source.Liquids().back().groupId;
}

// The finger's press has raised it, or put it down if a tap had raised it before. An empty one is held under the other.
void WaterSortGameController::Drop(Ref<Holder> source, Ref<Holder> target) {
  // Dragging an empty glass to a filled one means the same as the other way round.
  if (source->IsEmpty() && !source->IsLocked() && !target->IsEmpty()) std::swap(source, target), Choose(source);
  else if (_putDown == source) Choose(source);
  // A locked or finished glass was not raised, so dragging it pours nothing.
  if (!source->IsPending) return;
  if (MayPour(*source, *target)) Pour(source, target);
  else source->ClearPending();
}

// The next one may begin while the glass is still on its way home.
void WaterSortGameController::Pour(Ref<Holder> source, Ref<Holder> target) {
  IsTransfer = true;
  _pour = source->Start(source->MoveAndTransferLiquid(target, [this, target] {
    IsTransfer = false;
    if (target->IsFullAndSuccess()) target->PlaySuccess();
    CheckAndGameOver();
  }));
  // Start must have run the routine up to its first wait by now: the units are booked there, so
  // the win is known before the liquid is seen to arrive.
  if (Ref<Holder> winning; IsSolved(winning)) OnDecided.Raise();
}

void WaterSortGameController::CheckAndGameOver() {
  if (Ref<Holder> winning; IsSolved(winning)) OverTheGame(winning);
}

// With a recipe one glass has it.
bool WaterSortGameController::IsSolved(Ref<Holder>& winning) const {
  // Without a recipe no single glass wins, and winning stays null.
  if (!HasRecipe()) return IsSorted();
  // Layers are compared in order and with their units, so the right colours in another order or
  // amount do not count.
  auto found = std::find_if(_holders.begin(), _holders.end(),
                            [this](auto& holder) { return holder->Liquids() == _winningLiquids; });
  if (found == _holders.end()) return false;
  return winning = *found, true;
}

// Glasses need not be full.
bool WaterSortGameController::IsSorted() const {
  // Each colour must be in one glass only: three units of a colour in one and the fourth in
  // another is not sorted yet. A board without any liquid is not won.
  List<int> colours;
  for (auto& holder : _holders) {
    if (holder->IsEmpty()) continue;
    int colour = holder->Liquids().front().groupId;
    if (holder->Liquids().Count() > 1 || colours.Contains(colour)) return false;
    colours.push_back(colour);
  }
  return !colours.empty();
}

void WaterSortGameController::OverTheGame(Ref<Holder> winningHolder) {
  constexpr float EndingTime = 2;
  // Set before the event, so that no tap, restart or second check gets in during the ending.
  _isOver = true;
  OnSuccessDelegate.Raise(EndingTime);
  Start(ShowWin(winningHolder));
}

Routine WaterSortGameController::ShowWin(Ref<Holder> winningHolder) {
  constexpr float BeforeTheConfetti = 0.5f;
  if (winningHolder) {
    winningHolder->MoveHolderForSuccess(_successHolderLocation);
    winningHolder->EnableWinningItems();
    _smilingFace->SetActive(true);
  }
  co_await Seconds{BeforeTheConfetti};
  _winParticles->SetActive(true);
}

void WaterSortGameController::OnHint() {
  for (auto& holder : _holders)
    if (holder->IsLocked()) return ShowRewardedFromColorWaterSortGamePlay();
}

// Until the video ends, the board may have begun anew or the level may be gone.
void WaterSortGameController::ShowRewardedFromColorWaterSortGamePlay() {
  AdsManager::Instance()->WatchRewarded(
      [self = Ref<WaterSortGameController>(this)] {
        if (self) self->AfterRewardedAdWatched();
      },
      nullptr, Core::RwType::ColorSortHint);
}

void WaterSortGameController::AfterRewardedAdWatched() {
  // Kept for the glasses of later restarts. The loop looks for the locked glass only now, as the
  // one that was tapped may have been replaced meanwhile.
  _isRewardGiven = true;
  for (auto& holder : _holders)
    if (holder->IsLocked()) holder->AfterRewardedAdWatched();
}
