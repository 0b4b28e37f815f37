#include "engine/core/Needed.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/SceneObject.hpp"

// A string between two things that stand level beside it: wherever they are taken, it stretches and turns with them.
//   "HangsBetween": {"left": "cup1", "right": "cup2"}
class HangsBetween : public Component {
 public:
  void OnStarted() override {
    length = Way().Length();
    below = object->anchoredPosition.y - Middle().y;
  }
  void OnFrame() override {
    Vector2 way = Way();
    object->anchoredPosition = Middle() + Vector2(0, below);
    object->SetLocalAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
    object->localScale.x = way.Length() / length;
  }

 private:
  Vector2 Way() const { return right->anchoredPosition - left->anchoredPosition; }
  Vector2 Middle() const { return (left->anchoredPosition + right->anchoredPosition) / 2; }

  Ref<SceneObject> left, right;
  float length = 1, below = 0;

  COMPONENT(HangsBetween, Component)
};
FIELDS(HangsBetween, (left, Needed()), (right, Needed()))
