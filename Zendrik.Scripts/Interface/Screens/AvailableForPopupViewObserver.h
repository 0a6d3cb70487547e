#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// The parts of the HUD derive from this struct, so that popups can come up by themselves although these parts are
// shown.
struct IAvailableForPopupView {};

// A popup may come up by itself only while no screen is shown, no feature forbids it, and the player is here to see it.
class AvailableForPopupViewObserver {
 public:
  bool IsAvailableForPopup() const;
  std::vector<std::string> GetBlockersList() const;  // the class names of the screens, each once
  // A feature adds a flag here to keep popups from coming up.
  Shared::OrFlag ManualBlockFlag{false};

  // No popup comes up by itself between AddBlocker and RemoveBlocker.
  void AddBlocker(const void* screen, const std::type_info& type);
  void RemoveBlocker(const void* screen);
  // Called before the game is loaded again.
  void Dispose();

 private:
  struct Blocker {
    const void* Screen;
    const std::type_info* Type;
  };

  std::vector<Blocker> _blockers;
};

}  // namespace Zendrik::Game
