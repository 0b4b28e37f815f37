/*
 * Moves a row of copied items to the left, wraps them round and shows the one nearest the middle
 * large. Creation builds the items and sets them running; from then on the frame callback moves
 * them. A stop request starts a timer that also sets the falling speed, and once it is below zero
 * the middle item is raised as the choice. The lock bars both starting and stopping by hand.
 */
#include "game/features/daily/DailyChallengeGameSelectionSpinner.hpp"

#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/Module.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(ChallengeOptionController, (_icon, Needed()), _frame, _blackOut)
FIELDS(DailyChallengeGameSelectionSpinner, (_spinnedItem, Needed()), (_activeItem, Needed()), (_root, Needed()),
       _lockIcon, _spacing, _maxSpeed, _config, _stopDuration)

namespace {

using enum BonusCategory;

const List<BonusCategory> Games{ChallengeConnectTwoDots, ChallengeScrewPinPuzzle, ChallengeYouCantDraw,
                                ChallengeRoomSort,       ChallengeKnifeHit,       ChallengeSwingingSort,
                                ChallengeColorSort};
constexpr Color Green{0, 1, 0, 1}, Black{0, 0, 0, 1};

}  // namespace

void ChallengeOptionController::Set(bool isActive, Color activeColor, BonusCategory type) {
  Show(_frame, isActive);
  Show(_blackOut, !isActive);
  if (_frame) _frame->color = activeColor;
  CurrentType = type;
}

void DailyChallengeGameSelectionSpinner::OnCreated() {
  Initialize(Games);
  Run();
}

void DailyChallengeGameSelectionSpinner::Initialize(const List<BonusCategory>& games) {
  if (!_config) _config = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::DailyChallengeConfig>();
  if (!_config) throw InvalidOperation("Config Does not exist.");
  for (int i = 0; i < games.Count(); ++i) {
    auto item = Copy(_spinnedItem, _root)->Get<ChallengeOptionController>();
    _boxSize = item->object->Size().x;
    // Neighbours lie one box and one spacing apart: with a box of 100 and a spacing of 20, the
    // first three stand at -220, -100 and 20.
    float x = _boxSize * static_cast<float>(i - 2) + _spacing * static_cast<float>(i - 1);
    item->object->SetLocalPosition({x, 0, 0});
    item->Set(false, Black, games[i]);
    if (auto game = _config->GetItem(games[i])) item->SetIcon(game->Icon);
    _items.push_back(item);
  }
}

void DailyChallengeGameSelectionSpinner::Run() {
  _isSpinning = true, _isStopping = false;
  _stopTimer = _stopDuration;
}
void DailyChallengeGameSelectionSpinner::StartSpinning() {
  if (!_isLocked) Run();
}
void DailyChallengeGameSelectionSpinner::StopSpinning() {
  if (_isLocked) return;
  _isStopping = true;
  // A second call during the slowing starts the countdown again, from full speed.
  _stopTimer = _stopDuration;
}

void DailyChallengeGameSelectionSpinner::SetIsLocked(bool on) {
  _isLocked = on;
  Show(_lockIcon, on);
  _activeItem->Set(!on, on ? Black : Green, ChallengeYouCantDraw);
  // Running anew also drops a stop under way, so the countdown to a choice ends. Unlocking leaves
  // the motion as it is.
  if (on) Run();
}

void DailyChallengeGameSelectionSpinner::OnFrame() {
  if (!_isSpinning) return;
  if (_isStopping && _stopTimer < 0) {
    auto selected = _items[_currentItem]->CurrentType;
    OnItemSelected.Raise(selected);
    // Only now: whoever has listened may have locked it, which lets it run.
    _isSpinning = false;
    return LogOf(*this).Debug("Selected Item Is: " + EnumName(selected));
  }
  if (_isStopping) _stopTimer -= Time::dt;
  // The speed falls in a straight line: with 1 of 2 seconds left, 100 units a second become 50.
  // The max keeps the last step, with the timer below zero, from going backwards.
  float speed = _isStopping ? std::max(0.0f, _stopTimer) * _maxSpeed / _stopDuration : _maxSpeed;
  Move(Time::dt * speed);
}

// What leaves it on the left comes back on the right.
void DailyChallengeGameSelectionSpinner::Move(float distance) {
  float end = -(_root->Size().x + _boxSize) / 2, nearest = std::numeric_limits<float>::max();
  int current = _currentItem;
  for (int i = 0; i < _items.Count(); ++i) {
    auto place = _items[i]->object->LocalPosition();
    place.x -= distance;
    // An item wraps once its whole box is beyond the left edge. Moving it by the length of the
    // full strip, 840 units for seven boxes of 100 with gaps of 20, keeps the gaps even.
    if (place.x < end) place.x += (_spacing + _boxSize) * static_cast<float>(_items.Count());
    _items[i]->object->SetLocalPosition(place);
    if (std::abs(place.x) < nearest) nearest = std::abs(place.x), current = i;
  }
  if (current != _currentItem) ShowCurrent(current);
}

void DailyChallengeGameSelectionSpinner::ShowCurrent(int item) {
  _currentItem = item;
  auto type = _items[item]->CurrentType;
  OnItemChanged.Raise(type);
  // A game without an entry in the config leaves the former picture, though the type below still
  // changes.
  if (auto game = _config->GetItem(type)) _activeItem->SetIcon(game->LargeIcon ? game->LargeIcon : game->Icon);
  _activeItem->CurrentType = type;
}

}  // namespace Core::UI
