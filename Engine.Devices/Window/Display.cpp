#include "Engine.Devices/Window/Display.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <fmt/format.h>
#include <link.h>
#include <malloc.h>

#include <algorithm>
#include <cstdlib>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine/Application/Screen.h"

// The graphics driver keeps some memory to the end of the run.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:_dri.so\nleak:libEGL_mesa\nleak:libGLX_mesa\nleak:libgallium\n";
}

namespace Engine {
namespace {

[[noreturn]] void FailToOpen(std::string_view what) {
  throw Framework::Error(fmt::format("There is no {}: {}", what, SDL_GetError()));
}

IntVector2 PhoneOnDesktop() {
  SDL_Rect desktop{0, 0, Screen::DefaultSize.X, Screen::DefaultSize.Y};
  SDL_GetDisplayUsableBounds(0, &desktop);
  const int height = std::min(Screen::DefaultSize.Y, desktop.h * 9 / 10);
  return {height * Screen::DefaultSize.X / Screen::DefaultSize.Y, height};
}

// What the driver keeps can only be told from a leak of ours while the driver is still loaded.
void KeepDriverLoaded() {
  std::vector<std::string> libraries;
  dl_iterate_phdr(
      [](dl_phdr_info* library, std::size_t, void* names) {
        static_cast<std::vector<std::string>*>(names)->push_back(library->dlpi_name);
        return 0;
      },
      &libraries);
  for (const std::string& library : libraries) dlopen(library.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

// A driver that draws by the processor takes megabytes for each call and frees them at once. Where these went back to
// the system every time, a frame of a few calls took a hundred milliseconds.
void KeepFreedMemory() {
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_MMAP_THRESHOLD, 4 << 20);
}

}  // namespace

Display::Video::Video(Kind kind) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Of a button that was let go unheard, SDL keeps back the next press. As a finger it comes all the same.
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  // Some desktops would go without their effects while the game is open.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  // Left to itself, SDL would fall back on a window that nobody sees.
  const char* const drivers = !SDL_getenv("WAYLAND_DISPLAY") ? "x11" : "x11,wayland";
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, kind == Kind::Unseen ? "offscreen" : drivers, SDL_HINT_OVERRIDE);
  // Old advice for Linux under Windows. OpenGL that an X server draws for its clients ends far below ES 3.
  unsetenv("LIBGL_ALWAYS_INDIRECT");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) FailToOpen("display to open a window on");
}

Display::Video::~Video() {
  SDL_Quit();
  Screen::Size = Screen::DefaultSize;
}

Display::Display(Kind kind, const std::string& title, std::optional<IntVector2> size)
    : _video(kind), _window(nullptr, SDL_DestroyWindow), _context(nullptr, SDL_GL_DeleteContext) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  for (const SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(color, 8);
  KeepFreedMemory();
  const auto [width, height] = size ? *size : PhoneOnDesktop();
  _window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                 SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
  if (!_window) FailToOpen("window");
  _context.reset(SDL_GL_CreateContext(_window.get()));
  if (!_context) FailToOpen("OpenGL ES 3");
  KeepDriverLoaded();
  SDL_GL_GetDrawableSize(_window.get(), &Screen::Size.X, &Screen::Size.Y);
  _device = std::make_unique<GlDevice>();
}

Display::~Display() = default;

}  // namespace Engine
