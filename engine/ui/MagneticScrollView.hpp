#pragma once
#include "engine/ui/ScrollView.hpp"

namespace engine {

// Beside a scroll view: lets it come to rest only with one of its entries in the middle.
class MagneticScrollView : public Component {
 public:
  List<Ref<SceneObject>> entries;    // in the scroll view's content
  Event<> scrolled;                  // also while it is drawn to the middle
  Event<Ref<SceneObject>> selected;  // this one rests there now

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  float DistanceOf(const SceneObject& entry) const;

  Ref<ScrollView> view;
  bool isResting = true;

  COMPONENT(MagneticScrollView, Component)
};

}  // namespace engine
