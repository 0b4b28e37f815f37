#pragma once
#include "game/minigames/emoji/EmojiButtonController.hpp"

// Draws the right lines with a hand: one after another when somebody meets the first emoji level, one as a hint.
class EmojiTutorialController : public Component {
 public:
  static bool IsTutorialPlayed();
  static void SetIsTutorialPlayed(bool on);

  // The partner of each left button.
  void Initialize(List<Ref<EmojiButtonController>> left, List<Ref<EmojiButtonController>> right,
                  const List<int>& choices);
  // False when there is nothing to show, or not now.
  bool TryStartHint(bool respectTutorial);
  void SetCompleted(int left, int right, bool on);

  void OnDisabled() override;

 private:
  // The way between two that belong together.
  struct EmojiTutorialPart {
    int left = 0, right = 0;
    Ref<SceneObject> from, to;
    bool isCompleted = false;
  };
  bool TryStartHint();
  void StartTutorial();
  Routine PlayTutorial();
  Routine Demonstrate(int index);
  void PlaceLine(const EmojiTutorialPart& part);
  void SetOpacity(float opacity);

  Ref<Image> tutorialHand, line;
  std::vector<EmojiTutorialPart> activeParts;
  Handle tutorialHandle, hintHandle;
  bool isActive = false;  // somebody learns it: no other hints here
  bool isHintInQueue = false;

  COMPONENT(EmojiTutorialController, Component)
};
