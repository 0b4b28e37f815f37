#pragma once
#include "engine/core/Table.hpp"
#include "engine/time/Date.hpp"

// What is known of an ad, of what it earned and of what went wrong. Shared, never copied: whoever hears of an ad first
// may change what the next ones are told.
namespace PellucorGames::ZandorModule {

enum class AdOpError : int32_t { Unspecified = 0, Load = 1, Display = 2, RevenueDuplicate = 3 };
enum class AdAction : int32_t {
  Unknown = 0,
  Loaded = 1,
  Shown = 2,
  Watched = 3,
  Aborted = 4,
  Clicked = 5,
  Requested = 6
};

// One ad from its request to its end; each load makes a new one.
class AdDTO : public Shared {
 public:
  AdDTO();
  AdDTO(const std::string& format, const std::string& tag) : AdDTO() { Format = format, Tag = tag; }

  std::string UID, Id, Format, Tag, MediationSource, Source, CreativeId, Country;
  Date StartLoadingTime, EndLoadingTime, StartDisplayingTime, EndDisplayingTime;
  int64_t WaterfallLatency = 0;  // milliseconds
  std::string NetworkPlacement, RawData;
  double Ecpm = 0;  // cents per thousand impressions

  double LoadingDuration() const { return (EndLoadingTime - StartLoadingTime).TotalSeconds(); }
  double DisplayDuration() const { return (EndDisplayingTime - StartDisplayingTime).TotalSeconds(); }
  void SetEcpm(double revenue) { Ecpm = revenue * 100000; }
};

// One paid impression, in dollars and in cents per thousand.
class AdRevenueDTO : public Shared {
 public:
  double Revenue() const { return revenue; }
  void SetRevenue(double dollars) { revenue = dollars, ecpm = dollars * 1000 * 100; }
  double Ecpm() const { return ecpm; }
  void SetEcpm(double cents) { ecpm = cents, revenue = cents / 100000; }
  double EcpmInDollar() const { return ecpm / 100; }

 private:
  double revenue = 0, ecpm = 0;
};

class AdErrorDTO : public Shared {
 public:
  std::string Reason;
  AdOpError OpType = AdOpError::Unspecified;
};

}  // namespace PellucorGames::ZandorModule
