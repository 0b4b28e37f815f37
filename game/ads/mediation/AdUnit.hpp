#pragma once
#include "game/ads/core/Ad.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// One unit of the mediation SDK that covers the game when it is shown. It neither retries nor loads again by itself.
class AdUnit : public Ad {
 public:
  AdUnit(AdKind kind, const std::string& id);

  const std::string& Id() const { return id; }
  double Price() const { return price; }  // of its latest ad, in dollars

  AdState State() const override;
  void Initialize() override;
  void Show(const std::string& tag) override;

 protected:
  void LoadNow() override;
  virtual bool Owns(const std::string& unit) const { return unit == id; }
  virtual bool IsReady() const;
  virtual void Request();
  virtual void Take(AdSignal signal, const AdInfo& info);

  // False if nothing can be loaded.
  bool BeginRecords();
  Ref<AdDTO> NewRecord() const;
  void LimitLoad(bool isAsked);
  // Loads at once, or after a bid that takes part in the auction.
  void RequestAfterBid(const std::string& slot, const List<int>& size, std::function<void()> load);
  virtual std::string CustomData() const;

  const AdKind kind;
  std::string id;
  Ref<AdDTO> ad;
  bool isLoading = false, isShowing = false;

 private:
  void LogSignal(AdSignal signal, const AdInfo& info) const;
  void Fill(const AdInfo& info);
  void Report(const Ref<AdDTO>& record, AdOpError type, int code);

  Handle unloaded;     // waits for the answer to a load
  Handle unended;      // waits for the end of the ad that is shown
  Handle unanswered;   // waits for a bid
  Ref<AdDTO> closing;  // the ad whose end is being told, while the next one may be loading
  Ref<AdRevenueDTO> revenue;
  Ref<AdErrorDTO> error;
  double price = 0;
  bool isInitialized = false, isWatched = false, hasAskedForBid = false;
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
