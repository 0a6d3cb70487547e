#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"

namespace Zendrik::Shared {

Metadata::Metadata(std::int32_t version) : Version(version) {}

Metadata::~Metadata() = default;

// In the order of the file.
void Metadata::DeclareFields(Fields<Metadata> fields) {
  fields("counters", &Metadata::Counters);
  fields("actions", &Metadata::Actions);
  fields("randoms", &Metadata::Randoms);
  fields("schedules", &Metadata::Schedules);
  fields("stat_maps", &Metadata::StatMapDescriptions);
  fields("stats", &Metadata::Stats);
}

}  // namespace Zendrik::Shared
