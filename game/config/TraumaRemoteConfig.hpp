#pragma once
#include "game/config/RemoteConfigServices.hpp"

namespace PellucorGames::GameUtilities::Models {

// The self-assessment questionnaire. Its values are those of the asset.
class TraumaRemoteConfig : public FaldrenModule::RemoteConfigAsset<FaldrenModule::Services::AdmostRemoteConfigService> {
 public:
  int traumaTestVariant = 0, traumaTestResultVariant = 0;
  bool traumaIntroForced = false;
  int traumaSubjectVariant = 0;
  std::string traumaTestStartLevels = "10,20,30,40,50";  // of the parts, in their order

  List<int> StartLevels() const;
  int MinimumStartLevel() const;  // 0 without any

  COMPONENT(TraumaRemoteConfig, FaldrenModule::RemoteConfigAsset<FaldrenModule::Services::AdmostRemoteConfigService>)
};

}  // namespace PellucorGames::GameUtilities::Models
