#pragma once
#include "game/meta/SubContentFitter.hpp"

namespace Core::UI {

// Promotes another game above the last level.
class TopCrossPromoController : public Component {
 public:
  static inline bool IsReady = false;  // the map has its one
  Ref<Utility::SubContentFitter> Fitter;
  float Spacing = 500, ActiveHeight = 0;
  bool IsOpen = true;

  void Open() { Show(true); }
  void Close() { Show(false); }
  void OnCreated() override { IsReady = true; }

 private:
  void Show(bool on) {
    IsOpen = on;
    object->SetActive(on);
  }

  COMPONENT(TopCrossPromoController, Component)
};

}  // namespace Core::UI
