#include "tests/support/Test.hpp"

namespace {

using Told = std::vector<std::string>;
Told told;

// What an actor does in a hook, once, by its name and the hook's.
std::map<std::string, std::function<void()>> scripts;

class Actor : public Component {
 public:
  void OnCreated() override { Act("created"); }
  void OnEnabled() override { Act("enabled"); }
  void OnDisabled() override { Act("disabled"); }
  void OnDestroyed() override { Act("destroyed"); }

 private:
  void Act(const std::string& hook) {
    auto line = object->name + " " + hook;
    told.push_back(line);
    if (auto script = scripts.extract(line)) script.mapped()(), told.push_back("done");
  }

  COMPONENT(Actor, Component)
};
FIELDS(Actor)

Ref<SceneObject> MakeActor(const std::string& name, Ref<SceneObject> parent = nullptr) {
  auto object = NewObject(name, parent);
  object->Add<Actor>();
  return object;
}

TEST(Lifecycles, SwitchingComponentsKeepsTheOrderOfCreation) {
  auto top = NewObject("top", nullptr);
  top->SetActive(false);
  auto parent = MakeActor("parent", top), child = MakeActor("child", parent);
  scripts["parent created"] = [&] {
    parent->Get<Actor>()->SetEnabled(true);
    child->Get<Actor>()->SetEnabled(false);
  };
  top->SetActive(true);
  EXPECT_EQ(told, (Told{"parent created", "done", "parent enabled", "child created"}));
}

}  // namespace
