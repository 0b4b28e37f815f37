/*
 * Plays level after level until the stored OpenedLevel is beyond the wanted one. Each round of
 * PlayThrough looks at the screen anew: a level that is awake and not just passed gets its
 * solution played, otherwise the caller's function or GoOn deals with what is shown. Half a second
 * of game time follows, so that a tap can take effect before the next look.
 */
#include "tests/support/Road.hpp"

#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "services/applovin/AdNetwork.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;
using namespace LevelGame;

namespace {

// Taps what leads on, whatever the game shows between two levels, and something else if that did not help.
void GoOn(int turn) {
  // The order is a preference: of the buttons in sight, the earliest in this list is tried first.
  constexpr const char* Buttons[] = {"Buttons/Next",
                                     "Buttons/NoThanks",
                                     "Buttons/Claim",
                                     "ClaimButton",
                                     "Claim/Root/ClaimButton",
                                     "SpinButton",
                                     "OpenButton",
                                     "NextButton",
                                     "ContinueButton",
                                     "NoThanksButton",
                                     "LevelStartPanel/Root/Play",
                                     "Answers/Yes",
                                     "Play"};
  Game::AnswerQuestions();
  if (Ads::AreShowing()) {
    if (AdNetwork::Instance().player == AdNetwork::Player::Fingers) Ads::Close();
    return;
  }
  for (auto besideTheRoad : {GuiState::SpecialLevelIntro, GuiState::TraumaTestIntro})
    if (IsOpen(besideTheRoad)) return Touch::Back();
  constexpr auto NoVideo = "AdFailMessageBox/Root/Paper/Sheet/OK";
  if (IsInSight(NoVideo)) return finger.Tap(NoVideo);
  List<const char*> seen;
  for (auto button : Buttons)
    if (IsInSight(button)) seen.push_back(button);
  // The choice moves on after eight turns: with two buttons in sight, turns 0 to 7 tap the first,
  // 8 to 15 the second, and 16 the first again.
  if (!seen.empty()) finger.TapAt(MiddleOf(seen[turn / 8 % seen.Count()]));
}

}  // namespace

int Road::PlayThrough(int last, const std::function<bool(int)>& isPassedOtherwise,
                      const std::function<bool()>& isAnswered) {
  constexpr int Patience = 60;
  int passed = 0;
  for (int i = 0; i < Patience && !Game::IsInLevel() && !Game::IsOnMap(); ++i)
    Game::AnswerQuestions(), Engine::Run(0.5f);
  // A passed level sets idle back, so the patience holds for one stretch between two levels and
  // not for the whole road.
  for (int idle = 0; Owned("OpenedLevel") <= last && idle < Patience; ++idle) {
    auto level = UIManager::Instance() ? UIManager::Instance()->GameScreen()->LevelRoot() : nullptr;
    // A level that was just passed can still be on the screen in the next round; comparing with
    // passed keeps it from being played twice.
    bool isPlaying = Game::IsInLevel() && IsOpen(GuiState::None) && level && !level->IsAsleep() &&
                     LevelManager::CurrentLevelNo != passed && LevelManager::IsGamePlayActive;
    auto isShown = [&] {
      auto& parts = level->Children();
      return std::any_of(parts.begin(), parts.end(), [](auto part) { return part->IsActiveInHierarchy(); });
    };
    if (isPlaying) {
      Game::PlayUntil(isShown);  // where it is drawn its pictures come first
      Engine::Run(0.7f);
      if (!isPassedOtherwise || !isPassedOtherwise(LevelManager::CurrentLevelNo)) {
        // Set only while the solution plays. It makes the step "expect failed" wait for the sign
        // that tells of the failure.
        playground = level;
        PlaySolution(LevelManager::CurrentQuestionId);
        playground = nullptr;
      }
      if (testing::Test::HasFailure()) return LevelManager::CurrentLevelNo;
      passed = LevelManager::CurrentLevelNo;
      idle = 0;
    } else if (!isAnswered || !isAnswered()) {
      GoOn(idle);
    }
    Engine::Run(0.5f);
  }
  return Owned("OpenedLevel") > last ? 0 : Owned("OpenedLevel");
}
