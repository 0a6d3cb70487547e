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

// In a JSON file, ["Night", "ForestNight"] means that at night the place has the look "ForestNight".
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
