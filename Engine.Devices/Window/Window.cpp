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

// Without a graphics card, the processor does all drawing, and is too slow for smooth edges.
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

// Called at the beginning of each frame, and decides whether it is drawn.
void Window::Read() {
  for (SDL_Event event; SDL_PollEvent(&event);) Handle(event);
  SDL_GL_GetDrawableSize(_display.Handle(), &Screen::Size.X, &Screen::Size.Y);

  const bool maySleep = SDL_IsScreenSaverEnabled();
  if (Screen::MaySleep && !maySleep) SDL_EnableScreenSaver();
  if (!Screen::MaySleep && maySleep) SDL_DisableScreenSaver();

  // While a loading screen covers the game, only 60 frames a second are drawn. In the other frames, the game only
  // loads. Show sets _nextShow when a frame has been drawn.
  const bool isSkipped = Screen::IsCovered && std::chrono::steady_clock::now() < _nextShow;
  // If this is false, the frame isn't drawn.
  _display.Device().IsWatched = !_application.IsPaused() && !isSkipped;
}

// Called when a frame has been drawn.
void Window::Show() {
  if (_swapInterval != Quality::VSyncCount) {
    _swapInterval = Quality::VSyncCount;
    SDL_GL_SetSwapInterval(*_swapInterval);
  }
  _display.Device().CopyFrameToWindow();
  SDL_GL_SwapWindow(_display.Handle());
  // Drawing slows down the loading. So while a loading screen covers the game, no frame is drawn before this time. Read
  // checks this when a frame begins.
  _nextShow = std::chrono::steady_clock::now() + std::chrono::milliseconds(16);
}

void Window::Handle(const SDL_Event& event) {
  // Without a window manager, for one, nothing gives a window the focus back when it is clicked.
  if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN) _application.SetFocus(true);

  switch (event.type) {
    case SDL_QUIT:
      return _application.Quit();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) _application.SetFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        _application.SetFocus(false);
        // While another window has the focus, the player may lift fingers without this window hearing of it.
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

// `x` and `y` are counted from the upper left corner of the window, and may be in units that are larger than a pixel.
// The application counts pixels from the lower left corner.
void Window::MoveMouse(int x, int y) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(_display.Handle(), &width, &height);
  const float shareOfWidth = (static_cast<float>(x) + 0.5f) / static_cast<float>(width);  // the middle of the point
  const float shareOfHeight = (static_cast<float>(y) + 0.5f) / static_cast<float>(height);
  Input::MovePointer(Screen::Extent() * Vector2{shareOfWidth, 1 - shareOfHeight});
}

void Window::HandleFinger(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  if (touch.touchId == SDL_MOUSE_TOUCHID) return HandleMouseAsFinger(event);
  const bool isTouchScreen = SDL_GetTouchDeviceType(touch.touchId) == SDL_TOUCH_DEVICE_DIRECT;
  if (!isTouchScreen) return;  // a touchpad moves the mouse

  // The application knows two fingers, 0 and 1. A new finger takes a free number.
  const bool isNew = event.type == SDL_FINGERDOWN;
  const std::optional<std::int64_t> id = touch.fingerId, none;
  const auto slot = std::ranges::find(_fingers, isNew ? none : id);
  if (slot == _fingers.end()) return;
  const int finger = static_cast<int>(slot - _fingers.begin());

  Input::MovePointer(Screen::Extent() * Vector2{touch.x, 1 - touch.y}, finger);
  if (event.type == SDL_FINGERMOTION) return;
  *slot = isNew ? id : none;
  Input::SetPressed(isNew, finger);
}

// SDL may leave out the normal event of a press, and report it only as a finger (see Display.cpp). If both come, the
// second one changes nothing.
void Window::HandleMouseAsFinger(const SDL_Event& event) {
  if (event.type == SDL_FINGERMOTION) return;  // SDL_MOUSEMOTION tells about movements
  int width = 1, height = 1;
  SDL_GetWindowSize(_display.Handle(), &width, &height);
  MoveMouse(static_cast<int>(std::lround(event.tfinger.x * static_cast<float>(width))),
            static_cast<int>(std::lround(event.tfinger.y * static_cast<float>(height))));
  Input::SetPressed(event.type == SDL_FINGERDOWN);
}

void Window::HandleKey(const SDL_Event& event) {
  const SDL_Keysym& pressed = event.key.keysym;
  const bool isWithControl = pressed.mod & KMOD_CTRL;
  if (pressed.sym == SDLK_v && isWithControl) {
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    if (text) Input::Type(text.get());
  }
  for (const auto& [code, key] : KeysWithControl) {
    if (code == pressed.sym && isWithControl) Input::PressKey(key);
  }
  for (const auto& [code, key] : KnownKeys) {
    // While a key is held, the system repeats it. The back key must close only one screen, and not all of them.
    const bool isRepeatedBackKey = event.key.repeat && key == Key::Escape;
    if (code == pressed.sym && !isRepeatedBackKey) Input::PressKey(key);
  }
}

void Window::Copy(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0) Log::Warning(fmt::format("Nothing was copied: {}", SDL_GetError()));
}

void Window::Browse(const std::string& url) {
  // Addresses may come from a server. The system would also open files or start programs, so only web and mail
  // addresses are passed on.
  const bool isAllowed = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
  if (!isAllowed) return Log::Warning("The address was not opened, as it is not a web address.");
  if (SDL_OpenURL(url.c_str()) != 0) Log::Warning(fmt::format("The browser did not open: {}", SDL_GetError()));
}

}  // namespace Engine
