#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

// The grades of a piece of equipment that belong to the same set. The hat's grades 0 to 2, for example, belong to the
// set "collection_0", and look alike.
struct GradesInterval {
  std::vector<Grade> Grades;
  std::string EquipmentCollectionId;  // for the weapon, this is the id of the building where it was made

  static void DeclareFields(Fields<GradesInterval> fields);
};

// A piece of equipment: a garment, the backpack or the weapon. Its grades are divided into intervals, but a grade index
// counts them all from 0. A negative index stands for the first grade.
struct EquipmentDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<GradesInterval> Intervals;

  int TotalGrades() const;
  // The grades are divided into intervals. Returns the index of the interval that contains this grade, or the number of
  // intervals if there is no such grade.
  int GetIntervalIndex(int gradeIndex) const;
  // Returns the grade with this index. Throws an ArgumentRangeError if there is none.
  const Grade& GetGrade(int gradeIndex) const;
  // Returns the index of the interval after the one that contains this grade, or nothing if that is the last interval.
  // An interval consists of several grades.
  std::optional<int> TryGetNextIntervalGradeIndex(int gradeIndex) const;
  // Returns the index of the next interval of grades that belongs to another set of equipment, or nothing if there is
  // none.
  std::optional<int> TryGetNextUniqueCollectionIndex(int gradeIndex) const;

  static void DeclareFields(Fields<EquipmentDescription> fields);
};

// A set of equipment. The player gets a reward when all pieces have reached it by upgrades. The sets come one after the
// other, in the order of the configuration.
struct EquipmentCollectionDescription : Description {
  using Description::Description;

  std::vector<std::string> EquipmentTypes;  // the ids of the pieces that belong to this set

  static void DeclareFields(Fields<EquipmentCollectionDescription> fields);
};

}  // namespace Zendrik::Shared
