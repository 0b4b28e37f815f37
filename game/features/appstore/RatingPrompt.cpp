/*
 * Shows the rating prompt inside the game and hands the answer to a callback. A button sets the
 * answer and starts the closing animation, whose end reports it through OnClosed. The starred form
 * keeps the rate button off until a star is chosen, and the number of stars then decides between
 * WillRate and DontAskMeAgain.
 */
#include "game/features/appstore/RatingPrompt.hpp"

#include "engine/app/App.hpp"
#include "engine/core/Needed.hpp"
#include "game/features/appstore/Vossel.hpp"

namespace PellucorGames::VosselModule::Views {

FIELDS(RatingPromptBase, (animator, Needed()), OnClosed, OnDontWantToRate)
FIELDS(SimpleRatingPrompt, (rateButton, Needed()), (askLaterButton, Needed()), (dontAskMeAgainButton, Needed()))
FIELDS(StarredRatingPrompt, (starButtons, Needed()))
FIELDS(StarRatingButton, prompt, (button, Needed()), (fill, Needed()))

void RatingPromptBase::AskForRating(std::function<void(UserResponse)> userResultCallback) {
  userCallback = std::move(userResultCallback);
}

void RatingPromptBase::OnDestroyed() {
  // Catches a prompt that is destroyed before OnClosed: its caller still gets WontRate. After a
  // normal close the callback is already empty and nothing happens.
  if (!App::IsQuitting()) Report(UserResponse::WontRate);
}

void RatingPromptBase::Answer(UserResponse response) {
  userResponse = response;
  animator->SetTrigger("close");
}

void RatingPromptBase::Report(UserResponse response) {
  // Emptied before the call, because the callback may destroy this prompt and so come back here
  // through OnDestroyed.
  if (auto callback = std::exchange(userCallback, nullptr)) callback(response);
}

void SimpleRatingPrompt::AskForRating(std::function<void(UserResponse)> userResultCallback) {
  RatingPromptBase::AskForRating(std::move(userResultCallback));
  rateButton->click.Add(this, &SimpleRatingPrompt::OnWantToRate);
  askLaterButton->click.Add(this, &SimpleRatingPrompt::OnDontWantToRate);
  dontAskMeAgainButton->click.Add(this, &SimpleRatingPrompt::OnDontAskMeAgain);
}

void StarredRatingPrompt::AskForRating(std::function<void(UserResponse)> userResultCallback) {
  SimpleRatingPrompt::AskForRating(std::move(userResultCallback));
  // Puts all stars out, since no index is <= -1.
  Toggle(-1);
  allowReview = false;
  LetRate(false);
}

void StarredRatingPrompt::OnWantToRate() {
  if (allowReview) SimpleRatingPrompt::OnWantToRate();
  else OnDontAskMeAgain();
}

void StarredRatingPrompt::Toggle(const Ref<StarRatingButton>& button) {
  int index = starButtons.IndexOf(button);
  if (index < 0) return LogOf("Vossel").Error("Toggled StarRatingButton is not listed under starButtons.");
  LetRate(true);
  // The index starts at 0: with a minimum of 4, the fourth star gives 3 + 1 >= 4 and allows the
  // review, the third does not.
  allowReview = index + 1 >= Vossel::Config()->MinimumStarsRequired;
  Toggle(index);
}

void StarredRatingPrompt::LetRate(bool on) {
  rateButton->interactable = on;
  if (auto group = rateButton->object->Get<OpacityGroup>()) group->opacity = on ? 1 : 0.5f;
}

void StarredRatingPrompt::Toggle(int buttonIndex) {
  for (int i = 0; i < starButtons.Count(); ++i) starButtons[i]->Toggle(i <= buttonIndex);
}

}  // namespace PellucorGames::VosselModule::Views
