#pragma once

#include <vector>

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

namespace Zendrik::Game {

inline const std::vector<HapticPoint> HeartbeatVibration = {
    {.Amplitude = 0.2f, .Time = 0.15f, .SilenceTime = 0.2f},
    {.Amplitude = 0.1f, .Time = 0.1f, .SilenceTime = 0.4f},
    {.Amplitude = 0.15f, .Time = 0.15f, .SilenceTime = 0.2f},
    {.Amplitude = 0.1f, .Time = 0.1f, .SilenceTime = 1},
};

// Completes after the last step, even if the player has switched vibration off.
Framework::Awaiter<> PlayVibration(std::vector<HapticPoint> points, Engine::CancellationToken token = {});
Framework::Awaiter<> RepeatVibration(std::vector<HapticPoint> points, Engine::CancellationToken token);

}  // namespace Zendrik::Game
