#include "Orvane.Local.Shared/Raids/RaidData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

namespace Zendrik::Shared {

RaidData::RaidData(const Metadata& metadata)
    : Description(*this, "description", metadata.Raids.Enum()),
      Builder(*this, "builder", metadata.Builders.Enum()),
      Buildings(
          *this, "buildings", metadata.Buildings.Count(), metadata.Buildings.Enum(),
          [](const BuildingDescription& building) { return IntData(0, std::max(building.TotalGrades() - 1, 0)); }),
      Counters(*this, "counters", metadata.Counters.Count(), metadata.Counters.Enum(),
               [](const CounterDescription&) { return LongData(MinLong, MaxLong); }),
      ChestsRaided(*this, "chests_raided", metadata) {}

}  // namespace Zendrik::Shared
