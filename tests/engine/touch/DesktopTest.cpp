/*
 * Feeds made-up SDL events to the engine and checks what comes of them: mouse and keys act as
 * fingers, tilt and back button, and window events change focus and pause. The fixture's helpers
 * build an event and hand it to Push, which lets the window take it and steps the engine, so each
 * event gets a frame of its own. Window coordinates run down from the top and are half the
 * phone's, which run up from the bottom. The last two tests call the engine directly.
 */
#include <SDL.h>
#include <gtest/gtest-spi.h>

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/app/Window.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/touch/Device.hpp"
#include "engine/touch/Touch.hpp"
#include "tests/support/Finger.hpp"

namespace {

// A window of half the phone's size.
struct DesktopTest : testing::Test {
  void SetUp() override {
    Renderer::Get();
    SDL_SetWindowSize(Renderer::GetWindow(), 540, 960);
    // Works off what is already queued, such as events from the resize, before a test pushes its
    // own.
    Window::TakeEvents();
  }
  void Push(SDL_Event event) {
    SDL_PushEvent(&event);
    Window::TakeEvents();
    Engine::Step();
  }
  void Key(SDL_Keycode key, bool isDown, bool isRepeat = false) {
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.sym = key;
    event.key.repeat = isRepeat;
    Push(event);
  }
  void Button(bool isDown, int x, int y) {
    SDL_Event event{};
    event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x, event.button.y = y;
    Push(event);
  }
  void Happens(std::initializer_list<SDL_WindowEventID> what) {
    for (auto id : what) {
      SDL_Event event{};
      event.type = SDL_WINDOWEVENT;
      event.window.event = static_cast<Uint8>(id);
      Push(event);
    }
  }
  void Motion(int x, int y) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = x, event.motion.y = y;
    Push(event);
  }
};

TEST_F(DesktopTest, ShiftHoldsASecondFinger) {
  SDL_SetModState(KMOD_LSHIFT);
  // Window (100, 860) is (200, 200) on the phone: 100 * 2 across and (960 - 860) * 2 up. The
  // button is let go at once, so Shift alone keeps this finger down.
  Button(true, 100, 860);
  Button(false, 100, 860);
  Motion(270, 480);
  Button(true, 270, 480);
  Motion(300, 480);
  auto fingers = Touch::Fingers();
  ASSERT_EQ(fingers.Count(), 2);
  EXPECT_EQ(fingers[0]->position, Vector2(200, 200));
  EXPECT_EQ(fingers[1]->startPosition, Vector2(540, 960));
  EXPECT_EQ(fingers[1]->delta, Vector2(60, 0));
  EXPECT_TRUE(Pointer::hasMouse);
  Button(false, 300, 480);
  EXPECT_EQ(Touch::Fingers().Count(), 1);
  // A pushed key event leaves SDL's own modifier state as it is, so both are changed here.
  SDL_SetModState(KMOD_NONE);
  Key(SDLK_LSHIFT, false);
  EXPECT_FALSE(Touch::AnyDown());
}

TEST_F(DesktopTest, OnlyThePhoneTakesFingers) {
  SDL_SetWindowSize(Renderer::GetWindow(), 1540, 960);
  // The phone is 540 wide in the middle of 1540, so it begins at 500: 490 misses it, 510 hits it.
  Button(true, 490, 480);
  EXPECT_FALSE(Touch::AnyDown());
  Button(true, 510, 480);
  EXPECT_TRUE(Touch::AnyDown());
  EXPECT_NONFATAL_FAILURE(finger.Press({-10, 960}), "no finger reaches");
}

TEST_F(DesktopTest, KeysTurnAndShakeThePhone) {
  Key(SDLK_LEFT, true);
  Key(SDLK_HOME, true);
  EXPECT_EQ(Device::orientation, Orientation::FaceUp);
  EXPECT_EQ(Device::acceleration, Vector3(0, 0, -1));
  // Left is still held, so letting go of Home brings its tilt back.
  Key(SDLK_HOME, false);
  EXPECT_EQ(Device::acceleration, Vector3(-1, 0, 0));
  Key(SDLK_SPACE, true);
  EXPECT_EQ(Device::acceleration, Vector3(0.6f, 3.5f, 0));
  EXPECT_EQ(Device::orientation, Orientation::Left);
  Engine::Step(7);
  EXPECT_EQ(Device::acceleration, Vector3(-1, 0, 0));
  Key(SDLK_LEFT, false);
  EXPECT_EQ(Device::orientation, Orientation::Portrait);

  int backs = 0;
  Touch::BackPressed.Add(NoOwner, [&] { ++backs; });
  Key(SDLK_ESCAPE, true);
  Key(SDLK_ESCAPE, true, true);
  Key(SDLK_ESCAPE, false);
  EXPECT_EQ(backs, 1);
  // The handler holds a reference to a local, so it has to go before the test returns.
  Touch::BackPressed.RemoveAll();
}

TEST_F(DesktopTest, AMinimisedWindowLosesTheFocusFirst) {
  std::string told;
  App::focusChanged.Add(NoOwner, [&](bool on) { told += on ? "focused " : "left "; });
  App::pauseChanged.Add(NoOwner, [&](bool on) { told += on ? "paused " : "resumed "; });
  Touch::FingerUp.Add(NoOwner, [&](auto) { told += App::IsPaused() ? "lifted too late " : "lifted "; });
  // This finger must be lifted while the game still runs, or the handler writes "lifted too late".
  Button(true, 100, 100);
  // In the order in which desktops send them.
  Happens({SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_FOCUS_LOST});
  Happens({SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED});
  EXPECT_EQ(told, "lifted left paused resumed focused ");
}

TEST_F(DesktopTest, AGameThatIsCoveredStaysPausedWhenTheWindowReturns) {
  App::SetFocus(false);
  App::SetPaused(true);
  // Code took the focus and paused the game, so the window's return must give neither back.
  Happens({SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_FOCUS_LOST});
  Happens({SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED});
  EXPECT_TRUE(App::IsPaused());
  EXPECT_FALSE(App::IsFocused());
}

TEST_F(DesktopTest, AFastDisplayShowsNoMoreFramesThanAskedFor) {
  AppInfo::facts.targetFrameRate = 50;
  auto begin = SDL_GetTicks64();
  for (int i = 0; i < 20; ++i) {
    SDL_Delay(12);  // as one with 83 a second does
    Window::Show();
  }
  // Twenty frames at 50 a second take 400 ms, the delays alone only 240; 350 tells them apart with
  // some slack.
  EXPECT_GT(SDL_GetTicks64() - begin, 350);
}

TEST(App, QuitsOnceWhenLosingTheFocusEndsIt) {
  int quits = 0;
  // Calls Quit again from within, should Quit take the focus away.
  App::focusChanged.Add(NoOwner, [](bool) { App::Quit(); });
  App::quitting.Add(NoOwner, [&] { ++quits; });
  App::Quit();
  EXPECT_EQ(quits, 1);
}

}  // namespace
