#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Geometry/Vectors.h"

struct SDL_Window;

namespace Engine {

class GlDevice;

// A surface of the system with a graphics device on it, which is the application's screen while it lives.
class Display {
 public:
  enum class Kind { Window, Unseen };

  // Without a size, it is an upright phone that fits the desktop. Throws, in one line, when there can be none.
  Display(Kind kind, const std::string& title, std::optional<IntVector2> size);
  ~Display();

  SDL_Window* Handle() const { return _window.get(); }
  GlDevice& Device() const { return *_device; }

 private:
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
