/*
 * Answers a bid request after 0.2 seconds, unless the mode is Slow or Silent, with "no bid" if the
 * service fails by then.
 */
#include "services/amazon/AmazonAds.hpp"

AmazonAds& AmazonAds::Instance() {
  static auto& amazon = *new AmazonAds;
  return amazon;
}

void AmazonAds::RequestBid(const std::string& slot, int width, int height, std::function<void(bool, Value)> answer) {
  Record("RequestBid", slot, width, height);
  Answer([this, answer] { answer(!Fails(), Value(Fails() ? "no bid" : "bid")); }, 0.2f);
}
