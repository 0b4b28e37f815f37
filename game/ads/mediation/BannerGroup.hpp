#pragma once
#include "game/ads/mediation/AdView.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// Several banners of which one is seen. At the start of the game the fast one loads while all other ads wait; after it
// the others join, and the dearest takes the place.
class BannerGroup : public Ad {
 public:
  // The fast one first. Those that wait are asked for when the game begins to load.
  BannerGroup(List<Ref<AdView>> units, std::function<List<Ref<Ad>>()> others);

  AdState State() const override { return selected->State(); }
  void Initialize() override;
  void Show(const std::string& tag) override;
  void Hide() override;
  void Destroy() override;

 protected:
  void LoadNow() override;

 private:
  enum class Phase { FastAlone, Replaced, Joined };

  void HoldOthers();
  Routine GoOnAfter(float seconds);
  void GoOn();
  void Join();
  void ShowFirstLoaded();
  void ReplaceFast();
  void OnReplacementLoaded();
  Routine Poll();
  void Choose();
  void SwitchTo(const Ref<AdView>& unit);
  double ShownBefore(const Ref<AdView>& unit) const;

  List<Ref<AdView>> units;
  std::function<List<Ref<Ad>>()> others;
  Ref<AdView> selected;
  Phase phase = Phase::FastAlone;
  bool areOthersHeld = false;
  std::string tag;
  OrderedMap<std::string, double> shownAt;  // by unit
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
