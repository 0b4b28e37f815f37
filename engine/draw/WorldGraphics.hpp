#pragma once
#include "engine/core/Vectors.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Sprite.hpp"

namespace engine {

// A picture in a world.
class SpriteRenderer : public WorldGraphic {
 public:
  Ref<Sprite> sprite;
  Vector2 drawnSize;      // in local units; nothing: as the sprite says
  float slicedWidth = 0;  // of a border's pixel, in local units; nothing: the picture is stretched as a whole

  Vector2 LocalSize() const;
  void DrawInWorld(const WorldView& view) override;
  Vector3 Middle() const override;

  COMPONENT(SpriteRenderer, WorldGraphic)
};

// A thick line through points, turned to whoever looks at it.
class LineRenderer : public WorldGraphic {
 public:
  List<Vector3> points;
  bool useWorldSpace = true;
  float startWidth = 0.1f, endWidth = 0.1f, widthMultiplier = 1;
  Color startColor, endColor;
  bool roundCaps = true;
  int cornerVertices = 4;
  Ref<Sprite> pattern;  // drawn over and over along it, in place of the plain colour

  void CopyFrom(Ref<LineRenderer> other);
  void DrawInWorld(const WorldView& view) override;
  Vector3 Middle() const override;

  COMPONENT(LineRenderer, WorldGraphic)
};

// Many small pictures that fly and fade, in worlds and on canvases. Lengths are in local units.
class Particles : public WorldGraphic {
 public:
  Ref<Sprite> sprite;  // none: soft discs
  int maxCount = 50;
  float rate = 20;     // a second
  int burst = 0;       // at once, when a round begins
  float duration = 1;  // of a round; one that loops begins the next
  bool loop = true, playOnActivation = true;
  Vector2 lifetime{0.6f, 1}, startSpeed{1, 2}, startSize{0.1f, 0.2f};  // ranges
  float direction = 90, spread = 360;                                  // degrees
  Vector2 gravity, area;                                               // area: where they begin
  float endSize = 0;                                                   // as a share of the start size
  Color endColor{1, 1, 1, 0};

  void Play();                          // goes on after a pause; one that plays is left alone
  void Stop() { isStreaming = false; }  // those that fly go on
  void Pause() { isPaused = true; }
  void Clear() { rows.clear(); }
  bool IsAlive() const { return isStreaming || !rows.empty(); }
  int Count() const { return static_cast<int>(rows.size()); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDraw(DrawState& state) override;
  void DrawInWorld(const WorldView& view) override;
  bool IsShownByCanvas() const override { return true; }

 private:
  struct Row {
    Vector2 at, speed;
    float age, life, size;
  };
  void BeginRound();
  void Emit();
  void DrawAll(const Matrix& toPixels, float opacity) const;

  std::vector<Row> rows;
  bool isStreaming = false, isPaused = false;
  float streamed = 0, owed = 0;

  COMPONENT(Particles, WorldGraphic)
};

}  // namespace engine
