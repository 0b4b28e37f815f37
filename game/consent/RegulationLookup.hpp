#pragma once
#include <optional>

#include "engine/core/Table.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Tasks.hpp"
#include "game/consent/Area.hpp"

namespace PellucorGames::DataUsageConsentModule {

using Core::Area;

// Finds out which privacy regulation holds where the player is. Never fails: what goes wrong counts as Safe.
class IGetAreaResultAsyncHandler : public Shared {
 public:
  virtual Task<Area> GetResultAsync() = 0;
  // Whether the answer is only a guess, because nobody could be asked.
  virtual bool HasFailed() const { return false; }

  COMPONENT(IGetAreaResultAsyncHandler, Shared)
};

// Asks a web service once a run.
class RegulationLookupServiceBase : public IGetAreaResultAsyncHandler {
 public:
  std::string RawData;
  std::optional<Area> Result;

  Task<Area> GetResultAsync() override;
  bool HasFailed() const override { return hasFailed; }
  virtual std::string URL() const = 0;

 protected:
  virtual Area EvaluateData() = 0;

  std::string host;  // with "https://"; without one the place stays unknown

 private:
  Routine Ask(Task<Area> answer);

  bool hasFailed = false;

  COMPONENT(RegulationLookupServiceBase, IGetAreaResultAsyncHandler)
};

struct HttpGDPRInfo {
  std::string identifier, country, region;
  int64_t ageGateLimit = 0;
};

class HttpRegulationLookupService : public RegulationLookupServiceBase {
 public:
  std::string URL() const override { return host + "/api/v1/user-lookup"; }

 protected:
  Area EvaluateData() override;

  COMPONENT(HttpRegulationLookupService, RegulationLookupServiceBase)
};

struct EEAInfo {
  bool is_request_in_eea_or_unknown = false;
};

class GoogleRegulationLookupService : public RegulationLookupServiceBase {
 public:
  std::string URL() const override { return host + "/getconfig/pubvendors"; }

 protected:
  Area EvaluateData() override;

  COMPONENT(GoogleRegulationLookupService, RegulationLookupServiceBase)
};

}  // namespace PellucorGames::DataUsageConsentModule
