#pragma once
#include <array>
#include <optional>

#include "game/ads/mediation/AdUnit.hpp"
#include "services/nefta/Nefta.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// Two units side by side, of which the better one is shown. One at a time loads with a price below which its ad isn't
// sold; while that price is being asked for, the other loads without. Each fails and tries again by itself.
class BidPair : public AdUnit {
 public:
  BidPair(AdKind kind, const std::string& a, const std::string& b) : AdUnit(kind, a), slots{Slot{a}, Slot{b}} {}

  void Show(const std::string& tag) override;

 protected:
  bool Owns(const std::string& unit) const override { return unit == slots[0].id || unit == slots[1].id; }
  bool IsReady() const override;
  void Request() override { Pass(); }
  std::string CustomData() const override { return ""; }
  void Take(AdSignal signal, const AdInfo& info) override;

 private:
  enum class Step { Idle, AwaitsFloor, Loading, Ready, Shown };
  struct Slot {
    std::string id;
    Step step = Step::Idle;
    std::optional<NeftaInsight> insight = {};
    Ref<AdDTO> ad = nullptr;  // both may have one: the next ad is known before the last has been paid
    double price = 0;
    int fails = 0, question = 0;
    Handle retry = {};
  };

  Slot& SlotOf(const std::string& unit) { return slots[unit == slots[1].id]; }
  bool HasAd(const Slot& slot) const;
  void Pass();
  void Begin(Slot& slot, const Slot& other);
  void AskFloor(Slot& slot);
  void TakeFloor(Slot& slot, int question, const std::optional<NeftaInsight>& insight);
  void LoadWith(Slot& slot, const std::string& floor);
  void TryLater(Slot& slot);
  Routine WaitAndTry(int place, float seconds);
  bool TryShow(Slot& slot);
  void Tell(const std::string& status) const;
  void OnDisplayed();
  Nefta::AdType Type() const { return kind == AdKind::Rewarded ? Nefta::Rewarded : Nefta::Interstitial; }

  std::array<Slot, 2> slots;
  bool hasAnswer = false;  // of any kind, to the first of all loads
  int64_t lastPass = -1;   // frame
};

}  // namespace PellucorGames::ZandorModule::Services::Applovin
