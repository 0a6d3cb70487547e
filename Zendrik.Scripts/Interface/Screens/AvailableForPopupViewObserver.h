#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// Screens over which popups can come up by themselves derive from this struct, such as the parts of the HUD.
struct IAvailableForPopupView {};

// Tells whether popups may come up by themselves: no screen is shown, no feature forbids it, and the player is here to
// see them. Reactive screens (Views/) don't count.
class AvailableForPopupViewObserver {
 public:
  bool IsAvailableForPopup() const;
  std::vector<std::string> GetBlockersList() const;  // the class names of the screens, each once
  // A feature adds a flag here to keep popups from coming up.
  Shared::OrFlag ManualBlockFlag{false};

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
