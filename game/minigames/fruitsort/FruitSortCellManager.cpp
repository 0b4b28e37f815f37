/*
 * Runs a sorting game in which a fruit is carried from awning to awning together with all that
 * hang below it. Fruits report picking, carrying and releasing through events, and the manager
 * moves the group from its awning's list into _grabbedFruits and back through PutDown. While a
 * group is carried, _lastAwning names where it came from, so that a refused drop, a reset or
 * disabling can return it. After each drop the awnings are checked for the win.
 */
#include <algorithm>
#include <map>

#include "engine/animation/Transition.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/fruitsort/Awning.hpp"
#include "game/minigames/worlds/Feel.hpp"

struct FruitSpawnData {
  List<FruitType> FruitTypes;  // from the top
};
RECORD(FruitSpawnData, FruitTypes)

// What hangs below each awning at first.
class FruitSortLevelData : public Shared {
 public:
  List<FruitSpawnData> SpawnData;

  // Both values have a meaning only for awnings, not for a fruit that hangs.
  bool ValidateInput() const {
    return std::none_of(SpawnData.begin(), SpawnData.end(), [](auto& data) {
      return data.FruitTypes.Contains(FruitType::None) || data.FruitTypes.Contains(FruitType::Joker);
    });
  }

  COMPONENT(FruitSortLevelData, Shared)
};
FIELDS(FruitSortLevelData, SpawnData)

// Four stalls, each with its own kind of fruit. A group goes below another fruit of its first one's kind.
class FruitSortCellManager : public GameCellManager {
 public:
  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    // A carried group is in no awning's list, so it goes back first, or Clear would miss it. With
    // nothing carried, PutDown gets null but has no fruit to add to it.
    PutDown(_lastAwning);
    for (auto& awning : _awnings) awning->Clear();
    MakeFruits();
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    if (!_fruitSortLevelData->ValidateInput()) LogOf(object).Error("No fruit is None or Joker.");
  }

  void OnStarted() override {
    GameCellManager::OnStarted();
    for (auto& awning : _awnings)
      if (auto sign = _awningSprites.Get(awning->Type, nullptr)) awning->SetSign(sign);
    MakeFruits();
  }

  void OnDisabled() override {
    GameCellManager::OnDisabled();
    PutDown(_lastAwning);
  }

  void OnLateFrame() override {
    // Carry moves only the first fruit. The others are set below it here, late in the frame,
    // spaced by the size of the group.
    for (int i = 1; i < _grabbedFruits.Count(); ++i)
      _grabbedFruits[i]->object->anchoredPosition =
          _grabbedFruits[0]->object->anchoredPosition + _grabbedFruits[i]->PlaceAt(i, _grabbedFruits.Count());
  }

 private:
  void MakeFruits() {
    auto& lists = _fruitSortLevelData->SpawnData;
    // One awning more than lists: the last one starts empty, as room for sorting. If the numbers
    // differ, no fruit is made at all.
    if (_awnings.Count() != lists.Count() + 1)
      return LogOf(object).Error("Awnings count does not match spawn data count");
    std::map<FruitType, int> counts;
    // Numbers run per kind across all awnings, so the second grape is Grape2 wherever it hangs.
    for (int i = 0; i < lists.Count(); ++i)
      for (auto type : lists[i].FruitTypes) MakeFruit(type, ++counts[type], _awnings[i]);
  }

  void MakeFruit(FruitType type, int number, const Ref<Awning>& awning) {
    auto fruit = Copy(_fruitTemplate, _hand);
    fruit->object->name = EnumName(type) + std::to_string(number);
    fruit->Initialize(type, _fruitSprites.Get(type, nullptr));
    fruit->FruitPicked.Add(this, &FruitSortCellManager::OnFruitGrabbed);
    fruit->Carried.Add(this, &FruitSortCellManager::Carry);
    fruit->FruitReleased.Add(this, &FruitSortCellManager::OnFruitReleased);
    awning->AddFruit(fruit, false);
  }

  // One group at a time, or the first would belong to no awning.
  void OnFruitGrabbed(Ref<Fruit> fruit) {
    if (HasWon() || !_grabbedFruits.empty()) return;
    // The result is used without a test for the end: with no group in the hand, every fruit made
    // here is in some awning's list.
    _lastAwning =
        *std::find_if(_awnings.begin(), _awnings.end(), [&](auto& awning) { return awning->Fruits().Contains(fruit); });
    _grabbedFruits = _lastAwning->GrabFruitsFrom(fruit);
    for (auto& one : _grabbedFruits) {
      one->object->SetParent(_hand);
      // Each next one goes behind those before it, so the first fruit ends up in front.
      one->object->SetSiblingIndex(0);
    }
    // Only the first fruit has lost what it hung from. The others still hang from the one above.
    fruit->SetRopeActive(false);
    for (auto& one : _grabbedFruits) Feel::Lift(one->Picture());
    Transitions::PlaySound(_liftSound);
  }

  // Other fruits still send their events, for instance under a second finger, and these must not
  // move or drop the group.
  bool IsLead(const Ref<Fruit>& fruit) const { return !_grabbedFruits.empty() && _grabbedFruits[0] == fruit; }

  void Carry(Ref<Fruit> fruit, Vector2 point) {
    if (!IsLead(fruit)) return;
    Vector2 place = _hand->ToLocal(point);
    // Bounds are half sizes around the middle: with 500, an x of 620 becomes 500.
    fruit->object->SetLocalPosition({Clamp(place.x, -_bounds.x, _bounds.x), Clamp(place.y, -_bounds.y, _bounds.y), 0});
  }

  void OnFruitReleased(Ref<Fruit> fruit) {
    if (!IsLead(fruit)) return;
    auto target = FindAwning(*fruit->object);
    // Dropping it on its own awning is no mistake to point out: the group returns and nothing is
    // shaken, though the wrong sound plays.
    bool isAccepted = target && target != _lastAwning && target->Accepts(*fruit);
    Transitions::PlaySound(isAccepted ? _rightSound : _wrongSound);
    if (isAccepted) Feel::Vibrate(Feel::UIVibrationType::Light);
    else if (target && target != _lastAwning) Feel::Refuse(target->WhatRefuses());
    PutDown(isAccepted ? target : _lastAwning);
    // After PutDown, since the check reads the awnings' lists and a carried group is in none of
    // them.
    CheckSortState();
  }

  void PutDown(const Ref<Awning>& awning) {
    // The member is emptied before the fruits are handed over, first one first, so the awning gets
    // them in the order they hung.
    for (auto& fruit : std::exchange(_grabbedFruits, {})) {
      Feel::PutDown(fruit->Picture());
      awning->AddFruit(fruit, true);
    }
    // Cleared only after the loop: the parameter may be a reference to this very member.
    _lastAwning = nullptr;
  }

  // The nearest that is open; of two as near the earlier one.
  Ref<Awning> FindAwning(const SceneObject& fruit) const {
    auto placeOf = [this](const SceneObject& thing) { return object->ToLocal(thing.WorldPosition()).x; };
    // Starts at the limit, so an awning must be nearer than that. Only the sideways distance
    // counts, whatever the height.
    float least = _awningFindDistance;
    Ref<Awning> found;
    for (auto& awning : _awnings) {
      float distance = std::fabs(placeOf(*awning->object) - placeOf(fruit));
      if (!awning->IsLocked && distance < least) least = distance, found = awning;
    }
    return found;
  }

  void CheckSortState() {
    constexpr int Stalls = 4;
    constexpr float Scene = 1, Interval = 0.05f;
    List<Ref<SceneObject>> fruits;
    int used = 0;
    for (auto& awning : _awnings) {
      if (!awning->IsUsed()) continue;
      if (!awning->IsSorted()) return;
      ++used;
      for (auto& fruit : awning->Fruits()) fruits.Add(fruit->object);
    }
    // Empty awnings are skipped, but exactly four must be in use. A kind split between its stall
    // and a Joker awning makes a fifth, and the game goes on.
    if (used != Stalls) return;
    WinAtOnce(Scene);
    Start(JumpInTurn(fruits, Interval));
  }

  float _awningFindDistance = 100;
  Ref<Fruit> _fruitTemplate;
  Ref<FruitSortLevelData> _fruitSortLevelData;
  List<Ref<Awning>> _awnings;
  OrderedMap<FruitType, Ref<Sprite>> _fruitSprites, _awningSprites;
  Ref<SceneObject> _hand;  // the play box: fruits lie below it while they are carried
  Vector2 _bounds;         // half its size
  Ref<SoundClip> _liftSound, _rightSound, _wrongSound;

  Ref<Awning> _lastAwning;          // from which the group comes
  List<Ref<Fruit>> _grabbedFruits;  // the first one is in the finger

  COMPONENT(FruitSortCellManager, GameCellManager)
};
FIELDS(FruitSortCellManager, _awningFindDistance, _fruitTemplate, _fruitSortLevelData, _awnings, _fruitSprites,
       _awningSprites, _hand, _bounds, _liftSound, _rightSound, _wrongSound)
