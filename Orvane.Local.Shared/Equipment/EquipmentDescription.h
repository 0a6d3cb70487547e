#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

// A run of grades that belongs to one set.
struct GradesInterval {
  std::vector<Grade> Grades;
  std::string EquipmentCollectionId;

  static void DeclareFields(Fields<GradesInterval> fields);
};

// Something that the character wears or wields. Its grade index runs across all its intervals; a negative one stands
// for the first grade.
struct EquipmentDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<GradesInterval> Intervals;

  int TotalGrades() const;
  // Past the last grade, the number of intervals.
  int GetIntervalIndex(int gradeIndex) const;
  // Past the last grade, an ArgumentRangeError.
  const Grade& GetGrade(int gradeIndex) const;
  // The index of the interval after that of the grade.
  std::optional<int> TryGetNextIntervalGradeIndex(int gradeIndex) const;
  // The index of the next interval that belongs to another set.
  std::optional<int> TryGetNextUniqueCollectionIndex(int gradeIndex) const;

  static void DeclareFields(Fields<EquipmentDescription> fields);
};

// A set of equipment. The sets are completed in the order of the configuration.
struct EquipmentCollectionDescription : Description {
  using Description::Description;

  std::vector<std::string> EquipmentTypes;

  static void DeclareFields(Fields<EquipmentCollectionDescription> fields);
};

}  // namespace Zendrik::Shared
