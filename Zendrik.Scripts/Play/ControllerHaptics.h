/*
 * Turns haptic calls into rumble: constants, knocks and presets each become one call to the
 * controllers, while a clip plays as a routine over its points.
 */
#pragma once

#include "Engine.Devices/Window/Controllers.h"
#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

namespace Zendrik::Game {

// Lets the connected game controllers vibrate for as long as this object exists.
class ControllerHaptics final : public IHaptics {
 public:
  ControllerHaptics() { Device = this; }
  ~ControllerHaptics() override { Device = nullptr; }

  void PlayConstant(float amplitude, float frequency, float seconds) override {
    _controllers.Rumble(amplitude, frequency, seconds);
  }
  void PlayEmphasis(float amplitude, float frequency) override { PlayConstant(amplitude, frequency, 0); }
  void PlayPreset(HapticPreset preset) override;
  void PlayClip(const HapticClip& clip) override;
  // This tells only about clips, because a constant, a knock or a preset starts no routine,
  // however long it shakes.
  bool IsPlayingClip() const override { return _clip.IsRunning(); }
  void Stop() override;

 private:
  Engine::Controllers _controllers;
  Engine::Routine _clip;
};

}  // namespace Zendrik::Game
