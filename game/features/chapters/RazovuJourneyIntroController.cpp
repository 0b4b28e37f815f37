/*
 * Shows the story text before a journey level and starts that level when the player goes on.
 * Initialize stores the level and fades both texts in; the button and the back key then share
 * OnContinue, so there is no way back that skips the level.
 */
#include "game/features/chapters/RazovuJourneyIntroController.hpp"

#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(RazovuJourneyIntroView, TitleText, IntroText, ContinueButton)
FIELDS(RazovuJourneyIntroController)

using Managers::LevelManager;
using Managers::LocalizationManager;

namespace {

constexpr float FadeDelay = 0.5f, FadeSeconds = 0.5f;
constexpr Color Hidden{0, 0, 0, 0}, Black{0, 0, 0, 1};

}  // namespace

void RazovuJourneyIntroController::Initialize(int levelNo, const std::string& questionNo, int journeyLevelIndex) {
  _levelNo = levelNo;
  // The key doubles as the fallback: question 507 looks up Intro507 and shows that word if no text
  // is found.
  auto key = "Intro" + questionNo;
  view->IntroText->SetText(LocalizationManager::Get(key, key));
  auto episode = LocalizationManager::Numbered(LocalizationManager::Get("Episode", "EPISODE"), journeyLevelIndex);
  view->TitleText->SetText(LocalizationManager::Get("RazovuJourney", "WEMBO'S JOURNEY") + "\n" + episode);
  for (auto& text : {view->TitleText, view->IntroText}) {
    // Transparent from the start, then tinted to black after the delay, so the texts are fully
    // visible about one second after this call.
    text->color = Hidden;
    Later(this, FadeDelay, [text] { Tweens::Tint(text, Black, FadeSeconds); });
  }
}

void RazovuJourneyIntroController::AddHandlers() {
  view->ContinueButton->click.Add(this, &RazovuJourneyIntroController::OnContinue);
  UIManager::WhenBackIsPressed(this, &RazovuJourneyIntroController::OnContinue);
}

void RazovuJourneyIntroController::OnContinue() {
  // Taken before PlayLevel, which may change the screens, and tested after it: Finish runs only if
  // this controller is still there and on top.
  auto self = Ref<Controller>(this);
  LevelManager::PlayLevel(_levelNo, false);
  if (self && UIManager::Instance()->IsOnTop(self)) UIManager::Finish(self);
}

}  // namespace Core::UI
