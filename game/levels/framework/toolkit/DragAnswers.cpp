#include "game/levels/framework/toolkit/DragAnswers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/widgets/ButtonSfxController.hpp"

void AnswerDrags(Ref<SceneObject> level) {
  for (auto& drag : level->GetAllDown<Drag>(WithInactive)) {
    auto parent = drag->object->Parent();
    auto shadow = parent ? parent->Child(drag->object->name + "Shadow") : nullptr;
    drag->begin.Add(drag, [shadow] {
      Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Lift"));
      if (shadow) shadow->SetActive(false);
    });
    drag->end.Add(drag, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Drop")); });
  }
}

void AnswerButtons(Ref<SceneObject> level) {
  for (auto& button : level->GetAllDown<Button>(WithInactive))
    if (!button->object->Get<SoundSource>() && !button->object->Get<Core::UI::ButtonSfxController>())
      button->click.Add(button, [] { Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/TapSoft")); });
}
