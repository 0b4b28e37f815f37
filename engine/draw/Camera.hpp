#pragma once
#include "engine/draw/Colored.hpp"
#include "engine/draw/Painter.hpp"

namespace engine {

// Shows a world: what lies below the same physics space as the camera, or what lies below none.
class Camera : public Component {
 public:
  float orthographicSize = 5;  // half the visible height
  float fieldOfView = 0;       // upright, in degrees: what is farther away looks smaller; 0: all is as large as it is
  float aspect = 0;            // 0: that of its target
  Ref<RenderTexture> target;   // none: the screen, below all canvases
  Color clearColor{0, 0, 0, 0};
  float depth = 0;             // lower ones draw first
  int screenOrder = -1000000;  // of one that draws to the screen: above the canvases up to this sorting order

  float Aspect() const;
  // What it sees at this distance, from the middle up.
  float HalfHeight(float distance) const;
  int PixelWidth() const;
  int PixelHeight() const;
  // The place a point of its picture stands for, so far in front of it.
  Vector3 ScreenToWorld(Vector2 pixel, float distance = 0) const;
  Vector2 WorldToScreen(Vector3 world) const;
  void Render();

  // The first active one tagged "MainCamera".
  static Ref<Camera> Main();

  void OnEnabled() override;
  void OnDisabled() override;

  COMPONENT(Camera, Component)
};

// What a world is drawn by.
struct WorldView {
  Matrix toPixels;      // from world units
  float pixelsPerUnit;  // however the camera is turned
};

enum class SortingLayer { Default, Front };

// Base of all that is seen in a world.
class WorldGraphic : public Colored {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int sortingOrder = 0;

  virtual void DrawInWorld(const WorldView& view) = 0;
  // Of what is drawn: its distance decides which of two is in front.
  virtual Vector3 Middle() const { return object->WorldPosition(); }
  // Whether it is left to the canvas it lies on.
  virtual bool IsShownByCanvas() const { return false; }

  void OnEnabled() override;
  void OnDisabled() override;

  COMPONENT(WorldGraphic, Colored)
};

// Sorts all below it as one thing.
class SortingGroup : public Component {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int sortingOrder = 0;

  COMPONENT(SortingGroup, Component)
};

// The root of the world an object belongs to: what has its physics space. None for what lies below none; a canvas is
// no world.
struct WorldPlace {
  const SceneObject* root = nullptr;
  bool isOnCanvas = false;
  static WorldPlace Of(const SceneObject& object);
};

namespace Cameras {
// Those with a target of their own.
void DrawTargets();
// Those that draw to the screen with an order from here up to there.
void DrawToScreen(int from, int to);
}  // namespace Cameras

}  // namespace engine
