#pragma once
#include "services/StandIn.hpp"

enum class ReviewErrorCode { NoError, StoreNotFound, InvalidRequest, InternalError };

// Only the store can read it.
struct ReviewInfo {};

// The store's own dialog for a review. The store decides whether it is shown, and tells nobody what the player did.
class ReviewManager : public StandIn {
 public:
  static ReviewManager& Instance();

  struct Answer {
    ReviewErrorCode error = ReviewErrorCode::NoError;
    ReviewInfo info;
  };
  Task<Answer> RequestReviewFlow() { return Finish("RequestReviewFlow"); }
  Task<Answer> LaunchReviewFlow(const ReviewInfo&) { return Finish("LaunchReviewFlow"); }

 private:
  ReviewManager() : StandIn("Review") {}
  Task<Answer> Finish(const std::string& operation);
};
