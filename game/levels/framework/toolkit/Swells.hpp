#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/ui/Widgets.hpp"

// Answers a tap by swelling for a moment, also where it has nothing to do with the riddle.
class Swells : public Button {
 public:
  void OnStarted() override { click.Add(this, &Swells::Swell); }

 private:
  void Swell();

  float larger = 1.07f;
  Ref<Tween> swelling;

  COMPONENT(Swells, Button)
};
