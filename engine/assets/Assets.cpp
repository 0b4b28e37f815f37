#include "engine/assets/Assets.hpp"
namespace engine { Ref<SceneObject> Assets::LoadTemplate(const std::string&) { return nullptr; } }
