#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// A presenter or singleton view model that derives from this never holds popups back: the parts of the HUD.
struct IAvailableForPopupView {};

// Whether a popup may come up by itself: not while a screen shows, nor while a feature holds popups back.
class AvailableForPopupViewObserver {
 public:
  bool IsAvailableForPopup() const { return _blockers.empty() && !ManualBlockFlag.Value(); }
  // The classes of the screens that show, without repeats.
  std::vector<std::string> GetBlockersList() const;
  Shared::OrFlag ManualBlockFlag{false};

  // Presenters and singleton view models report themselves.
  void AddBlocker(const void* screen, const std::type_info& type);
  void RemoveBlocker(const void* screen);
  // For a reload.
  void Dispose();

 private:
  struct Blocker {
    const void* Screen;
    const std::type_info* Type;
  };

  std::vector<Blocker> _blockers;
};

}  // namespace Zendrik::Game
