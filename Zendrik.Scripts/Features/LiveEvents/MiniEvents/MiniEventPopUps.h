#pragma once

#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

namespace Zendrik::Game {

class BindingViewModel;
struct MiniEventModel;

// Explains a boost. There is one for each type, a singleton with a row.
class IMiniEventPopUp {
 public:
  virtual ~IMiniEventPopUp() = default;

  virtual PopUpWindowType WindowType() const = 0;
  virtual BindingViewModel& Screen() = 0;
  // Before it is shown.
  virtual void Setup(MiniEventModel& miniEvent, const MiniEventView& miniEventView) = 0;
  virtual void SetupTimer(const MiniEventModel& miniEvent) = 0;
};

}  // namespace Zendrik::Game
