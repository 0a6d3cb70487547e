#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

// Players build one base after the other. In code, such a base is a builder. It consists of buildings, which the player
// upgrades grade by grade. Buildings with the same Group form a stage of the base.
namespace Zendrik::Shared {

// A grade that a building or a piece of equipment can reach.
struct Grade {
  std::string Id;
  std::string UpgradeAction;  // the action that raises it from this grade to the next

  static void DeclareFields(Fields<Grade> fields);
};

// A building, such as "base_1_1_0", the walls of the first stage of the first base.
struct BuildingDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<Grade> Grades;

  int TotalGrades() const { return static_cast<int>(Grades.size()); }
  // A number with only one possible value can't be stored, so this is 1 even for a building that has a single grade.
  int MaxGradeIndex() const { return TotalGrades() > 1 ? TotalGrades() - 1 : 1; }

  static void DeclareFields(Fields<BuildingDescription> fields);
};

// One of the bases that players build, such as "BUILDER_BASE_1". The workshop, "equips_0", is a builder too: its
// buildings are the player's weapons.
struct BuilderDescription : Description {
  using Description::Description;

  std::vector<std::string> Buildings;
  std::string NextBuilderAction;                   // leads to the next base; empty for the last one
  RequirementPointer RaidAvailabilityRequirement;  // nothing reads this yet

  bool HasBuilding(std::string_view id) const;

  static void DeclareFields(Fields<BuilderDescription> fields);
};

// With 5 grades, index 7 becomes 4, and -1 becomes 0. If there are none, throws an ArgumentError that names the owner.
int ClampGrade(int index, int totalGrades, const Description& owner);

}  // namespace Zendrik::Shared
