/*
 * Runs a test's play in a forked child process and steers the started game from there. The child
 * answers through its exit code, since gtest failures recorded in it stay in its own copy of
 * memory. Within a run Begin comes first; ReachMap and PlayUntil then take turns between looking
 * at the UI state and stepping the engine.
 */
#include "tests/support/Game.hpp"

#include <sys/wait.h>
#include <unistd.h>

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "game/startup/StartUpTable.hpp"
#include "game/ui/UIManager.hpp"
#include "services/network/Reachability.hpp"

namespace {

// Whatever befalls the phone meanwhile, these come from what somebody forgot.
void FailOnForgottenRows() {
  for (auto& line : Log::Lines())
    for (auto forgotten : {"not found in Nimbrel.Config.events", "doesn't have any provider"})
      if (line.text.find(forgotten) != std::string::npos) ADD_FAILURE() << line.text;
}

}  // namespace

bool Game::Run(std::function<void()> play) {
  // Flushed before the fork, or the child would inherit unwritten output and print it a second
  // time.
  std::fflush(nullptr);
  pid_t child = fork();
  if (child == 0) {
    Log::printed = Severity::Error;
    Guarded("run",
            [&] {
              AppInfo::Read(TemporaryFolder() + "/data");
              play();
              Engine::Quit();
            }) ||
        (ADD_FAILURE() << "the run ended with a fault", false);
    FailOnForgottenRows();
    std::fflush(nullptr);
    // _exit leaves out the exit handlers and static destructors copied from the parent. It does
    // not flush stdio either, hence the flush before it.
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  // A child ended by a signal has not exited normally, so a crash gives false too.
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

void Game::Begin() {
  if (!Network::forcedReachability) Network::forcedReachability = Reachability::LocalNetwork;
  Engine::Start(StartUpTable());
}

bool Game::IsOnMap() { return Core::UI::UIManager::CurrentHeadState() == Core::HeadGuiState::Main; }

bool Game::IsInLevel() { return Core::UI::UIManager::CurrentHeadState() == Core::HeadGuiState::GamePlay; }

bool Game::PlayUntil(std::function<bool()> test, float limit) {
  // Sixty steps count as a second: a limit of 20 allows 1200 looks, and a test that holds at once
  // costs no frame.
  for (int frame = 0; frame < limit * 60; ++frame) {
    if (test()) return true;
    Engine::Step();
  }
  return false;
}

void Game::AnswerQuestions() {
  auto isThere = [](const char* button) {
    for (auto scene : Scenes::All())
      for (auto root : scene->roots)
        if (root->IsActiveInHierarchy() && root->Child(button)) return true;
    return false;
  };
  for (auto button : {"Panel/Confirm", "Card/Accept"})
    if (isThere(button)) finger.Tap(button);
}

float Game::ReachMap(float limit) {
  for (float seconds = 0; seconds < limit; seconds += 0.5f) {
    if (IsInLevel()) Core::UI::UIManager::Instance()->ReturnToMap();
    bool hasPresent = Core::UI::UIManager::CurrentState() == Core::GuiState::DailyBonus;
    if (IsOnMap() && !hasPresent) return seconds;
    if (hasPresent) finger.Tap("ClaimButton");
    AnswerQuestions();
    Engine::Run(0.5f);
  }
  return -1;
}
