#pragma once
#include "engine/assets/Assets.hpp"

namespace PellucorGames::Jorbitt {

// Values of the build. A store saved under another pass phrase cannot be read any more.
class FoundationSettings : public Shared {
 public:
  std::string TimeServer, StorePassPhrase;

  static const FoundationSettings& Get();

  COMPONENT(FoundationSettings, Shared)
};

}  // namespace PellucorGames::Jorbitt
