/*
 * Finds what was read without a fault and still cannot work, and words it for the log. MistakesOf
 * runs separate checks on one component, for size, touch, clip names and needed fields, so it can
 * return several texts; MistakeOf applies the clip check to a bound call. Both expect values that
 * are already assigned and change nothing.
 */
#include "engine/assets/Mistakes.hpp"

#include "engine/animation/Skeleton.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Widgets.hpp"

namespace engine {
namespace {

template <class T>
bool Is(const Component& component) {
  return dynamic_cast<const T*>(&component) != nullptr;
}

// The top object of a part gets its size from whoever places it; groups and fitters give theirs, too. One side alone
// may be nothing: a paper unrolls, a bar fills.
bool LacksSize(const SceneObject& object) {
  auto parent = object.Parent();
  if (!parent || parent->Get<Arranger>() || object.Get<Arranger>()) return false;
  auto spread = object.anchorMax - object.anchorMin;
  // An offset of (100, 0) passes with any anchors; (0, 0) passes only if the anchors lie apart on
  // both axes, because the parent then gives the size.
  return object.sizeOffset == Vector2{} && (spread.x == 0 || spread.y == 0);
}

bool IsSet(const Member& member, const Component& component) {
  auto value = member.In(&component);
  // A list counts as set with one element, whatever that is. Any other member is asked for the
  // thing it refers to, so the mark belongs on references and lists.
  return member.type->kind == Kind::List ? member.type->count(value) > 0 : member.type->thing(value) != nullptr;
}

// One without a figure is given it later.
std::string UnknownClip(const Skeleton& skeleton, const std::string& name) {
  auto names = skeleton.AnimationNames();
  // Clips may also come from a separate set, and either source will do.
  if (skeleton.clips)
    for (auto& clip : skeleton.clips->animations) names.push_back(clip.name);
  if (!skeleton.data || name.empty() || names.Contains(name)) return "";
  return "has no clip \"" + name + "\", only " + Join(names, ", ");
}

}  // namespace

List<std::string> MistakesOf(const Component& component) {
  List<std::string> mistakes;
  auto add = [&](const std::string& text) { mistakes.push_back(component.TypeName() + " " + text); };
  auto& object = *component.object;
  bool isDrawnInRect = Is<Image>(component) || Is<RawImage>(component) || Is<TextGraphic>(component);
  if (isDrawnInRect && LacksSize(object)) add("is not seen without a \"Size\"");
  if (Is<Drag>(component) && !object.GetDown<Graphic>(WithInactive))
    add("is found by no finger: only pictures and texts on a canvas are, and the things of a world are moved by its "
        "controller");
  if (auto skeleton = dynamic_cast<const Skeleton*>(&component))
    if (auto mistake = UnknownClip(*skeleton, skeleton->playOnActivation); !mistake.empty()) add(mistake);
  for (auto& member : Fields(component))
    if (member.Mark<Needed>() && !IsSet(member, component))
      add("needs its \"" + member.name + "\", and nobody has set it");
  return mistakes;
}

std::string MistakeOf(const Binding& call) {
  auto skeleton = dynamic_cast<const Skeleton*>(call.target.Get());
  // Without a fixed argument the name comes from the event when it fires, so it cannot be judged
  // here.
  if (!skeleton || call.operation->name != "Play" || call.argument.IsAbsent()) return "";
  auto mistake = UnknownClip(*skeleton, call.argument.Get<std::string>());
  return mistake.empty() ? "" : skeleton->TypeName() + " " + mistake;
}

}  // namespace engine
