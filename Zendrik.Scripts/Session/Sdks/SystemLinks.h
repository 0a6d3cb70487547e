#pragma once

#include <string>

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// What passes between the game and the device's other applications.
class ISystemLinks {
 public:
  virtual ~ISystemLinks() = default;

  // Empty when no link has launched the game.
  virtual std::string LaunchLink() const = 0;
  // Opened while the game runs.
  Framework::Event<const std::string&> LinkActivated;

  // As plain text; the system lets the player choose where it goes.
  virtual void ShareText(const std::string& text) = 0;
  // The same to one application; false where that is not installed, or does not open.
  virtual bool TrySendText(const std::string& package, const std::string& text) = 0;
};

}  // namespace Zendrik::Game
