/*
 * Draws sprites, lines and particles through the Painter. DrawInWorld joins the view's matrix with
 * the object's and hands over quads or line points in pixels; Middle gives a sprite's or line's
 * centre in the world. Particles also live over time: Play starts a round, OnFrame moves the rows,
 * removes old ones and emits new ones, and DrawAll shows them for both worlds and canvases.
 */
#include "engine/draw/WorldGraphics.hpp"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/core/Copies.hpp"
#include "engine/draw/Graphic.hpp"
#include "engine/draw/Lines.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/time/Time.hpp"

namespace engine {

FIELDS(SpriteRenderer, sprite, drawnSize, slicedWidth)
FIELDS(LineRenderer, points, useWorldSpace, startWidth, endWidth, widthMultiplier, startColor, endColor, roundCaps,
       cornerVertices, pattern)
FIELDS(Particles, sprite, maxCount, rate, burst, duration, loop, playOnActivation, lifetime, startSpeed, startSize,
       direction, spread, gravity, area, endSize, endColor, Play, Stop, Pause, Clear)

namespace {

Ref<Texture> Disc() {
  // Drawn once, at the first particle without a sprite, and shared by all later ones.
  static Ref<Texture> disc = DrawShapes(32, 32, {{.kind = ShapeKind::Ellipse, .size = {30, 30}}});
  return disc;
}

// Effects must not disturb the game's own luck.
std::minstd_rand& Chance() {
  // A fixed seed: the same calls give the same effects in each run.
  static std::minstd_rand chance(11);
  return chance;
}
float Between(Vector2 range) { return Lerp(range.x, range.y, std::uniform_real_distribution<float>()(Chance())); }

void DrawSprite(const Sprite& sprite, const Matrix& toPixels, Vector2 size, Color color) {
  if (!sprite.texture) return;
  // The pivot lands on the matrix's origin: with pivot 0.5, 0.5 and size 2 x 1 the corner is at
  // -1, -0.5.
  Painter::Quad(sprite.texture, toPixels.Point(-(sprite.pivot * size)), toPixels.Direction({size.x, 0}),
                toPixels.Direction({0, size.y}), sprite.TexturePart(), color);
}

}  // namespace

Vector2 SpriteRenderer::LocalSize() const {
  if (drawnSize != Vector2() || !sprite) return drawnSize;
  // 200 pixels at 100 per unit are 2 units. The lower bound keeps a setting of 0 from dividing by
  // 0.
  return Vector2{sprite->area.width, sprite->area.height} / std::max(sprite->pixelsPerUnit, 0.01f);
}

void SpriteRenderer::DrawInWorld(const WorldView& view) {
  if (!sprite || color.a <= 0) return;
  Matrix toPixels = view.toPixels * object->WorldMatrix();
  if (slicedWidth <= 0) return DrawSprite(*sprite, toPixels, LocalSize(), color);
  Vector2 corner = -(sprite->pivot * LocalSize());
  // Borders of 0 make empty parts, and a size smaller than the borders negative ones; both are
  // skipped.
  for (auto& [place, uv] : sprite->Slices(LocalSize(), slicedWidth))
    if (place.width > 0 && place.height > 0)
      Painter::Quad(sprite->texture, toPixels.Point(corner + Vector2{place.x, place.y}),
                    toPixels.Direction({place.width, 0}), toPixels.Direction({0, place.height}), uv, color);
}

Vector3 SpriteRenderer::Middle() const {
  // The object stands at the pivot, so the middle is off by the rest: pivot 0, 0 and size 2 x 1
  // give 1, 0.5 in local units.
  return sprite ? object->ToWorld((Vector2{0.5f, 0.5f} - sprite->pivot) * LocalSize()) : object->WorldPosition();
}

Vector3 LineRenderer::Middle() const {
  if (points.empty()) return object->WorldPosition();
  Vector3 sum;
  for (auto& point : points) sum += point;
  sum = sum / static_cast<float>(points.size());
  return useWorldSpace ? sum : object->ToWorld(sum);
}

void LineRenderer::CopyFrom(Ref<LineRenderer> other) { CopySettings(*other, *this); }

void LineRenderer::DrawInWorld(const WorldView& view) {
  if (points.size() < 2) return;
  // Kept between calls to save allocations, hence the clear; its content counts for this call
  // alone.
  static std::vector<LinePoint> drawn;
  drawn.clear();
  Matrix toPixels = useWorldSpace ? view.toPixels : view.toPixels * object->WorldMatrix();
  // Widths are world units, however the line's own object is scaled.
  float unit = view.pixelsPerUnit * widthMultiplier, whole = 0, passed = 0;
  for (size_t i = 1; i < points.size(); ++i) whole += (points.data()[i] - points.data()[i - 1]).Length();
  for (size_t i = 0; i < points.size(); ++i) {
    if (i > 0) passed += (points.data()[i] - points.data()[i - 1]).Length();
    // Width and colour follow the length, not the index: points at 0, 1 and 4 have shares 0, 0.25
    // and 1, so widths from 0.1 to 0.5 give 0.2 at the second. If all points coincide, the start
    // values hold.
    float share = whole > 0 ? passed / whole : 0;
    drawn.push_back({toPixels.Point(points.data()[i]), Lerp(startWidth, endWidth, share) * unit,
                     Lerp(startColor, endColor, share) * color});
  }
  if (pattern) DrawPattern(drawn, *pattern);
  else DrawLine(drawn, roundCaps, cornerVertices);
}

void Particles::Play() {
  // Lifted before the check below, so that a paused stream goes on where it was instead of
  // beginning a new round.
  isPaused = false;
  if (isStreaming) return;
  isStreaming = true;
  streamed = owed = 0;
  BeginRound();
}

void Particles::BeginRound() {
  for (int i = 0; i < burst; ++i) Emit();
}

void Particles::OnEnabled() {
  WorldGraphic::OnEnabled();
  if (playOnActivation) Play();
}

void Particles::OnDisabled() {
  WorldGraphic::OnDisabled();
  // Nothing is left to reappear when the object is enabled again, and a later Play begins a fresh
  // round.
  Clear();
  isStreaming = false;
}

void Particles::Emit() {
  // Stands here so that bursts and the steady stream obey the same limit.
  if (Count() >= maxCount) return;
  // The spread lies evenly about the direction: 90 with a spread of 60 gives angles from 60 to
  // 120.
  float angle = (direction + Between({-spread / 2, spread / 2})) * DegreesToRadians, speed = Between(startSpeed);
  rows.push_back({{Between({-area.x / 2, area.x / 2}), Between({-area.y / 2, area.y / 2})},
                  {std::cos(angle) * speed, std::sin(angle) * speed},
                  0,
                  std::max(0.01f, Between(lifetime)),
                  Between(startSize)});
}

void Particles::OnFrame() {
  float time = Time::dt;
  if (isPaused || time <= 0) return;
  for (auto& row : rows) {
    row.age += time;
    row.speed += gravity * time;
    row.at += row.speed * time;
  }
  // Before the emitting, so that the dead make room under maxCount. New rows start at age 0 and
  // first move in the next frame.
  std::erase_if(rows, [](auto& row) { return row.age >= row.life; });
  if (!isStreaming) return;
  streamed += time;
  // Fractions carry over: rate 20 at 0.016 s owes 0.32 a frame, so the fourth frame emits one and
  // keeps 0.28. Particles refused by maxCount are still paid off, so no flood follows when room
  // appears.
  for (owed += rate * time; owed >= 1; --owed) Emit();
  if (streamed < duration) return;
  streamed = 0;
  // Without a loop just the emitting ends; the rows that fly live out their time.
  if (loop) BeginRound();
  else isStreaming = false;
}

void Particles::DrawAll(const Matrix& toPixels, float opacity) const {
  for (auto& row : rows) {
    // A size of 0.2 with endSize 0.5 is 0.2 * 0.75 = 0.15 at half its life.
    float share = row.age / row.life, size = row.size * Lerp(1, endSize, share);
    Color tint = Lerp(color, endColor, share);
    tint.a *= opacity;
    if (sprite) {
      Matrix place = toPixels;
      // Just the origin moves: the sprite keeps the object's turn and scale, whichever way it
      // flies.
      place.origin = toPixels.Point(row.at);
      // The longer side gets the particle's size: 64 x 32 pixels become 1 and 0.5 of it.
      float width = sprite->area.width / std::max(1.0f, std::max(sprite->area.width, sprite->area.height));
      float height = sprite->area.height / std::max(1.0f, std::max(sprite->area.width, sprite->area.height));
      DrawSprite(*sprite, place, {size * width, size * height}, tint);
    } else {
      Vector2 half{size / 2, size / 2};
      Painter::Quad(Disc(), toPixels.Point(row.at - half), toPixels.Direction({size, 0}), toPixels.Direction({0, size}),
                    {0, 0, 1, 1}, tint);
    }
  }
}

void Particles::OnDraw(DrawState& state) {
  // On a canvas the state's matrix and opacity apply; in a world DrawInWorld takes the view's and
  // full opacity.
  if (visible && !rows.empty() && WorldPlace::Of(*object).isOnCanvas) DrawAll(state.toPixels, state.opacity);
}
void Particles::DrawInWorld(const WorldView& view) { DrawAll(view.toPixels * object->WorldMatrix(), 1); }

}  // namespace engine
