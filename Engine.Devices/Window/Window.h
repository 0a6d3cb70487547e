#pragma once

#include <array>
#include <cstdint>

#include "Engine.Devices/Window/Display.h"
#include "Orvane.Framework/Events/Event.h"

union SDL_Event;

namespace Engine {

class Application;

// Shows the application's frames and feeds it the mouse, fingers and keys. Closing it ends the application's run.
class Window {
 public:
  // Throws, in one line, where there is no display.
  Window(Application& application, const std::string& title);

 private:
  void Read();
  void Handle(const SDL_Event& event);
  void HandleKey(const SDL_Event& event);
  void HandleFinger(const SDL_Event& event);
  void Show();
  void MoveMouse(int x, int y) const;
  void Copy(const std::string& text);
  void Browse(const std::string& url);

  Application& _application;
  Display _display;
  std::array<std::optional<std::int64_t>, 2> _fingers;
  std::optional<int> _swapInterval;
  std::chrono::steady_clock::time_point _nextShow;  // while the game is covered
  Framework::Subscription _reading, _copying, _browsing;
};

}  // namespace Engine
