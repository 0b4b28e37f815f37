/*
 * Turns the finger's way over the board into a chain of blocks. A press on the block locked at 1
 * begins it, each move to a neighbor goes through Visit, which extends, shortens or refuses, and
 * lifting the finger early clears it. While a chain is drawn, _currentIndex equals the count of
 * _markedBlocks, whereas _currentBlock may be a refused block outside the chain.
 */
#include "game/minigames/numberchain/NumberChainDrawWorld.hpp"

#include <algorithm>

#include "engine/animation/Transition.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"

FIELDS(NumberChainDrawWorld, _links, _stepSound, _wrongSound, OnChainGrown)

namespace {
// Round, so that a finger on its way between two blocks reaches the one beyond them.
constexpr float BlockRadius = 0.7f;
// Where a finger goes down, its corners and edges count, too.
constexpr float PressRadius = 0.95f;
}  // namespace

void NumberChainDrawWorld::OnCreated() {
  _hintOrderedBlocks = _allBlocks = object->GetAllDown<NumberChainBlock>();
  // Blocks with the same hint index keep their order on the board.
  std::stable_sort(_hintOrderedBlocks.begin(), _hintOrderedBlocks.end(),
                   [](auto& a, auto& b) { return a->HintIndex() < b->HintIndex(); });
}

// Blocks move when they are glad; the links stay with them.
void NumberChainDrawWorld::OnFrame() {
  PlayBoard::OnFrame();
  ShowLinks();
}

Ref<NumberChainBlock> NumberChainDrawWorld::NearestBlock(Vector2 place, float radius) const {
  Ref<NumberChainBlock> nearest;
  for (auto& block : _allBlocks)
    if (float distance = (block->object->anchoredPosition - place).Length(); distance < radius)
      nearest = block, radius = distance;
  return nearest;
}

void NumberChainDrawWorld::OnPress(Vector2 place) {
  if (!_isInputActive || _hint.IsActive() || CheckLevelCompelition()) return;
  auto block = NearestBlock(place, PressRadius);
  if (!block) return;
  if (!block->HasLockedIndex() || block->GetLockedIndex() != 1) return ShowStart();
  // Must come before the lines below, as it clears _currentBlock and _readyToChain. It also sets
  // the index to 1, the number of this first block.
  Reset();
  _currentBlock = block;
  _readyToChain = true;
  _markedBlocks.Add(block);
  Transitions::PlaySound(_stepSound);
}

void NumberChainDrawWorld::ShowStart() {
  for (auto& block : _allBlocks)
    if (block->IsStarterBlock()) block->PlayAnimation();
  Transitions::PlaySound(_wrongSound);
}

void NumberChainDrawWorld::OnMove(Vector2 place) {
  if (!_isInputActive || !_readyToChain) return;
  auto block = NearestBlock(place, BlockRadius);
  if (block && block != _currentBlock && _currentBlock->IsMyNeighbor(block)) Visit(block);
}

void NumberChainDrawWorld::OnLift(Vector2) {
  if (_readyToChain) Reset();
}

void NumberChainDrawWorld::Visit(const Ref<NumberChainBlock>& block) {
  // Going back cuts the chain behind the block reached: at place 1 the index becomes 2 and two
  // blocks remain.
  if (int place = _markedBlocks.IndexOf(block); place >= 0) {
    _currentBlock = block;
    _currentIndex = place + 1;
    return UndoBlocks(place + 1);
  }
  // After a refusal the current block is outside the chain. Nothing more is taken until the finger
  // is back on a block of the chain.
  bool isRefused = !_markedBlocks.Contains(_currentBlock);
  if (isRefused) return;
  _currentBlock = block;
  // A block locked at 5 joins only while the index is 4; one without a number joins at any time.
  if (!block->HasLockedIndex() || block->GetLockedIndex() == _currentIndex + 1) return Accept(block);
  block->PlayAnimation();
  Transitions::PlaySound(_wrongSound);
  Core::Managers::AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Medium);
}

void NumberChainDrawWorld::Accept(const Ref<NumberChainBlock>& block) {
  block->Visualizer()->PopulateView(++_currentIndex);
  _markedBlocks.Add(block);
  Transitions::PlaySound(_stepSound);
  Core::Managers::AudioManager::Instance()->Vibrate(PellucorGames::VibratorModule::UIVibrationType::Selection);
  // Raised last, because the listener compares the chain's count, which must include this block.
  OnChainGrown.Raise();
}

void NumberChainDrawWorld::UndoBlocks(int index) {
  while (_markedBlocks.Count() > index) {
    if (auto& block = _markedBlocks.back(); !block->IsStarterBlock()) block->Visualizer()->PopulateView(0);
    _markedBlocks.pop_back();
  }
}

void NumberChainDrawWorld::ShowLinks() {
  for (auto& line : _links) {
    line->points.clear();
    for (auto& block : _markedBlocks) line->points.Add(block->object->anchoredPosition);
  }
}

bool NumberChainDrawWorld::CheckLevelCompelition() {
  if (_markedBlocks.Count() != _allBlocks.Count()) return false;
  // With this off, lifting the finger no longer clears the finished chain.
  _readyToChain = false;
  return true;
}

void NumberChainDrawWorld::Reset() {
  _readyToChain = false;
  _currentBlock = nullptr;
  _currentIndex = 1;
  ResetBlocks();
}

List<Ref<SceneObject>> NumberChainDrawWorld::Chain() const {
  List<Ref<SceneObject>> chain;
  for (auto& block : _markedBlocks) chain.Add(block->object);
  return chain;
}

void NumberChainDrawWorld::HintPressed() {
  if (!_hint.IsActive()) _hint = Start(PlayHint());
}

Routine NumberChainDrawWorld::PlayHint() {
  constexpr float Interval = 0.15f, Rest = 0.5f;
  // With 20 blocks each shines for 3.5 s. The last lights up at 2.85 s, so all are lit together
  // until the first goes out at 3.5 s.
  float hold = static_cast<float>(_allBlocks.Count()) * Interval + Rest;
  for (auto& block : _hintOrderedBlocks) {
    block->Visualizer()->PlayHint(hold);
    co_await Seconds{Interval};
  }
  // Keeps _hint active until the last block has gone dark; until then OnPress begins no chain and
  // another hint is ignored.
  co_await Seconds{hold};
}
