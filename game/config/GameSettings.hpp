#pragma once
#include "engine/core/Table.hpp"

namespace Core {

// Addresses outside the game that belong to a build.
class GameSettings : public Shared {
 public:
  std::string TrackerClickAddress, TrackerImpressionAddress;  // of the attribution service
  std::string SocialNetworkPage;
  std::string StoreDetailsPage;  // the application identifier follows it

  static const GameSettings& Get();

  COMPONENT(GameSettings, Shared)
};

// Links of the attribution service, which counts what was shown and tapped.
namespace TrackerLinks {
std::string GetLinkByToken(const std::string& token, const std::string& customParameter = {});
std::string GetImpressionByToken(const std::string& token, const std::string& customParameter = {});
std::string GetLink(const std::string& link, const std::string& customParameter);
}  // namespace TrackerLinks

}  // namespace Core
