#include "services/facebook/Facebook.hpp"

Facebook& Facebook::Instance() {
  static auto& facebook = *new Facebook;
  return facebook;
}

void Facebook::Init(std::function<void()> answer) {
  Record("Init");
  Answer([this, answer] { isInitialized = !Fails(), answer(); }, 0.2f, true);
}
