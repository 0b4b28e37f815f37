/*
 * Hangs blocks from a screw with one hinge per body, and lets them pass through that screw until
 * it is taken out.
 */
#include "game/minigames/screws/HoleController.hpp"

#include "engine/core/Needed.hpp"

FIELDS(HoleController, (_wanted, Needed()))

void HoleController::SetScrew(Ref<ScrewController> screw) {
  if (!_screw) _screw = screw;
}

bool HoleController::IsPinned(const Ref<Body2D>& body) const {
  for (auto& hinge : _hinges)
    if (hinge->connectedBody == body) return true;
  return false;
}

void HoleController::AddBlock(Ref<HingedTileController> tileController) {
  auto body = tileController->Body();
  // The screw has to be set first, and a body already pinned here gets no second hinge.
  if (!_screw || !body || IsPinned(body)) return;
  auto pivot = NewObject("Hinge_" + std::to_string(_hinges.Count() + 1), object);
  pivot->Add<Body2D>()->type = BodyType::Kinematic;
  auto hinge = pivot->Add<HingeJoint2D>();
  hinge->connectedBody = body;
  _hinges.Add(hinge);
  _ignoredCollisions.Add(tileController->ColliderComp);
  Physics2D::IgnorePair(tileController->ColliderComp, _screw->ColliderComp);
}

bool HoleController::TryRemoveScrew(Ref<ScrewController>& screw) {
  screw = std::exchange(_screw, nullptr);
  if (!screw) return false;
  // The screw has left the field by now, but its collider is still needed to make the blocks solid
  // to it again.
  for (auto& blocks : std::exchange(_ignoredCollisions, {})) Physics2D::IgnorePair(blocks, screw->ColliderComp, false);
  for (auto& hinge : std::exchange(_hinges, {})) Destroy(hinge->object);
  return true;
}

void HoleController::OnEnabled() {
  if (!_screw) return;
  // The ignored pairs are set up anew whenever the hole is enabled.
  for (auto& block : _ignoredCollisions) Physics2D::IgnorePair(block, _screw->ColliderComp);
}
