#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/ui/LiquidGraphic.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/minigames/watersort/WaterColorSortLevel.hpp"

// A glass of the water sort game. What it holds changes at once and in whole units; what is seen follows, so that a
// pour may be cut off at any moment.
class Holder : public Component {
 public:
  bool NeedsReward = false;  // the extra glass: locked until a video has been watched
  bool IsPending = false;    // raised
  Ref<Button> place;         // takes its taps, also while it is away pouring

  void Init(const List<LiquidData>& layers);
  const List<LiquidData>& Liquids() const { return _liquids; }
  int CurrentTotal() const;
  bool IsEmpty() const { return _liquids.empty(); }
  bool IsFull() const { return CurrentTotal() >= _maxValue; }
  bool IsFullAndSuccess() const { return IsFull() && _liquids.Count() == 1; }
  bool IsLocked() const { return NeedsReward && !_rewardGiven; }
  Color ColorOf(int groupId) const;

  void StartPending();
  void ClearPending();
  // Pours as much of the top layer as there is room for. The call comes as soon as that has moved.
  Routine MoveAndTransferLiquid(Ref<Holder> target, std::function<void()> onLiquidTransferComplete);
  // Where it stands, upright and still, whatever it was doing.
  void Rest();
  void MoveHolderForSuccess(Vector2 point);
  void AfterRewardedAdWatched();
  void PlaySuccess();
  void EnableWinningItems();

 private:
  struct Pose {
    Vector2 place;
    float angle;
  };
  Pose PourOnto(const Holder& target, bool isFromLeft) const;
  void MoveTo(Pose pose, float seconds);
  void Return();
  void Take(int groupId, int amount);
  // With units that are still on their way out of it, or into it.
  void ShowLiquids(int groupId = 0, float onTheWay = 0);
  void ShowStream(const Holder& target, bool isFromLeft, float share);

  int _maxValue = 4;
  Ref<SoundClip> _popClip, _putClip, _completeClip;
  Ref<LiquidGraphic> _content;
  Ref<SceneObject> _leftSideDeliverPoint, _rightSideDeliverPoint;  // its lips
  Ref<Image> _liquidLine;                                          // the stream
  Ref<SoundSource> _audio;                                         // has the sound of pouring
  Ref<SceneObject> _rewardIcon, _cork;
  Ref<Particles> _successParticle;
  Ref<SceneObject> _strawAndUmbrella;
  List<Color> _groupColors;
  float _fullLean = 82;       // degrees, when it pours
  List<LiquidData> _liquids;  // the lowest first
  bool _rewardGiven = false;
  Vector2 OriginalPoint;

  COMPONENT(Holder, Component)
};
