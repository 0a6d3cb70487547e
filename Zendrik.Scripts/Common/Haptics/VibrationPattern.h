#pragma once

#include <vector>

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

namespace Zendrik::Game {

// A vibration pattern that feels like the beating of a heart.
inline const std::vector<HapticPoint> HeartbeatVibration = {
    {.Amplitude = 0.2f, .Time = 0.15f, .SilenceTime = 0.2f},
    {.Amplitude = 0.1f, .Time = 0.1f, .SilenceTime = 0.4f},
    {.Amplitude = 0.15f, .Time = 0.15f, .SilenceTime = 0.2f},
    {.Amplitude = 0.1f, .Time = 0.1f, .SilenceTime = 1},
};

// Plays the steps of a pattern one after the other, and completes after the last one. Nothing vibrates while the player
// has vibration switched off.
Framework::Awaiter<> PlayVibration(std::vector<HapticPoint> points, Engine::CancellationToken token = {});
// Repeats the pattern until the token is cancelled.
Framework::Awaiter<> RepeatVibration(std::vector<HapticPoint> points, Engine::CancellationToken token);

}  // namespace Zendrik::Game
