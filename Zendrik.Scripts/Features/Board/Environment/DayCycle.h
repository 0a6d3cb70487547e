#pragma once

#include <algorithm>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Shared {
enum class TimeOfDay;
}

namespace Zendrik::Game {

enum class LandingZoneDayCycleType { Day, Night, Evening, Morning };

// Early and late afternoon look the same.
LandingZoneDayCycleType ToLandingZoneDayCycleType(Shared::TimeOfDay timeOfDay);

// How a place looks at one time of day. In a JSON file, ["Night", "forest_night"] means that at night it has the look
// "forest_night".
template <class Look>
struct LookOfDayCycle {
  LandingZoneDayCycleType DayCycleType = LandingZoneDayCycleType::Day;
  Ref<Look> Data;

  static constexpr Members<&LookOfDayCycle::DayCycleType, &LookOfDayCycle::Data> DeclareFields;
};

template <class Look>
Look* FindLook(const std::vector<LookOfDayCycle<Look>>& looks, LandingZoneDayCycleType dayCycleType) {
  const auto found = std::ranges::find(looks, dayCycleType, &LookOfDayCycle<Look>::DayCycleType);
  return found == looks.end() ? nullptr : found->Data.Get();
}

}  // namespace Zendrik::Game
