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

}  // namespace Core
