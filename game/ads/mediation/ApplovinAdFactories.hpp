#pragma once
#include "game/ads/core/Ad.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// Another bidder's way to bring its own interstitials and rewarded videos.
struct IApplovinFullScreenAdFactory {
  virtual ~IApplovinFullScreenAdFactory() = default;
  virtual int Priority() const = 0;  // the highest is asked first
  virtual bool CanCreate(AdKind kind) = 0;
  virtual Ref<Ad> Create(AdKind kind) = 0;
};

namespace ApplovinAdFactories {

// Before the mediation SDK starts. One of each class, for the whole run.
void Register(IApplovinFullScreenAdFactory* factory);
// None: the format's own units serve it.
Ref<Ad> TryCreate(AdKind kind);

}  // namespace ApplovinAdFactories

namespace ApplovinLoadPolicy {

// Units load without asking for a bid before, where another bidder takes part anyway.
inline bool SuppressAmazonPreload = false;

}  // namespace ApplovinLoadPolicy

}  // namespace PellucorGames::ZandorModule::Services::Applovin
