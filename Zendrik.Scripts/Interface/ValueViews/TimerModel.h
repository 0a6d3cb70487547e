#pragma once

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {

// What a countdown on a screen follows.
struct TimerModel {
  virtual ~TimerModel() = default;

  Tools::Property<TimeSpan> TimeField;

  // Where a derived model writes what is left.
  virtual void Update() {}
};

}  // namespace Zendrik::Game
