#include "engine/animation/Skeleton.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"

using Core::Managers::LevelManager;

// A figure that watches the game: it jumps for joy at each part that is done and at the end, and is sorry for a lost
// attempt.
class Onlooker : public Component {
 public:
  void OnStarted() override {
    level = object->GetUp<BaseCellManager>();
    game = object->GetUp<GameCellManager>();
    LevelManager::OnLevelSuccessStart.Add(this, [this](bool isSolved) {
      if (isSolved) Cheer();
    });
    LevelManager::OnLevelFailStart.Add(this, [this] { Answer("sad", 0); });
  }
  // A small game is won before its closing scene, the level after it.
  void OnFrame() override {
    if (game && game->HasWon()) return Cheer();
    int done = level ? level->stepSize : 0;
    if (std::exchange(stepsSeen, done) < done && done < level->questionStepSize && !isGlad) Answer("happy", 1);
  }
  void OnDisabled() override {
    isGlad = false;
    StandStill();
  }

 private:
  static constexpr int JumpsAtTheEnd = 4;

  void Cheer() {
    if (!std::exchange(isGlad, true)) Answer("happy", JumpsAtTheEnd);
  }
  void Answer(const std::string& clip, int jumps) {
    if (!object->IsActiveInHierarchy()) return;
    StandStill();
    feeling = Start(Feel(clip, jumps));
  }
  Routine Feel(std::string clip, int jumps) {
    constexpr float JumpDuration = 0.4f, LeastTime = 1.6f, Height = 60;
    auto figure = object->Get<Skeleton>();
    figure->SetAnimation(0, clip, true);
    ground = object->anchoredPosition;
    for (float t = 0; t < std::max(LeastTime, JumpDuration * static_cast<float>(jumps)); t += Time::dt) {
      float share = t / JumpDuration, inJump = share - std::floor(share);
      float height = share < static_cast<float>(jumps) ? 4 * Height * inJump * (1 - inJump) : 0;
      object->anchoredPosition = *ground + Vector2{0, height};
      co_await NextFrame{};
    }
    StandStill();
  }
  void StandStill() {
    feeling.Stop();
    if (!ground) return;
    object->anchoredPosition = *std::exchange(ground, std::nullopt);
    auto figure = object->Get<Skeleton>();
    figure->SetAnimation(0, figure->playOnActivation, true);
  }

  Ref<BaseCellManager> level;
  Ref<GameCellManager> game;
  Handle feeling;
  std::optional<Vector2> ground;  // while it is moved
  int stepsSeen = 0;
  bool isGlad = false;  // for the last time

  COMPONENT(Onlooker, Component)
};
FIELDS(Onlooker)
