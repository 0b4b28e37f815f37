#pragma once
#include <optional>
#include <span>

#include "engine/draw/Texture.hpp"

namespace engine {

// A corner of a triangle: its place in pixels of the target and in the picture (0 to 1), both from the lower left.
struct Vertex {
  Vector2 position, uv;
  Color color;
};

enum class Blend {
  Normal,
  Add,
  Multiply,  // like coloured glass; only of layers and other render textures
  Mask,      // multiplies colour and opacity of what is there by the opacity of what is drawn
};

// The one way to the screen: everything becomes triangles.
namespace Painter {

// Draws go to this target from here on; none is the phone's screen. Calls nest.
void Begin(Ref<RenderTexture> target, std::optional<Color> clear = {});
void End();
// Three indices a triangle, either winding. Without a texture the colour fills it.
void Triangles(const Ref<Texture>& texture, std::span<const Vertex> corners, std::span<const int> indices,
               Blend blend = Blend::Normal);
// A rectangle spanned by two edges from a corner; uv is the part of the picture it shows.
void Quad(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv, Color color,
          Blend blend = Blend::Normal);
// In pixels of the target. Nested areas are cut to what both have.
void PushClip(Rect area);
// Shows what follows only where a picture is opaque; spanned as by Quad, and taken back by PopClip too.
void PushMask(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv,
              Blend blend = Blend::Normal);
void PopClip();

// How far the fastest corner moved between the last two frames, in pixels; endless if other things were drawn.
float LastMotion();

// What the phone shows.
Ref<RenderTexture> ScreenTexture();

}  // namespace Painter

}  // namespace engine
