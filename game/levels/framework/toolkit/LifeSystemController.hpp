#pragma once
#include "engine/scene/Component.hpp"

// One life among others.
class LifeCheckController : public Component {
 public:
  void SetAlive(bool isAlive) { _activeLife->SetActive(isAlive); }

 private:
  Ref<SceneObject> _activeLife;

  COMPONENT(LifeCheckController, Component)
};

// A row of lives, of which the used ones are empty.
class LifeSystemController : public Component {
 public:
  void Initialize(int max);
  int Count() const { return _count; }
  void SetCount(int count) { _count = count, SetCurrent(); }
  void SetCurrent();

 private:
  Ref<LifeCheckController> _lifeTemplate;
  Ref<SceneObject> _root;
  bool _anchoredRight = true;  // the first ones last longest
  List<Ref<LifeCheckController>> _lives;
  int _count = 0;

  COMPONENT(LifeSystemController, Component)
};
