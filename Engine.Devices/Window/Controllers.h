#pragma once

namespace Engine {

// The game controllers that are plugged in, be it now or later, as something to feel. Where there are none, or they
// can't vibrate, nothing happens.
class Controllers {
 public:
  Controllers();
  ~Controllers();
  Controllers(const Controllers&) = delete;
  Controllers& operator=(const Controllers&) = delete;

  // In place of what they are at; a strength of 0 only ends that. Strength and frequency go from 0 to 1. It lasts at
  // least as long as it takes to be felt.
  void Rumble(float strength, float frequency, float seconds);
};

}  // namespace Engine
