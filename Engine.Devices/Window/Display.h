#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Geometry/Vectors.h"

struct SDL_Window;

namespace Engine {

class GlDevice;

// Opens a window, or an invisible one, and makes it the screen of the application. Also makes the graphics device that
// draws on this screen, and destroys it in the end.
class Display {
 public:
  enum class Kind { Window, Unseen };

  // If no size is given, the window has the shape of an upright phone, and is as large as the desktop allows. If there
  // is no display, throws an error that the user can read.
  Display(Kind kind, const std::string& title, std::optional<IntVector2> size);
  ~Display();

  SDL_Window* Handle() const { return _window.get(); }
  GlDevice& Device() const { return *_device; }

 private:
  // Video is the first member of Display, so all other members are destroyed before SDL's video system ends.
  struct Video {
    explicit Video(Kind kind);
    ~Video();
  };

  Video _video;
  std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> _window;
  std::unique_ptr<void, void (*)(void*)> _context;
  std::unique_ptr<GlDevice> _device;
};

}  // namespace Engine
