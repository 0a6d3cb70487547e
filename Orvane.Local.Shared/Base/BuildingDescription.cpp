/*
 * Binds the configuration keys of grades, buildings and bases to their members, and holds two
 * helpers that look up a building in a base and keep a grade index within its list.
 */
#include "Orvane.Local.Shared/Base/BuildingDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

namespace Zendrik::Shared {

void Grade::DeclareFields(Fields<Grade> fields) {
  fields("id", &Grade::Id, "");
  fields("upgrade_action", &Grade::UpgradeAction);
}

void BuildingDescription::DeclareFields(Fields<BuildingDescription> fields) {
  fields("group_index", &BuildingDescription::Group, 0);
  fields("grades", &BuildingDescription::Grades);
}

bool BuilderDescription::HasBuilding(std::string_view id) const {
  // Compares ids one by one, so an unknown id simply gives false.
  return std::ranges::find(Buildings, id) != Buildings.end();
}

void BuilderDescription::DeclareFields(Fields<BuilderDescription> fields) {
  using Self = BuilderDescription;
  fields("buildings", &Self::Buildings);
  fields("next_builder_action", &Self::NextBuilderAction, "");
  fields("raid_availability_requirement", &Self::RaidAvailabilityRequirement, Requirement::True());
}

int ClampGrade(int index, int totalGrades, const Description& owner) {
  // Without any grades, the upper bound below would be -1, and std::clamp is undefined if it lies
  // under the lower one.
  if (totalGrades < 1) throw Framework::ArgumentError(fmt::format("'{}' has no grades", owner.Id()));
  return std::clamp(index, 0, totalGrades - 1);
}

}  // namespace Zendrik::Shared
