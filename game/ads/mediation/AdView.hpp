#pragma once
#include "game/ads/mediation/AdUnit.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// A unit that lies beside the game: a banner or a rectangle. The SDK gives it a new ad now and then by itself.
class AdView : public AdUnit {
 public:
  using AdUnit::AdUnit;

  AdState State() const override;
  void Show(const std::string& tag) override;
  void Hide() override;
  void Destroy() override;
  // Gone for good, and nobody is told.
  void Drop();

 protected:
  void LoadNow() override;
  bool IsReady() const override { return isLoaded; }
  void Request() override;
  void Take(AdSignal signal, const AdInfo& info) override;

 private:
  void Create();
  void CreateBanner();
  void Draw();

  std::string network;
  float screenWidth = 0;
  bool isLoaded = false, isDestroyed = true;
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
