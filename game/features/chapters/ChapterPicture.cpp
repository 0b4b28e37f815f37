/*
 * Swaps the scene under a chapter's picture for the one stored under the category's enum name, or
 * just clears it when none is found.
 */
#include "game/features/chapters/ChapterPicture.hpp"

#include "engine/assets/Assets.hpp"

namespace Core::UI {

FIELDS(ChapterPicture, scene)

void ChapterPicture::Show(BonusCategory category) {
  auto path = "Shared/Chapters/" + EnumName(category);
  for (int i = 0; i < scene->ChildCount(); ++i) Destroy(scene->Child(i));
  if (!Assets::Find(path, {".json"}).empty()) Copy(Assets::Load<SceneObject>(path), scene);
}

}  // namespace Core::UI
