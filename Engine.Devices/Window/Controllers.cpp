#include "Engine.Devices/Window/Controllers.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

constexpr float ShortestRumble = 0.05f;  // seconds; before that a motor has hardly begun to turn

// Converts a share from 0 to 1 into the number that SDL wants.
Uint16 MotorSpeed(float share) {
  return static_cast<Uint16>(std::lround(65535 * std::clamp(share, 0.f, 1.f)));
}

}  // namespace

Controllers::Controllers() {
  SDL_InitSubSystem(SDL_INIT_JOYSTICK);
}

Controllers::~Controllers() {
  SDL_QuitSubSystem(SDL_INIT_JOYSTICK);
}

// A controller has two motors: a slow one that shakes it, and a fast one that buzzes. The frequency says how the
// strength is divided between them.
void Controllers::Rumble(float strength, float frequency, float seconds) {
  const Uint16 slow = MotorSpeed(strength * (1 - frequency)), fast = MotorSpeed(strength * frequency);
  const auto milliseconds = static_cast<Uint32>(std::lround(1000 * std::max(seconds, ShortestRumble)));
  for (int i = 0; i < SDL_NumJoysticks(); ++i) {
    // A controller that is open already isn't opened a second time. The destructor closes them all.
    SDL_Joystick* const controller = SDL_JoystickOpen(i);
    SDL_JoystickRumble(controller, slow, fast, milliseconds);
  }
}

}  // namespace Engine
