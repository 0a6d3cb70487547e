#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

// The base is built in stages, the builders. Each has its buildings, which climb through their grades.
namespace Zendrik::Shared {

// Of a building or a piece of equipment.
struct Grade {
  std::string Id;
  std::string UpgradeAction;  // leads from this grade to the next

  static void DeclareFields(Fields<Grade> fields);
};

struct BuildingDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<Grade> Grades;

  int TotalGrades() const { return static_cast<int>(Grades.size()); }
  // The bound under which a grade is stored. The format has no room for a range of one number.
  int MaxGradeIndex() const { return TotalGrades() > 1 ? TotalGrades() - 1 : 1; }

  static void DeclareFields(Fields<BuildingDescription> fields);
};

struct BuilderDescription : Description {
  using Description::Description;

  std::vector<std::string> Buildings;
  std::string NextBuilderAction;
  RequirementPointer RaidAvailabilityRequirement;

  bool HasBuilding(std::string_view id) const;

  static void DeclareFields(Fields<BuilderDescription> fields);
};

// The nearest index among that many grades. Without any, it throws an ArgumentError that names their owner.
int ClampGrade(int index, int totalGrades, const Description& owner);

}  // namespace Zendrik::Shared
