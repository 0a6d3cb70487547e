#pragma once

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {

// The time that a countdown on a screen shows.
struct TimerModel {
  virtual ~TimerModel() = default;

  Tools::Property<TimeSpan> TimeField;

  // Derived classes set TimeField to the time that is left.
  virtual void Update() {}
};

}  // namespace Zendrik::Game
