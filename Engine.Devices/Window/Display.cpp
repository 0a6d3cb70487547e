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

// The tool that looks for leaked memory calls this. The graphics driver keeps some memory until the program ends, which
// is no fault of ours.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:_dri.so\nleak:libEGL_mesa\nleak:libGLX_mesa\nleak:libgallium\n";
}

namespace Engine {
namespace {

[[noreturn]] void FailToOpen(std::string_view what) {
  throw Framework::Error(fmt::format("There is no {}: {}", what, SDL_GetError()));
}

// Returns the size of a window that has the shape of a phone and fits on the desktop.
IntVector2 PhoneOnDesktop() {
  SDL_Rect desktop{0, 0, Screen::DefaultSize.X, Screen::DefaultSize.Y};  // stays so if SDL doesn't know the desktop
  SDL_GetDisplayUsableBounds(0, &desktop);
  const int height = std::min(Screen::DefaultSize.Y, desktop.h * 9 / 10);
  const int width = height * Screen::DefaultSize.X / Screen::DefaultSize.Y;
  return {width, height};
}

// Keeps the graphics driver, and all other libraries that are loaded now, in memory until the program ends. The tool
// that looks for leaked memory needs this: once the driver is unloaded, it can't tell the driver's leaks from ours.
void KeepDriverLoaded() {
  std::vector<std::string> libraries;
  const auto addName = [](dl_phdr_info* library, std::size_t, void* names) {
    static_cast<std::vector<std::string>*>(names)->push_back(library->dlpi_name);
    return 0;  // goes on with the next library
  };
  dl_iterate_phdr(addName, &libraries);
  for (const std::string& library : libraries) dlopen(library.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

// Lets the program keep memory that was freed, so that it can use this memory again. Without a graphics card, the
// driver takes some megabytes for each drawing call, and frees them at once. When they were given back to the system
// each time, a simple frame took a tenth of a second.
void KeepFreedMemory() {
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_MMAP_THRESHOLD, 4 << 20);
}

}  // namespace

Display::Video::Video(Kind kind) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");        // Ctrl-C is handled by the game itself
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click that activates the window also counts in the game

  // SDL sometimes misses that the mouse button was released, and then doesn't report the next press. But it misses none
  // of them if it reports the mouse as a finger. So the first setting makes it report each press in both ways. If both
  // reports come, the second one changes nothing, because the button is down already. The second setting keeps SDL from
  // reporting real fingers as a mouse.
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");

  // Some desktops would switch off their own effects while the game is open.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");

  // SDL may only use these kinds of displays. Otherwise, if none of them works, SDL would open a window that nobody can
  // see.
  const char* const drivers = !SDL_getenv("WAYLAND_DISPLAY") ? "x11" : "x11,wayland";
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, kind == Kind::Unseen ? "offscreen" : drivers, SDL_HINT_OVERRIDE);

  // Some people have set this variable for Linux under Windows, as old guides say. With it, OpenGL is too old for the
  // game.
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
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the window only gets finished frames
  for (const SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(color, 8);
  KeepFreedMemory();  // some drivers take and free megabytes for each drawing call

  const auto [width, height] = size ? *size : PhoneOnDesktop();
  _window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                 SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
  if (!_window) FailToOpen("window");
  _context.reset(SDL_GL_CreateContext(_window.get()));
  if (!_context) FailToOpen("OpenGL ES 3");
  KeepDriverLoaded();  // so that the tool that looks for leaked memory can tell the driver's leaks from ours

  // The window may have more pixels than was asked for, on a screen with a high resolution.
  SDL_GL_GetDrawableSize(_window.get(), &Screen::Size.X, &Screen::Size.Y);
  _device = std::make_unique<GlDevice>();
}

Display::~Display() = default;

}  // namespace Engine
