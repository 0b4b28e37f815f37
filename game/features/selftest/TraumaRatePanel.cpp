/*
 * Shows one statement at a time with a picture that loads in the background, and passes ratings
 * and the way back on as events. Two slots hold the pictures: the one on show and the one fetched
 * ahead, which moves up when the next statement comes. A load that finishes finds its slot by
 * path, because the slots may have shifted meanwhile. Emptying both slots makes late loads match
 * nothing.
 */
#include "game/features/selftest/TraumaRatePanel.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

RECORD(TraumaRatingQuestionData, TraumaType, _ratingQuestionLocalizationKey)
FIELDS(TraumaRatingTestData, QuestionData)
FIELDS(TraumaRatePanel, _progressText, _titleText, _questionText, _traumaIcon, _traumaIcons, _questionImage, _infoPanel,
       _infoOkButton, _ratingButtonPanel, progress, Rate, GoBack)

namespace {

constexpr float PopSeconds = 0.25f, PopFrom = 0.9f;

}  // namespace

void TraumaRatePanel::ShowProgress(int number, int count) { _progressText->SetText(Format("{0}/{1}", number, count)); }

void TraumaRatePanel::InitializePanel(const TraumaRatingQuestionData& question, const TraumaRatingQuestionData* after) {
  _questionText->SetText(Managers::LocalizationManager::Get(question._ratingQuestionLocalizationKey, ""));
  _titleText->SetText(TraumaTestData::GetRatingTitleText(question.TraumaType));
  // The enum value is the index, so the icons must stand in the order of TraumaType.
  _traumaIcon->sprite = _traumaIcons[static_cast<int>(question.TraumaType)];
  shownAt = Time::now;
  current = std::exchange(next, {});
  // Differs for the first statement, when nothing was fetched ahead. If the path fits but the
  // source is still empty, the load is under way and its callback shows the picture.
  if (current.path != question.QuestionAsset()) Fetch(current, question.QuestionAsset());
  else if (current.source) ShowPicture();
  if (after) Fetch(next, after->QuestionAsset());
}

// Whoever is not waited for any more when it comes is not shown.
void TraumaRatePanel::Fetch(Picture& picture, const std::string& path) {
  // The path is set before the load starts, since the callback compares it with both slots.
  picture = {path, nullptr};
  Assets::LoadAsync<SceneObject>(path, [self = Ref<TraumaRatePanel>(this), path](Ref<SceneObject> source) {
    if (!self || !source) return;
    if (self->next.path == path) self->next.source = source;
    // A source already in place means this picture was shown before, so a second load of the same
    // path does not repeat the pop.
    if (self->current.path != path || self->current.source) return;
    self->current.source = source;
    self->ShowPicture();
  });
}

void TraumaRatePanel::ShowPicture() {
  for (auto old : _questionImage->Children()) Destroy(old);
  auto picture = Copy(current.source, _questionImage);
  picture->localScale = {PopFrom, PopFrom, 1};
  Tweens::Scale(picture, 1, PopSeconds)->SetEase(Ease::OutBack);
}

void TraumaRatePanel::ShowInfo(bool on) {
  _infoPanel->SetActive(on);
  _ratingButtonPanel->SetActive(!on);
  progress->SetActive(!on);
}

void TraumaRatePanel::ReleaseResources() { current = next = {}; }

// The second tap of a hasty finger is not meant for the statement that has just come.
void TraumaRatePanel::Rate(int rating) {
  if (Time::now - shownAt >= PopSeconds) OnRate.Raise(rating);
}

void TraumaRatePanel::GoBack() {
  if (_infoPanel->IsActive()) ShowInfo(false);
  else OnGoBack.Raise();
}

}  // namespace Core::UI
