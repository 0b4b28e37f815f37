#include <algorithm>
#include <vector>

#include "engine/core/Needed.hpp"
#include "engine/draw/Painter.hpp"
#include "game/minigames/blossom/BlossomDraggable.hpp"

// The first two sit above the pieces, which lie directly below them.

// What lies higher up is drawn in front, and of two at one height the one that was listed later.
class BlossomDepthSorter : public Component {
 public:
  void OnCreated() override {
    for (int i = 0; i < object->ChildCount(); ++i) pieces.push_back(object->Child(i));
  }

  void OnLateFrame() override {
    ordered = pieces;
    std::stable_sort(ordered.begin(), ordered.end(),
                     [](auto& a, auto& b) { return a->anchoredPosition.y < b->anchoredPosition.y; });
    for (int i = 0; i < ordered.Count(); ++i)
      if (object->Child(i) != ordered[i]) ordered[i]->SetSiblingIndex(i);
  }

 private:
  List<Ref<SceneObject>> pieces, ordered;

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

// Lets another picture shine through the piece where it lies on it. It stands after the piece's Image.
class BlossomOverlapMultiply : public Component {
 public:
  void OnDraw(DrawState& state) override {
    auto own = object->Get<Image>()->Shown(), below = bottomImage->Shown();
    if (!own || !below || !bottomImage->object->IsActiveInHierarchy()) return;
    auto& bottom = *bottomImage->object;
    auto pixel = [&](Vector2 share) {
      return state.ToPixel(object->ToLocal(bottom.ToWorld(bottom.LocalCorner() + bottom.Size() * share)));
    };
    Vector2 corner = pixel({0, 0});
    Painter::PushMask(own->texture, state.ToPixel(state.corner), state.Edge({state.size.x, 0}),
                      state.Edge({0, state.size.y}), own->TexturePart(), Blend::Multiply);
    Painter::Quad(below->texture, corner, pixel({1, 0}) - corner, pixel({0, 1}) - corner, below->TexturePart(), {});
    Painter::PopClip();
  }

 private:
  Ref<Image> bottomImage;

  COMPONENT(BlossomOverlapMultiply, Component)
};
FIELDS(BlossomOverlapMultiply, (bottomImage, Needed()))
