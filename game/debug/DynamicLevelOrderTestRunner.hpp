#pragma once
#include "engine/scene/Component.hpp"

namespace Core::DebugTools {

// Walks through a row of levels as if they were all won, and logs which question each of them has and whether a hard
// one came out of turn. It changes the player's profile as real play does.
class DynamicLevelOrderTestRunner : public Component {
 public:
  static void Begin();
  Routine RunSequence();

 private:
  int startLevel = 1, levelCount = 20;
  float delaySeconds = 1;
  bool overrideDynamicConfig = false, dynamicLevelOrder = true;  // the remote values, if they are overridden
  int dynamicLevelFrequency = 5;
  List<int> hintUsedLevels;

  COMPONENT(DynamicLevelOrderTestRunner, Component)
};

}  // namespace Core::DebugTools
