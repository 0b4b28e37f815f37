#pragma once
#include "game/ads/core/Ad.hpp"
#include "game/foundation/Service.hpp"

namespace PellucorGames::ZandorModule {

// What the configuration of every mediation service has: its SDK's key, and the unit of each format.
class MediationServiceConfig : public Shared {
 public:
  std::string ApplicationID, BannerID, InterstitialID, RewardedVideoID, AppOpenID, MrecID;
  bool IsChildApp = false;

  COMPONENT(MediationServiceConfig, Shared)
};

// A service of the ad module that hands out ads:
//   class TestService : public Jorbitt::Service<TestService, Zandor, ZandorConfig, ZandorDebugger, MediationService>
class MediationService : public Jorbitt::ServiceBase {
 public:
  // None while it doesn't serve that format.
  virtual Ref<Ad> Find(AdKind kind) = 0;
  virtual std::string SDKVersion() const = 0;
  // As the SDK knows it once it has started.
  virtual std::string CountryCode() const { return ""; }
  // Of the banner on the screen, in units of the game's canvas.
  virtual float BannerHeight() const { return 0; }
  // From the foot of the screen to the upper edge of a banner that may come there, in the same units. Known before the
  // service is ready.
  virtual float BannerRoom() const { return 0; }
  // False if its ads have no sound that could be switched off.
  virtual bool SetMuted(bool isMuted) { return (void)isMuted, false; }
  virtual void OpenDebugMenu() {}
};

}  // namespace PellucorGames::ZandorModule
