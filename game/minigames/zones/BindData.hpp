#pragma once
#include "engine/scene/Component.hpp"

// A rope, by its two posts.
struct BindData {
  Ref<SceneObject> FirtsPoint, SecondPoint;
};

struct BindDataCointainer {
  List<BindData> BindDatas;

  void AddItem(Ref<SceneObject> first, Ref<SceneObject> second) {
    BindDatas.Add({std::move(first), std::move(second)});
  }
};
