/*
 * Looks up the configured grade that a building has now.
 */
#include "Orvane.Local.Shared/Base/BuildingData.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

const Grade& BuildingData::Grade() const {
  const int index = GradeIndex.Value();
  // With a single grade, MaxGradeIndex() is still 1, so GradeIndex may be 1 while Grades ends at
  // 0.
  if (index < 0 || index >= Description.TotalGrades()) {
    throw Framework::IndexError(fmt::format("The building '{}' has no grade {}", Description.Id(), index));
  }
  return Description.Grades[static_cast<std::size_t>(index)];
}

}  // namespace Zendrik::Shared
