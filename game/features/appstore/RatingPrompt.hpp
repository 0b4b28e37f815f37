#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/ui/Widgets.hpp"

namespace PellucorGames::VosselModule::Views {

enum class UserResponse : int32_t { WillRate = 0, WontRate = 1, DontAskMeAgain = 2 };

// Asks the player for a rating. Its closing animation ends by calling OnClosed.
class RatingPromptBase : public Component {
 public:
  // The callback gets the last answer, once.
  virtual void AskForRating(std::function<void(UserResponse)> userResultCallback);
  virtual void OnWantToRate() { Answer(UserResponse::WillRate); }
  virtual void OnDontWantToRate() { Answer(UserResponse::WontRate); }
  virtual void OnDontAskMeAgain() { Answer(UserResponse::DontAskMeAgain); }

  // A prompt that somebody else takes away was answered by nobody.
  void OnDestroyed() override;

 private:
  void Answer(UserResponse response);
  void OnClosed() { Report(userResponse); }
  void Report(UserResponse response);

  Ref<Animator> animator;
  std::function<void(UserResponse)> userCallback;
  UserResponse userResponse = UserResponse::WillRate;

  COMPONENT(RatingPromptBase, Component)
};

class SimpleRatingPrompt : public RatingPromptBase {
 public:
  void AskForRating(std::function<void(UserResponse)> userResultCallback) override;

 protected:
  Ref<Button> rateButton, askLaterButton, dontAskMeAgainButton;

  COMPONENT(SimpleRatingPrompt, RatingPromptBase)
};

class StarRatingButton;

// Only who gives enough stars is led to the store.
class StarredRatingPrompt : public SimpleRatingPrompt {
 public:
  void AskForRating(std::function<void(UserResponse)> userResultCallback) override;
  void OnWantToRate() override;
  void Toggle(const Ref<StarRatingButton>& button);
  // Lights all up to this one, the first being 0.
  void Toggle(int buttonIndex);

 private:
  void LetRate(bool on);

  List<Ref<StarRatingButton>> starButtons;
  bool allowReview = false;

  COMPONENT(StarredRatingPrompt, SimpleRatingPrompt)
};

class StarRatingButton : public Component {
 public:
  void Toggle(bool state) { fill->SetActive(state); }

  void OnEnabled() override { button->click.Add(this, &StarRatingButton::OnClick); }
  void OnDisabled() override { button->click.Remove(this, &StarRatingButton::OnClick); }

 private:
  void OnClick() { prompt->Toggle(Ref<StarRatingButton>(this)); }

  Ref<StarredRatingPrompt> prompt;
  Ref<Button> button;
  Ref<engine::SceneObject> fill;

  COMPONENT(StarRatingButton, Component)
};

}  // namespace PellucorGames::VosselModule::Views
