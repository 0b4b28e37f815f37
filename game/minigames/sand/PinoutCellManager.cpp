/*
 * Draws face up or face down at random, builds the sand world from its template and gives it the
 * same target, so that the question and the win agree. The world's success and failure events end
 * this level. The world controller can be fetched only after the mirror has been initialized with
 * the template. The question is written at the start and again when the language changes.
 */
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/MirrorSelectAndDragController.hpp"
#include "game/minigames/sand/PinoutGameController.hpp"
#include "game/ui/LocalizationManager.hpp"

using Core::Managers::LocalizationManager;

// The level around the sand: tells how the phone is to be held in the end.
class PinoutCellManager : public BaseCellManager {
 public:
  void OnCreated() override {
    // Drawn before the base class is set up, so that whatever runs from there already finds the
    // final target.
    targetOrientation = Random::Below(2) ? Orientation::FaceUp : Orientation::FaceDown;
    BaseCellManager::OnCreated();
    auto mirror = worldMirror->Get<MirrorSelectAndDragController>();
    mirror->InitializeTheWorld(threeDimWorldTemplate, true);
    // The template has to bring a PinoutGameController, as the lines below use it without a check.
    worldController = mirror->worldController.As<PinoutGameController>();
    worldController->targetOrientation = targetOrientation;
    worldController->OnSuccessDelegate.Add(this, &PinoutCellManager::EndWithSuccess);
    worldController->OnFailureDelegate.Add(this, &PinoutCellManager::EndWithFailure);
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    if (firstSfxSource) firstSfxSource->Play();
    ShowQuestion();
  }
  void OnLocalizationChanged() override {
    BaseCellManager::OnLocalizationChanged();
    ShowQuestion();
  }

 private:
  void ShowQuestion() {
    // The text is optional: without it the level still runs, only without a written question.
    if (!questionText) return;
    questionText->text =
        LocalizationManager::Instance()->GetFormatted("GyroTest", "Gyro test: Orientation - {0}", {TargetName()});
  }
  std::string TargetName() const {
    // The draw in OnCreated yields only FaceUp and FaceDown; the other names matter only if it is
    // widened.
    switch (targetOrientation) {
      case Orientation::Portrait: return LocalizationManager::Get("RollNowhere", "Roll Nowhere");
      case Orientation::UpsideDown: return LocalizationManager::Get("RollUpsideDown", "Roll Upside Down");
      case Orientation::Left: return LocalizationManager::Get("RollLeft", "Roll Left");
      case Orientation::Right: return LocalizationManager::Get("RollRight", "Roll Right");
      case Orientation::FaceUp: return LocalizationManager::Get("FaceUp", "Face Up");
      case Orientation::FaceDown: return LocalizationManager::Get("FaceDown", "Face Down");
      default: return "";
    }
  }

  Ref<SoundSource> firstSfxSource;
  Ref<SceneObject> threeDimWorldTemplate, worldMirror;
  Ref<TextGraphic> questionText;
  Orientation targetOrientation = Orientation::Portrait;
  Ref<PinoutGameController> worldController;

  COMPONENT(PinoutCellManager, BaseCellManager)
};
// The mirror is marked as needed because OnCreated uses it unchecked, while the sound and the text
// are tested before use.
FIELDS(PinoutCellManager, firstSfxSource, threeDimWorldTemplate, (worldMirror, Needed()), questionText)
