#include "engine/app/Window.hpp"

#include <SDL.h>

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/app/Screen.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/draw/Painter.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Device.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/InputField.hpp"

namespace engine {
namespace {

constexpr int MinimizedWait = 100;                 // milliseconds
constexpr double Tolerance = 0.98;                 // a display of about the wanted rate sets the pace alone
constexpr int64_t StayingId = Touch::MouseId + 1;  // put down with Shift, until that is released

constexpr int64_t NeighbourId = StayingId + 1;  // beside the mouse with Control, as long as the button is held
constexpr Vector2 ToNeighbour{150, 0};
constexpr float RatioPerNotch = 1.05f, TurnSpeed = 90;  // of the wheel; degrees a second

bool isStaying = false;
float turn = 0;      // degrees a second that two fingers turn around the mouse
Vector2 mousePlace;  // on the phone
// What covers the game may have stopped it before; then that also lets it go on.
bool hasTakenFocus = false, hasPaused = false;
std::vector<Orientation> turns;  // of the keys that are held, the last one counts

SDL_Rect PictureArea() {
  int width = 1, height = 1;
  SDL_GetWindowSize(Renderer::GetWindow(), &width, &height);
  double scale = std::min(static_cast<double>(width) / Screen::width, static_cast<double>(height) / Screen::height);
  int shownWidth = static_cast<int>(Screen::width * scale), shownHeight = static_cast<int>(Screen::height * scale);
  return {(width - shownWidth) / 2, (height - shownHeight) / 2, shownWidth, shownHeight};
}

Vector2 ToPhone(float x, float y) {
  auto area = PictureArea();
  return {
      (x - static_cast<float>(area.x)) / static_cast<float>(std::max(1, area.w)) * static_cast<float>(Screen::width),
      static_cast<float>(Screen::height) - (y - static_cast<float>(area.y)) / static_cast<float>(std::max(1, area.h)) *
                                               static_cast<float>(Screen::height)};
}

// Beside the picture there is no phone.
void PutDown(int64_t id, Vector2 place) {
  if (Screen::Area().Contains(place)) Touch::Down(id, place);
}

void TakeMouse(const SDL_Event& event) {
  Pointer::hasMouse = true;
  bool isMotion = event.type == SDL_MOUSEMOTION;
  mousePlace = isMotion ? ToPhone(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y))
                        : ToPhone(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
  if (isMotion) {
    Touch::Move(Touch::MouseId, mousePlace);
    Touch::Move(NeighbourId, mousePlace + ToNeighbour);
  } else if (event.button.button != SDL_BUTTON_LEFT) {
    return;
  } else if (event.type == SDL_MOUSEBUTTONUP) {
    Touch::Up(Touch::MouseId);
    Touch::Up(NeighbourId);
  } else {
    bool stays = !isStaying && SDL_GetModState() & KMOD_SHIFT;
    isStaying |= stays;
    PutDown(stays ? StayingId : Touch::MouseId, mousePlace);
    if (SDL_GetModState() & KMOD_CTRL) PutDown(NeighbourId, mousePlace + ToNeighbour);
  }
}

void TakeTouch(const SDL_Event& event) {
  int width = 1, height = 1;
  SDL_GetWindowSize(Renderer::GetWindow(), &width, &height);
  Vector2 place = ToPhone(event.tfinger.x * static_cast<float>(width), event.tfinger.y * static_cast<float>(height));
  int64_t id = Touch::FirstTouchId + event.tfinger.fingerId;
  if (event.type == SDL_FINGERDOWN) PutDown(id, place);
  if (event.type == SDL_FINGERMOTION) Touch::Move(id, place);
  if (event.type == SDL_FINGERUP) Touch::Up(id);
}

void TurnPhone(Orientation as, bool isHeld) {
  std::erase(turns, as);
  if (isHeld) turns.push_back(as);
  Device::Hold(turns.empty() ? Orientation::Portrait : turns.back());
}

// While something is typed the keys hold no phone.
bool TakeTypedKey(const SDL_KeyboardEvent& event) {
  auto field = InputField::Active();
  if (!field || event.type != SDL_KEYDOWN) return false;
  auto key = event.keysym.sym;
  if (key == SDLK_BACKSPACE) field->Erase();
  if (key == SDLK_RETURN || key == SDLK_KP_ENTER) field->Submit();
  if (key == SDLK_ESCAPE) field->Deactivate();
  return true;
}

void TakeKey(const SDL_KeyboardEvent& event) {
  if (TakeTypedKey(event) || event.repeat) return;
  bool isDown = event.type == SDL_KEYDOWN;
  switch (event.keysym.sym) {
    case SDLK_ESCAPE:
      if (isDown) Touch::Back();
      break;
    case SDLK_F1:
      if (isDown) Touch::Menu();
      break;
    case SDLK_LEFT: TurnPhone(Orientation::Left, isDown); break;
    case SDLK_RIGHT: TurnPhone(Orientation::Right, isDown); break;
    case SDLK_UP: TurnPhone(Orientation::UpsideDown, isDown); break;
    case SDLK_HOME: TurnPhone(Orientation::FaceUp, isDown); break;
    case SDLK_END: TurnPhone(Orientation::FaceDown, isDown); break;
    case SDLK_q: turn = isDown ? TurnSpeed : 0; break;
    case SDLK_e: turn = isDown ? -TurnSpeed : 0; break;
    case SDLK_SPACE:
      if (isDown) Device::Shake();
      break;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
      if (!isDown && std::exchange(isStaying, false)) Touch::Up(StayingId);
      break;
    default: break;
  }
}

void LoseFocus() {
  hasTakenFocus |= App::IsFocused();
  App::SetFocus(false);
}

void TakeWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_LOST: LoseFocus(); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      if (std::exchange(hasTakenFocus, false)) App::SetFocus(true);
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
      LoseFocus();  // desktops tell of it later, phones before
      hasPaused |= !App::IsPaused();
      App::SetPaused(true);
      break;
    case SDL_WINDOWEVENT_RESTORED:  // also from full size
      if (std::exchange(hasPaused, false)) App::SetPaused(false);
      break;
    default: break;
  }
}

// Whether half of the frames do: nobody touches and nothing flies. Breathing figures are slow enough for it.
bool IsCalm() {
  constexpr float Slow = 150;       // pixels a second
  constexpr double Patience = 0.5;  // seconds
  static double lively = 0;
  double now = Clock::SinceStart();
  if (Painter::LastMotion() > Slow * Time::unscaledDt || !Touch::Fingers().empty()) lively = now;
  return now - lively > Patience;
}

// No more frames than the game asks for, on displays that are faster or do not wait at all.
void KeepPace() {
  static double due = 0;  // milliseconds
  double frame = 1000.0 / std::max(1, AppInfo::facts.targetFrameRate);
  auto now = static_cast<double>(SDL_GetTicks64());
  due = std::max(now, due + Tolerance * frame);
  SDL_Delay(static_cast<Uint32>(due - now));
  // A finger ends the longer wait at once.
  if (IsCalm() && !SDL_WaitEventTimeout(nullptr, static_cast<int>(frame))) due += frame;
}

// The phone's own keyboard comes and goes with the field that has it.
void ShowKeyboard() {
  bool isWanted = static_cast<bool>(InputField::Active());
  if (isWanted == (SDL_IsTextInputActive() == SDL_TRUE)) return;
  isWanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

}  // namespace

bool Window::Open(const char* title) { return Renderer::OpenWindow(title); }

void Window::TakeEvents() {
  ShowKeyboard();
  if (turn != 0) Gestures::Twist(mousePlace, turn * Time::unscaledDt);
  for (SDL_Event event; SDL_PollEvent(&event);) switch (event.type) {
      case SDL_QUIT: App::Quit(); break;
      case SDL_MOUSEMOTION:
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.motion.which != SDL_TOUCH_MOUSEID) TakeMouse(event);
        break;
      case SDL_MOUSEWHEEL: Gestures::Pinch(mousePlace, std::pow(RatioPerNotch, event.wheel.preciseY)); break;
      case SDL_TEXTINPUT:
        if (auto field = InputField::Active()) field->Type(event.text.text);
        break;
      case SDL_TEXTEDITING:
        if (auto field = InputField::Active()) field->Compose(event.edit.text);
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP: TakeTouch(event); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP: TakeKey(event.key); break;
      case SDL_WINDOWEVENT: TakeWindow(event.window); break;
      default: break;
    }
}

void Window::Show() {
  if (SDL_GetWindowFlags(Renderer::GetWindow()) & SDL_WINDOW_MINIMIZED) {
    SDL_WaitEventTimeout(nullptr, MinimizedWait);
    return;
  }
  if (DrawnTextures::isFrameHeld) return KeepPace();
  auto renderer = Renderer::Get();
  SDL_SetRenderTarget(renderer, nullptr);
  SDL_SetRenderDrawColor(renderer, 20, 20, 24, 255);
  SDL_RenderClear(renderer);
  auto area = PictureArea();
  SDL_RenderCopy(renderer, Painter::ScreenTexture()->Uploaded(), nullptr, &area);
  SDL_RenderPresent(renderer);
  KeepPace();
}

}  // namespace engine
