#pragma once
#include "engine/sound/SoundSource.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/ContentConfigs.hpp"
#include "game/ui/widgets/PromotionAnimController.hpp"

namespace Core::UI {

// A chapter's picture on the wheel.
class WheelItemBehaviour : public Component {
 public:
  void SetIcon(Ref<Sprite> icon) { _icon->sprite = icon; }
  bool IsFinished() const { return _tickIcon->IsActive(); }
  void SetIsFinished(bool on);
  void SetSelected(bool on) { _selectedAnim->SetEnabled(on); }

 private:
  Ref<Image> _icon;
  Ref<SceneObject> _tickIcon;
  Ref<Utility::PromotionAnimController> _selectedAnim;

  COMPONENT(WheelItemBehaviour, Component)
};

// A wheel of chapters. It stops at one that is not finished yet.
class WheelBehaviour : public Component {
 public:
  // A segment comes below the pointer when the wheel has been turned by an angle between these, in degrees. One of them
  // may reach over 0.
  struct RotationData {
    float RotationStart = 0, RotationEnd = 0;
    Ref<WheelItemBehaviour> Item;
    Configs::RushChapterData Data = {};

    bool Has(float angle) const;
    float Middle() const;
  };

  Event<TriviaChapterType> OnStoppedSpinning;

  // One chapter for each segment, in their order. Gives false if there are more or fewer.
  bool Initialize(const List<Configs::RushChapterData>& chapters, const List<TriviaChapterType>& finished);
  void StartSpinning();
  // Slows down for so many seconds, then looks for a chapter and shows it.
  void StopSpinning(float duration);

  void OnFrame() override;

 private:
  void BlinkLights();
  void SetRotation(float angle);
  void Turn(float speed) { SetRotation(_currentRotation + speed * Time::dt); }
  const RotationData& Active() const;

  Routine Stop(float duration);
  Routine SlowDown(float duration);
  Routine FindUnfinished();
  Routine Centre();
  void Reveal();

  Ref<SoundSource> _audioSource;
  Ref<SceneObject> _confetti, _light1, _light2, _rotatingWheel;
  Ref<TextGraphic> _activeItemText, _questionMarkText;
  List<RotationData> _rotatingItems;
  float _rotationSpeed = 0;                                  // degrees a second
  float _lightSetDuration = 0.5f;                            // seconds
  TriviaChapterType _activeIndex = TriviaChapterType::None;  // below the pointer
  float _currentRotation = 0, _lightTimer = 0;
  bool _isSpinning = false;

  COMPONENT(WheelBehaviour, Component)
};

}  // namespace Core::UI
