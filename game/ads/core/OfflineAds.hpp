#pragma once
#include "engine/ui/Canvas.hpp"
#include "game/config/CrossPromo.hpp"

namespace Core::Configs {
class FakeAdConfig;
}

namespace Core::Managers {

// Promotes the maker's other games where there is no ad.
class OfflineAds : public Shared {
 public:
  struct Creative {
    Models::CrossPromo::PromoGameType game;
    int index;
    bool operator==(const Creative&) const = default;
  };

  bool IsShowing() const { return isShowing; }
  Event<> Changed;  // one has come or gone
  // In which they are shown; drawn at the first need.
  const List<Creative>& Order();
  void Draw();
  // The next one. Everything else stands still until the player has closed it.
  void Show();

 private:
  void KeepOrder(const List<Creative>& drawn, const List<std::string>& codes, const Configs::FakeAdConfig& config);
  void SetOthersAsleep(bool on);
  void OnReturn();

  List<Creative> order;
  List<Ref<Canvas>> sleepers;
  bool isShowing = false;
};

}  // namespace Core::Managers
