#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/features/selftest/TraumaTestData.hpp"

namespace Core::UI {

// A statement about the player. Its picture has the name of its text.
struct TraumaRatingQuestionData {
  Core::TraumaType TraumaType = Core::TraumaType::Emotional;
  std::string _ratingQuestionLocalizationKey;

  std::string QuestionAsset() const { return "Shared/Statements/" + _ratingQuestionLocalizationKey; }
};

// All statements of a test, those of its first part first.
class TraumaRatingTestData : public Shared {
 public:
  List<TraumaRatingQuestionData> QuestionData;

  COMPONENT(TraumaRatingTestData, Shared)
};

// Shows one statement with its picture, and five faces to answer it.
class TraumaRatePanel : public Component {
 public:
  Event<int> OnRate;
  Event<> OnGoBack;

  void ShowProgress(int number, int count);
  // The picture of the next one, if there is any, is fetched meanwhile.
  void InitializePanel(const TraumaRatingQuestionData& question, const TraumaRatingQuestionData* next);
  // What explains the faces hides them.
  void ShowInfo(bool on);
  void ReleaseResources();

  // Bound to the buttons.
  void Rate(int rating);
  void GoBack();

  void OnCreated() override {
    _infoOkButton->click.Add(this, [this] { ShowInfo(false); });
  }

 private:
  // On its way until it has a source.
  struct Picture {
    std::string path;
    Ref<SceneObject> source;
  };
  void Fetch(Picture& picture, const std::string& path);
  void ShowPicture();

  Ref<TextGraphic> _progressText, _titleText, _questionText;
  Ref<Button> _infoOkButton;
  Ref<Image> _traumaIcon;
  List<Ref<Sprite>> _traumaIcons;  // by theme
  Ref<SceneObject> _questionImage, _infoPanel, _ratingButtonPanel, progress;
  Picture current, next;
  double shownAt = 0;

  COMPONENT(TraumaRatePanel, Component)
};

}  // namespace Core::UI
