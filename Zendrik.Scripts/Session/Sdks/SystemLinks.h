#pragma once

#include <string>

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// Exchanges links and texts with other applications on the device.
class ISystemLinks {
 public:
  virtual ~ISystemLinks() = default;

  // Returns an empty text if no link has started the game.
  virtual std::string LaunchLink() const = 0;
  // Raised when a link is opened while the game runs.
  Framework::Event<const std::string&> LinkActivated;

  // The player chooses the application that gets the text.
  virtual void ShareText(const std::string& text) = 0;
  // `package` is the application. Returns false if it isn't installed or can't be opened.
  virtual bool TrySendText(const std::string& package, const std::string& text) = 0;
};

}  // namespace Zendrik::Game
