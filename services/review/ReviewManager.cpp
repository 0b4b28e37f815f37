/*
 * Both steps of a review run through Finish, which records the step and ends its task half a
 * second later, with StoreNotFound if set to fail.
 */
#include "services/review/ReviewManager.hpp"

ENUMERATION(ReviewErrorCode, NoError, StoreNotFound, InvalidRequest, InternalError)

ReviewManager& ReviewManager::Instance() {
  static auto& instance = *new ReviewManager;
  return instance;
}

// A desktop has no store: nothing is shown.
Task<ReviewManager::Answer> ReviewManager::Finish(const std::string& operation) {
  constexpr float Seconds = 0.5f;
  Record(operation);
  Task<Answer> task;
  // Qualified because the nested struct Answer hides the inherited method.
  StandIn::Answer(
      [this, task]() mutable {
        task.Succeed({Fails() ? ReviewErrorCode::StoreNotFound : ReviewErrorCode::NoError, {}});
      },
      Seconds);
  return task;
}
