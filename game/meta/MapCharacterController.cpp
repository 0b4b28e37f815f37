/*
 * Puts a figure beside the map's path and reports taps on it with its picture and card key.
 * InitializeCharacter fills the place and has to come before SetActive, which does nothing on an
 * empty one.
 */
#include "game/meta/MapCharacterController.hpp"

#include "game/meta/MapConfigs.hpp"

namespace Core::UI {

FIELDS(MapCharacterController, InfoImage, InfoCardKeys, Fitter, passive, active)
FIELDS(MapCharacterButtonController, isLeftButton, button)

void MapCharacterController::SetActive(bool isActive) {
  // Both graphics stay in the scene, and just their opacity is swapped.
  if (active) active->color.a = isActive ? 1 : 0;
  if (passive) passive->color.a = isActive ? 0 : 1;
}

void MapCharacterButtonController::OnCreated() {
  // The figure may already be in place when this runs, and the button must then stay usable.
  button->interactable = character.Get() != nullptr;
  button->click.Add(this, [this] {
    if (character && isCharacterActive) OnButtonClick.Raise(character->InfoImage, infoCardKey);
  });
}

void MapCharacterButtonController::InitializeCharacter(Configs::MapCharacterInfo& characterInfo) {
  // A place takes one figure; later calls leave it as it is.
  if (character) return;
  auto figure = characterInfo.InstantiateCharacter(object);
  if (figure) character = figure->Get<MapCharacterController>();
  if (!character) return;
  infoCardKey = characterInfo.InfoCardKey;
  Index = characterInfo.CharacterIndex;
  if (character->Fitter) character->Fitter->Refresh();
  button->interactable = true;
  figure->SetLocalPosition({});
  // At the right side the figure is turned half round to face the other way.
  if (!isLeftButton) figure->SetLocalAngles({0, 180, 0});
}

void MapCharacterButtonController::SetActive(bool isActive) {
  if (!character) return;
  isCharacterActive = isActive;
  character->SetActive(isActive);
}

}  // namespace Core::UI
