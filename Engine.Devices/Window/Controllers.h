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

  // A new vibration replaces the last one, and a strength of 0 only ends it. Strength and frequency go from 0 to 1.
  void Rumble(float strength, float frequency, float seconds);
};

}  // namespace Engine
