/*
 * Maps the five times of day of the path's environment data to the four day cycle types by which
 * FindLook picks a look.
 */
#include "Zendrik.Scripts/Features/Board/Environment/DayCycle.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Paths/EnvironmentData.h"

namespace Zendrik::Game {

LandingZoneDayCycleType ToLandingZoneDayCycleType(Shared::TimeOfDay timeOfDay) {
  switch (timeOfDay) {
    case Shared::TimeOfDay::Morning:
      return LandingZoneDayCycleType::Morning;
    case Shared::TimeOfDay::EarlyAfternoon:
    case Shared::TimeOfDay::LateAfternoon:
      return LandingZoneDayCycleType::Day;
    case Shared::TimeOfDay::Evening:
      return LandingZoneDayCycleType::Evening;
    case Shared::TimeOfDay::Night:
      return LandingZoneDayCycleType::Night;
    default:
      // A value without a case stops here with its number in the message, instead of quietly
      // getting a wrong look.
      throw Framework::ArgumentRangeError(fmt::format("timeOfDay: {}", static_cast<int>(timeOfDay)));
  }
}

}  // namespace Zendrik::Game
