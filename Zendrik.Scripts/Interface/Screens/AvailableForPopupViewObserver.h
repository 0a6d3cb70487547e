#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// Popups don't come up by themselves while a presenter or a singleton view model is shown. But the parts of the HUD are
// always shown. They derive from this struct, and so don't keep popups from coming up.
struct IAvailableForPopupView {};

// Knows whether a popup may come up by itself now. That isn't allowed while a screen is shown, or while a feature has
// forbidden it.
class AvailableForPopupViewObserver {
 public:
  bool IsAvailableForPopup() const { return _blockers.empty() && !ManualBlockFlag.Value(); }
  // Returns the class names of the screens that keep popups from coming up now, each name once.
  std::vector<std::string> GetBlockersList() const;
  // A feature adds a flag here to keep popups from coming up.
  Shared::OrFlag ManualBlockFlag{false};

  // Each presenter and singleton view model calls AddBlocker when it is shown, and RemoveBlocker when it is hidden. No
  // popup comes up by itself in between.
  void AddBlocker(const void* screen, const std::type_info& type);
  void RemoveBlocker(const void* screen);
  // Forgets all screens and flags, before the game is loaded again.
  void Dispose();

 private:
  struct Blocker {
    const void* Screen;
    const std::type_info* Type;
  };

  std::vector<Blocker> _blockers;
};

}  // namespace Zendrik::Game
