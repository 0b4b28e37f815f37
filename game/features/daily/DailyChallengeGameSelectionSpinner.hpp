#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/config/ContentConfigs.hpp"

namespace Core::UI {

// One of the challenge games: on the strip, or large as the one in its middle.
class ChallengeOptionController : public Component {
 public:
  BonusCategory CurrentType = BonusCategory::None;

  void Set(bool isActive, Color activeColor, BonusCategory type);
  void SetIcon(Ref<Sprite> icon) { _icon->sprite = icon; }

 private:
  Ref<Image> _icon, _frame;
  Ref<SceneObject> _blackOut;

  COMPONENT(ChallengeOptionController, Component)
};

// An endless strip of games. Told to stop it slows down, and the game nearest the middle is chosen.
class DailyChallengeGameSelectionSpinner : public Component {
 public:
  Event<BonusCategory> OnItemChanged, OnItemSelected;

  void StartSpinning();
  void StopSpinning();
  // Behind its lock it runs on, and nothing is chosen.
  bool IsLocked() const { return _isLocked; }
  void SetIsLocked(bool on);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void Initialize(const List<BonusCategory>& games);
  void Run();
  void Move(float distance);
  void ShowCurrent(int item);

  Ref<SceneObject> _spinnedItem;  // copied for each game
  Ref<ChallengeOptionController> _activeItem;
  Ref<SceneObject> _root;
  Ref<Image> _lockIcon;
  float _spacing = 20, _maxSpeed = 100;  // units, and units a second
  Ref<Configs::DailyChallengeConfig> _config;
  float _stopDuration = 2;  // seconds

  List<Ref<ChallengeOptionController>> _items;
  int _currentItem = 0;
  float _boxSize = 0, _stopTimer = 0;
  bool _isSpinning = false, _isStopping = false, _isLocked = false;

  COMPONENT(DailyChallengeGameSelectionSpinner, Component)
};

}  // namespace Core::UI
