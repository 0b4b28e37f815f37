/*
 * Draws a liquid whose surface stays level while its bottle tilts, and works out how strongly it
 * is stirred. In OnFrame the controller turns tilt, turning speed and a running fill animation
 * into the renderer's look, which DrawInWorld reads to build strips cut to the picture.
 * AnimateFillTo only changes fill over time; the picture follows through the next OnFrame.
 */
#include "game/minigames/bottles/LiquidInsideController.hpp"

#include <cmath>

#include "engine/draw/Polygon.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/Smooth.hpp"

RECORD(LiquidLook, _Fill, _WaveAmp, _WaveFreq, _PourTurbulence, _GravityDir)
FIELDS(LiquidRenderer, look, inside)
FIELDS(LiquidInsideController, targetRenderer, fill, baseWaveAmp, baseWaveFreq, pourTurbulence, pourAngleStart,
       pourAngleMax, turbulenceAtMax, autoGravity, manualGravityDir, waveDampingSpeed, fillWaveAmpMultiplier,
       fillWaveFreqMultiplier)

namespace {

constexpr int Columns = 24;
constexpr float LightBand = 0.04f;  // share of the height, below the surface

struct Drawing {
  Matrix toPixels;
  Rect picture, uv;  // of the whole sprite
  std::vector<Vertex> corners;
  std::vector<int> indices;

  void Add(engine::Polygon area, Color color) {
    // The strips reach beyond the picture and are cut at its four edges. For the left and lower
    // edge direction and limit are both negated, so picture.x = -1 gives the limit 1.
    area = CutOff(area, {1, 0}, picture.x + picture.width), area = CutOff(area, {-1, 0}, -picture.x);
    area = CutOff(area, {0, 1}, picture.y + picture.height), area = CutOff(area, {0, -1}, -picture.y);
    int first = static_cast<int>(corners.size());
    for (auto point : area) {
      // Nothing at all is drawn when rounding leads out of the picture.
      Vector2 share{Clamp((point.x - picture.x) / picture.width, 0, 1),
                    Clamp((point.y - picture.y) / picture.height, 0, 1)};
      corners.push_back({toPixels.Point(point),
                         {Clamp(uv.x + uv.width * share.x, 0, 1), Clamp(uv.y + uv.height * share.y, 0, 1)},
                         color});
    }
    // The area becomes a fan around its first corner: 5 corners give 0 1 2, 0 2 3 and 0 3 4. Fewer
    // than 3 give no triangle.
    for (int i = 2; i < static_cast<int>(area.size()); ++i)
      indices.insert(indices.end(), {first, first + i - 1, first + i});
  }
};

}  // namespace

float LiquidRenderer::WaveAt(float place) const {
  // Wrapped at 1000 seconds, the time stays small enough for a float to tell one frame from the
  // next.
  auto time = static_cast<float>(std::fmod(Time::now, 1000));
  float calm = look._WaveAmp * std::sin(look._WaveFreq * place + 5 * time);
  float wild = look._PourTurbulence * 0.02f * std::sin(31 * place - 17 * time);
  return (calm + wild) * inside.height;
}

void LiquidRenderer::DrawInWorld(const WorldView& view) {
  Vector2 size = LocalSize(), up = look._GravityDir;
  if (!sprite || !sprite->texture || look._Fill <= 0 || size.x <= 0 || size.y <= 0 || up == Vector2()) return;
  Vector2 across{up.y, -up.x}, middle = inside.Centre();
  // Half of what the inside measures along up: 1 wide and 4 high, it gives 2 upright and 0.5
  // lying. A fill of 0.5 thus puts the surface through the middle at either tilt.
  float reach = (std::fabs(up.x) * inside.width + std::fabs(up.y) * inside.height) / 2;
  float surface = Lerp(-reach, reach, Clamp(look._Fill, 0, 1)), far = size.Length();
  Vector2 corner = -(sprite->pivot * size);
  Drawing drawing{
      view.toPixels * object->WorldMatrix(), {corner.x, corner.y, size.x, size.y}, sprite->TexturePart(), {}, {}};
  auto at = [&](float side, float height) { return middle + across * side + up * height; };
  Color light = Lerp(color, Color(), 0.45f).WithAlpha(color.a);
  for (int i = 0; i < Columns; ++i) {
    float left = Lerp(-far, far, static_cast<float>(i) / Columns);
    float right = Lerp(-far, far, static_cast<float>(i + 1) / Columns);
    // Neighbouring strips ask for the wave at the same place, so their tops meet without a gap.
    float leftTop = surface + WaveAt(left), rightTop = surface + WaveAt(right), band = LightBand * inside.height;
    drawing.Add({at(left, -far), at(right, -far), at(right, rightTop - band), at(left, leftTop - band)}, color);
    drawing.Add({at(left, leftTop - band), at(right, rightTop - band), at(right, rightTop), at(left, leftTop)}, light);
  }
  Painter::Triangles(sprite->texture, drawing.corners, drawing.indices);
}

void LiquidInsideController::OnCreated() {
  if (!targetRenderer) targetRenderer = object->Get<LiquidRenderer>();
  _prevAngle = object->WorldAngles().z;
}

void LiquidInsideController::OnFrame() {
  if (!targetRenderer) return;
  // The remainder takes the short way round: from 359 to 1 degree is a turn of 2, not 358.
  float angle = object->WorldAngles().z, turn = std::fabs(std::remainder(angle - _prevAngle, 360.0f));
  _angularSpeed += (turn / std::max(Time::dt, 0.0001f) - _angularSpeed) * 0.2f;
  _prevAngle = angle;

  float tilt = std::fabs(std::remainder(angle, 360.0f));
  // The factor rises to 1 in half a second and, at the default damping of 1.5, dies down in two
  // thirds of one.
  float goal = _isAnimatingWave ? 1.0f : 0.0f, step = Time::dt * (_isAnimatingWave ? 2 : waveDampingSpeed);
  _waveFactor += Clamp(goal - _waveFactor, -step, step);
  constexpr float SlightTilt = 5, LeastWave = 0.1f;
  float wave = std::max({ShareBetween(SlightTilt, pourAngleStart, tilt), _waveFactor, LeastWave});

  auto& look = targetRenderer->look;
  look._Fill = fill;
  // With the defaults a full fill animation gives 0.04 * 2 * 1 = 0.08, an upright bottle at rest
  // 0.04 * 1 * 0.1 = 0.004.
  look._WaveAmp = baseWaveAmp * (1 + _waveFactor * (fillWaveAmpMultiplier - 1)) * wave;
  look._WaveFreq = baseWaveFreq * (1 + _waveFactor * (fillWaveFreqMultiplier - 1)) * wave;
  look._PourTurbulence = std::max(pourTurbulence, turbulenceAtMax * PourOf(tilt));
  look._GravityDir = GravityDirection();
}

// Full while it turns quickly, half while it is held still.
float LiquidInsideController::PourOf(float tilt) {
  constexpr float QuickTurn = 180;
  float pour = ShareBetween(pourAngleStart, pourAngleMax, tilt);
  // At full tilt this gives 0.5 held still, 0.75 at 90 degrees a second and 1 from 180 on.
  return Clamp(pour * (0.5f + 0.5f * Clamp(_angularSpeed / QuickTurn, 0, 1)), 0, 1);
}

Vector3 LiquidInsideController::GravityDirection() const {
  Vector3 up = manualGravityDir;
  // Subtracting the object's own place leaves the direction alone, whatever its position.
  if (autoGravity)
    up = object->ToLocal(object->WorldPosition() + Vector3(0, 1)) - object->ToLocal(object->WorldPosition());
  float length = up.Length();
  // Too short to have a direction, it becomes zero, and DrawInWorld then draws nothing.
  return length < 1e-5f ? Vector3() : up / length;
}

void LiquidInsideController::AnimateFillTo(float targetFill, float duration, bool animateWave) {
  // Two routines at once would both write fill. The object is switched on again because Fill
  // switches it off after emptying it.
  _fillRoutine.Stop();
  object->SetActive(true);
  _isAnimatingWave = animateWave;
  _fillRoutine = Start(Fill(targetFill, duration));
}

Routine LiquidInsideController::Fill(float targetFill, float duration) {
  float start = fill;
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += Time::dt;
    fill = Lerp(start, targetFill, SmoothStep(elapsed / duration));
    co_await NextFrame{};
  }
  fill = targetFill;
  _isAnimatingWave = false;
  if (targetFill == 0) object->SetActive(false);
}
