#include "Orvane.Local.Shared/Raids/RaidData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

namespace Zendrik::Shared {

// The format has no capacity of 0, which an empty collection would give.
RaidData::RaidData(const Metadata& metadata)
    : Description(*this, "description", metadata.Raids.Enum()),
      Builder(*this, "builder", metadata.Builders.Enum()),
      Buildings(*this, "buildings", std::max(metadata.Buildings.Count(), 1), metadata.Buildings.Enum(),
                [](const BuildingDescription& building) { return IntData(0, building.MaxGradeIndex()); }),
      Counters(*this, "counters", std::max(metadata.Counters.Count(), 1), metadata.Counters.Enum(),
               [](const CounterDescription&) { return LongData(MinLong, MaxLong); }),
      ChestsRaided(*this, "chests_raided", metadata) {}

}  // namespace Zendrik::Shared
