#include "Zendrik.Scripts/Common/Haptics/VibrationPattern.h"

namespace Zendrik::Game {

Framework::Awaiter<> PlayVibration(std::vector<HapticPoint> points, Engine::CancellationToken token) {
  for (const HapticPoint& point : points) {
    if (IHaptics* haptics = IHaptics::IfWanted()) {
      if (point.IsEmphasis) {
        haptics->PlayEmphasis(point.Amplitude, point.Frequencies);
      } else {
        haptics->PlayConstant(point.Amplitude, point.Frequencies, point.Time);
      }
    }
    co_await Engine::Seconds(point.Time + point.SilenceTime, token);
  }
}

Framework::Awaiter<> RepeatVibration(std::vector<HapticPoint> points, Engine::CancellationToken token) {
  while (!points.empty()) co_await PlayVibration(points, token);
}

}  // namespace Zendrik::Game
