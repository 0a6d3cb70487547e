#include "Engine.Devices/Window/Window.h"

#include <SDL2/SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine/Application/Application.h"
#include "Engine/Application/Screen.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Quality.h"

namespace Engine {
namespace {

constexpr std::pair<SDL_Keycode, Key> KnownKeys[] = {{SDLK_ESCAPE, Key::Escape}, {SDLK_AC_BACK, Key::Escape},
                                                     {SDLK_RETURN, Key::Enter},  {SDLK_KP_ENTER, Key::Enter},
                                                     {SDLK_DELETE, Key::Delete}, {SDLK_BACKSPACE, Key::Backspace},
                                                     {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
                                                     {SDLK_HOME, Key::Home},     {SDLK_END, Key::End}};
constexpr std::pair<SDL_Keycode, Key> KeysWithControl[] = {
    {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}};

// A processor that stands in for a graphics card has no time for smooth edges.
bool IsSoftwareRenderer() {
  const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

}  // namespace

Window::Window(Application& application, const std::string& title)
    : _application(application),
      _display(Display::Kind::Window, title, std::nullopt),
      _reading(Input::Reading().Listen(Framework::On<&Window::Read>(this))),
      _copying(application.TextCopied.Listen(Framework::On<&Window::Copy>(this))),
      _browsing(application.UrlOpened.Listen(Framework::On<&Window::Browse>(this))) {
  SDL_SetWindowMinimumSize(_display.Handle(), 180, 320);
  _display.Device().LeastSampleCount = IsSoftwareRenderer() ? 1 : 4;
  _display.Device().Drawn = [this] { Show(); };
}

void Window::Read() {
  for (SDL_Event event; SDL_PollEvent(&event);) Handle(event);
  SDL_GL_GetDrawableSize(_display.Handle(), &Screen::Size.X, &Screen::Size.Y);
  if (Screen::MaySleep != static_cast<bool>(SDL_IsScreenSaverEnabled())) {
    Screen::MaySleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
  }
  const bool isSkipped = Screen::IsCovered && std::chrono::steady_clock::now() < _nextShow;
  _display.Device().IsWatched = !_application.IsPaused() && !isSkipped;
}

void Window::Show() {
  if (std::exchange(_swapInterval, Quality::VSyncCount) != Quality::VSyncCount) SDL_GL_SetSwapInterval(*_swapInterval);
  _display.Device().CopyFrameToWindow();
  SDL_GL_SwapWindow(_display.Handle());
  _nextShow = std::chrono::steady_clock::now() + std::chrono::milliseconds(16);
}

void Window::Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      return _application.Quit();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) _application.SetFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        _application.SetFocus(false);
        // Whatever is down may come up unheard.
        _fingers = {};
        Input::LoseFingers();
      }
      return _application.SetPaused(SDL_GetWindowFlags(_display.Handle()) & SDL_WINDOW_MINIMIZED);
    case SDL_MOUSEMOTION:
      return MoveMouse(event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      MoveMouse(event.button.x, event.button.y);
      return Input::SetPressed(event.type == SDL_MOUSEBUTTONDOWN);
    case SDL_MOUSEWHEEL:
      return Input::Scroll({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return HandleFinger(event);
    case SDL_KEYDOWN:
      return HandleKey(event);
    case SDL_TEXTINPUT:
      return Input::Type(event.text.text);
    default:
      return;
  }
}

void Window::MoveMouse(int x, int y) const {
  int width = 1, height = 1;  // in the system's points, which may be several pixels each
  SDL_GetWindowSize(_display.Handle(), &width, &height);
  Input::MovePointer(Screen::Extent() * Vector2{(static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                                                1 - (static_cast<float>(y) + 0.5f) / static_cast<float>(height)});
}

void Window::HandleFinger(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  // The mouse's button comes so too, also where SDL keeps back the press itself.
  if (touch.touchId == SDL_MOUSE_TOUCHID) {
    if (event.type == SDL_FINGERMOTION) return;
    int width = 1, height = 1;
    SDL_GetWindowSize(_display.Handle(), &width, &height);
    MoveMouse(static_cast<int>(std::lround(touch.x * static_cast<float>(width))),
              static_cast<int>(std::lround(touch.y * static_cast<float>(height))));
    return Input::SetPressed(event.type == SDL_FINGERDOWN);
  }
  if (SDL_GetTouchDeviceType(touch.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
  const bool isNew = event.type == SDL_FINGERDOWN;
  const auto slot = std::ranges::find(_fingers, isNew ? std::nullopt : std::optional<std::int64_t>(touch.fingerId));
  if (slot == _fingers.end()) return;
  const int finger = static_cast<int>(slot - _fingers.begin());
  Input::MovePointer(Screen::Extent() * Vector2{touch.x, 1 - touch.y}, finger);
  if (event.type == SDL_FINGERMOTION) return;
  *slot = isNew ? std::optional<std::int64_t>(touch.fingerId) : std::nullopt;
  Input::SetPressed(isNew, finger);
}

void Window::HandleKey(const SDL_Event& event) {
  const SDL_Keysym& pressed = event.key.keysym;
  if (pressed.sym == SDLK_v && pressed.mod & KMOD_CTRL) {
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    if (text) Input::Type(text.get());
  }
  for (const auto& [code, key] : KeysWithControl) {
    if (code == pressed.sym && pressed.mod & KMOD_CTRL) Input::PressKey(key);
  }
  for (const auto& [code, key] : KnownKeys) {
    // A back key that is held closes one screen, not all of them.
    if (code == pressed.sym && !(event.key.repeat && key == Key::Escape)) Input::PressKey(key);
  }
}

void Window::Copy(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0) Log::Warning(fmt::format("Nothing was copied: {}", SDL_GetError()));
}

void Window::Browse(const std::string& url) {
  // Addresses come from servers too, and the system would open a file or start a program just as well.
  if (!url.starts_with("https://") && !url.starts_with("http://") && !url.starts_with("mailto:")) {
    return Log::Warning("An address that is not of the web was not opened.");
  }
  if (SDL_OpenURL(url.c_str()) != 0) Log::Warning(fmt::format("The browser did not open: {}", SDL_GetError()));
}

}  // namespace Engine
