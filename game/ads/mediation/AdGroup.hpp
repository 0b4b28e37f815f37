#pragma once
#include "game/ads/core/ZandorConfig.hpp"
#include "game/ads/mediation/AdUnit.hpp"
#include "game/ads/mediation/ApplovinMediationServiceConfig.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// In what the formats differ.
struct GroupRules {
  float ApplovinMediationServiceConfig::*firstTimeout;    // how long the first unit loads alone
  float ApplovinMediationServiceConfig::*switchInterval;  // how long one unit may be preferred
  bool ZandorConfig::*loadsAfterClose;
  const char *tag = "", *name = "";  // in the log
};

// Several units that look like one ad: all are loaded, the dearest is shown.
class AdGroup : public Ad {
 public:
  AdGroup(List<Ref<AdUnit>> units, const GroupRules& rules);

  AdState State() const override;
  void Initialize() override;
  void Show(const std::string& tag) override;

 protected:
  void LoadNow() override;

 private:
  void BeginWithFirst();
  void GoOn();
  Routine GoOnAfter(float seconds);
  Ref<AdUnit> Pick() const;
  double ScoreOf(const Ref<AdUnit>& unit) const;

  const List<Ref<AdUnit>> units;
  const GroupRules rules;
  Ref<AdUnit> selected, last;  // last: none before the first show
  double lastSince = 0;
  bool isInitialized = false, isFirstAlone = false;
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
