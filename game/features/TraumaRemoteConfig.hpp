#pragma once
#include "game/config/RemoteConfigServices.hpp"

namespace PellucorGames::GameUtilities::Models {

// The self-assessment questionnaire. Its values are those of the asset.
class TraumaRemoteConfig : public FaldrenModule::RemoteConfigAsset<FaldrenModule::Services::AdmostRemoteConfigService> {
 public:
  int traumaTestVariant = 0, traumaTestResultVariant = 0;
  bool traumaIntroForced = false;
  int traumaSubjectVariant = 0;
  std::string traumaTestStartLevels;  // with commas between them

  List<int> StartLevels() const;
  int MinimumStartLevel() const;  // 0 without any

  COMPONENT(TraumaRemoteConfig, FaldrenModule::RemoteConfigAsset<FaldrenModule::Services::AdmostRemoteConfigService>)
};

}  // namespace PellucorGames::GameUtilities::Models
