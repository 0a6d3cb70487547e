#pragma once

#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

class BindingViewModel;
struct MiniEventModel;

// A window that explains a boost, such as twice as many supplies. There is one window for each PopUpWindowType.
class IMiniEventPopUp {
 public:
  virtual ~IMiniEventPopUp() = default;

  virtual PopUpWindowType WindowType() const = 0;
  virtual BindingViewModel& Screen() = 0;
  // Call this before you show the window.
  virtual void Setup(MiniEventModel& miniEvent, const MiniEventView& miniEventView) = 0;
  // Updates how much time is left for the boost.
  virtual void SetupTimer(const MiniEventModel& miniEvent) = 0;
};

}  // namespace Zendrik::Game
