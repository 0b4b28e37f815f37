#pragma once
#include "engine/draw/Mesh.hpp"
#include "engine/draw/Spline.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/text/Text.hpp"

namespace Core::Utility {

namespace TransformUtil {

// Ends count; parallel segments never meet.
bool LineSegmentsIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);
bool LineSegmentsIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection);
// Of the whole lines.
bool TryGetIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2& intersection, bool& isInsideSegment);
float DistanceToSegment(Vector2 point, Vector2 from, Vector2 to);

void EquateUiRect(Ref<SceneObject> target, Ref<SceneObject> source, Vector2 offset);
void SetPivot(Ref<SceneObject> rect, Vector2 newPivot);  // the rect stays where it is
void ResetAnchors(Ref<SceneObject> rect);
void SetAnchors(Ref<SceneObject> rect, Vector2 anchorMin, Vector2 anchorMax);
inline void SetAnchors(Ref<SceneObject> rect, float minX, float minY, float maxX, float maxY) {
  SetAnchors(rect, {minX, minY}, {maxX, maxY});
}
void MakeLine(Ref<SceneObject> rect, Vector2 from, Vector2 to, Ref<SceneObject> parent);
Ref<SceneObject> MakeLine(Vector2 from, Vector2 to, Ref<SceneObject> parent);

}  // namespace TransformUtil

namespace Geometry::Helpers {
Vector3 RotatePointAroundPivot(Vector3 point, Vector3 pivot, Vector3 angles);
Vector3 rotatePointAroundAxis(Vector3 point, float angle, Vector3 axis);
}  // namespace Geometry::Helpers

namespace MeshExtensions {
// Makes one of all corners of a cell that lie near each other; the threshold is compared with the squared distance.
void AutoWeld(Mesh& mesh, float threshold, float bucketStep);
}  // namespace MeshExtensions

namespace RectangleCreator {
Ref<Texture> CreateRoundedRectangleTexture(int width, int height, int borderThickness, int borderRadius,
                                           int borderShadow, const List<Pixel>& backgroundColors,
                                           const List<Pixel>& borderColors, float initialShadowIntensity,
                                           float finalShadowIntensity);
}  // namespace RectangleCreator

namespace ComponentUtility {

// All listed fields and properties; one that fails is skipped.
void CopyValues(const Component& source, Component& target);
template <class T>
void CopyComponentsOfType(Ref<SceneObject> source, Ref<SceneObject> destination) {
  for (auto& component : source->GetAll<T>()) CopyValues(*component, *destination->Add<T>());
}
template <class T>
bool TryCopyComponentOfType(Ref<SceneObject> source, Ref<SceneObject> destination, int index) {
  auto components = source->GetAll<T>();
  if (index < 0 || index >= components.Count()) return false;
  CopyValues(*components[index], *destination->Add<T>());
  return true;
}

}  // namespace ComponentUtility

namespace TextUtility {
Ref<RichText> CreateRichTextFromTextComponent(Ref<PlainText> text);
Alignment ConvertAlignment(Alignment anchor);
void SyncTextSettings(Ref<PlainText> sourceText, Ref<RichText> targetText);
}  // namespace TextUtility

// Finer curves for all splines below it.
class UpdateSplineSampleRate : public Component {
 public:
  void OnStarted() override;

  COMPONENT(UpdateSplineSampleRate, Component)
};

}  // namespace Core::Utility
