#pragma once

#include <array>
#include <cstdint>

#include "Engine.Devices/Window/Display.h"
#include "Orvane.Framework/Events/Event.h"

union SDL_Event;

namespace Engine {

class Application;

// Shows the application in a window, and passes on what the mouse, the fingers and the keys do. When the window is
// closed, the application ends.
class Window {
 public:
  // If there is no display, throws an error that the user can read.
  Window(Application& application, const std::string& title);

 private:
  void Read();
  void Handle(const SDL_Event& event);
  void HandleKey(const SDL_Event& event);
  void HandleFinger(const SDL_Event& event);
  void HandleMouseAsFinger(const SDL_Event& event);
  void Show();
  void MoveMouse(int x, int y) const;
  void Copy(const std::string& text);
  void Browse(const std::string& url);

  Application& _application;
  Display _display;
  std::array<std::optional<std::int64_t>, 2> _fingers;  // the system's numbers of the fingers on the screen
  std::optional<int> _swapInterval;                     // what OpenGL was told last about waiting for the screen
  std::chrono::steady_clock::time_point
      _nextShow;  // while a loading screen covers the game, no frame is drawn before this time
  Framework::Subscription _reading, _copying, _browsing;
};

}  // namespace Engine
