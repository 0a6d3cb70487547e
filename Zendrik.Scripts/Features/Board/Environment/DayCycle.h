#pragma once

#include <algorithm>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Shared {
enum class TimeOfDay;
}

namespace Zendrik::Game {

enum class LandingZoneDayCycleType { Day, Night, Evening, Morning };

// Anything but the five times of the day throws an ArgumentRangeError.
LandingZoneDayCycleType ToLandingZoneDayCycleType(Shared::TimeOfDay timeOfDay);

// Places look different over the day: ["Night", "forest_night"].
template <class Look>
struct LookOfDayCycle {
  LandingZoneDayCycleType DayCycleType = LandingZoneDayCycleType::Day;
  Ref<Look> Data;

  static constexpr Members<&LookOfDayCycle::DayCycleType, &LookOfDayCycle::Data> DeclareFields;
};

// The first for that time, or null.
template <class Look>
Look* FindLook(const std::vector<LookOfDayCycle<Look>>& looks, LandingZoneDayCycleType dayCycleType) {
  const auto found = std::ranges::find(looks, dayCycleType, &LookOfDayCycle<Look>::DayCycleType);
  return found == looks.end() ? nullptr : found->Data.Get();
}

}  // namespace Zendrik::Game
