#pragma once
#include "engine/physics2d/Joint2D.hpp"
#include "game/minigames/screws/HingedTileController.hpp"
#include "game/minigames/screws/ScrewController.hpp"

// A hole of the board, and what is pinned through it.
class HoleController : public Component {
 public:
  bool IsScrewed() const { return bool(_screw); }
  Ref<ScrewController> Screw() const { return _screw; }
  void SetScrew(Ref<ScrewController> screw);
  // The block turns about the screw from here on.
  void AddBlock(Ref<HingedTileController> tileController);
  bool TryRemoveScrew(Ref<ScrewController>& screw);
  bool IsPinned(const Ref<Body2D>& body) const;
  // Glows as a place for a lifted screw.
  void SetWanted(bool on) { _wanted->SetActive(on); }

  void OnEnabled() override;

 private:
  Ref<SceneObject> _wanted;
  Ref<ScrewController> _screw;
  List<Ref<HingeJoint2D>> _hinges;
  List<Ref<Collider>> _ignoredCollisions;  // of the pinned blocks

  COMPONENT(HoleController, Component)
};
