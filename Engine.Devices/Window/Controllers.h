#pragma once

namespace Engine {

// Lets the game controllers vibrate, also those that are plugged in later. If there are none, or if they can't vibrate,
// nothing happens.
class Controllers {
 public:
  Controllers();
  ~Controllers();
  Controllers(const Controllers&) = delete;
  Controllers& operator=(const Controllers&) = delete;

  // Starts a vibration, which replaces the last one. Strength and frequency go from 0 to 1. A strength of 0 only ends
  // the last vibration. A very short vibration is made long enough to be felt.
  void Rumble(float strength, float frequency, float seconds);
};

}  // namespace Engine
