#include <algorithm>
#include <vector>

#include "game/minigames/blossom/BlossomDraggable.hpp"

// Both sit above the pieces, which lie directly below them.

// What lies higher up is drawn in front.
class BlossomDepthSorter : public Component {
 public:
  void OnLateFrame() override {
    ordered.clear();
    for (int i = 0; i < object->ChildCount(); ++i) ordered.push_back(object->Child(i));
    auto isLower = [](auto& a, auto& b) { return a->anchoredPosition.y < b->anchoredPosition.y; };
    if (std::is_sorted(ordered.begin(), ordered.end(), isLower)) return;
    std::stable_sort(ordered.begin(), ordered.end(), isLower);
    for (size_t i = 0; i < ordered.size(); ++i) ordered[i]->SetSiblingIndex(static_cast<int>(i));
  }

 private:
  std::vector<Ref<SceneObject>> ordered;

  COMPONENT(BlossomDepthSorter, Component)
};
FIELDS(BlossomDepthSorter)

// A piece that is dropped onto most of another one sends it home, so that none gets lost below.
class BlossomPieceEvictor : public Component {
 public:
  void OnCreated() override {
    for (auto& piece : object->GetAllDown<BlossomDraggable>()) pieces.push_back({piece, false});
  }

  void OnLateFrame() override {
    for (auto& [piece, wasDragging] : pieces) {
      bool isDragging = piece->IsDragging();
      if (isDragging && !wasDragging) piece->CancelReturn();
      if (std::exchange(wasDragging, isDragging) && !isDragging) EvictCoveredBy(*piece);
    }
  }

 private:
  void EvictCoveredBy(const BlossomDraggable& dropped) {
    for (auto& [piece, wasDragging] : pieces)
      if (piece.Get() != &dropped && !piece->IsDragging() && CoveredRatio(*piece, dropped) >= coverThreshold)
        piece->ReturnToOrigin(returnDuration);
  }

  static float CoveredRatio(const BlossomDraggable& covered, const BlossomDraggable& cover) {
    Vector2 size = covered.DrawnSize(), coverSize = cover.DrawnSize(), way = covered.Place() - cover.Place();
    auto shared = [](float a, float b, float distance) {
      return std::clamp((a + b) / 2 - std::fabs(distance), 0.0f, std::min(a, b));
    };
    float area = size.x * size.y;
    return area > 0 ? shared(size.x, coverSize.x, way.x) * shared(size.y, coverSize.y, way.y) / area : 0;
  }

  float coverThreshold = 0.6f, returnDuration = 0.35f;
  std::vector<std::pair<Ref<BlossomDraggable>, bool>> pieces;  // and whether it was dragged before

  COMPONENT(BlossomPieceEvictor, Component)
};
FIELDS(BlossomPieceEvictor, coverThreshold, returnDuration)
