#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

// Some grades of a piece of equipment that look alike, and belong to the same set of equipment. For example, the hat's
// grades 0 to 2 belong to the set "collection_0".
struct GradesInterval {
  std::vector<Grade> Grades;
  std::string EquipmentCollectionId;  // for the weapon, this is the id of the building where it was made

  static void DeclareFields(Fields<GradesInterval> fields);
};

// A garment, the backpack or the weapon. Its grade indexes begin at 0, and count through all intervals.
struct EquipmentDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<GradesInterval> Intervals;

  int TotalGrades() const;
  // If there is no such grade, returns the number of intervals.
  int GetIntervalIndex(int gradeIndex) const;
  // Throws an ArgumentRangeError if there is no such grade.
  const Grade& GetGrade(int gradeIndex) const;
  // Despite its name, returns the index of the next interval, or nothing if there is none.
  std::optional<int> TryGetNextIntervalGradeIndex(int gradeIndex) const;
  // Returns the first interval of the next set of equipment, or nothing if this grade belongs to the last set.
  std::optional<int> TryGetNextUniqueCollectionIndex(int gradeIndex) const;

  static void DeclareFields(Fields<EquipmentDescription> fields);
};

// A set of equipment: a hat, clothes, boots and a backpack. Upgrades lead each piece from one set to the next, in the
// order of the configuration. When all pieces belong to the same set, the player gets a reward.
struct EquipmentCollectionDescription : Description {
  using Description::Description;

  std::vector<std::string> EquipmentTypes;  // the ids of the pieces that belong to this set

  static void DeclareFields(Fields<EquipmentCollectionDescription> fields);
};

}  // namespace Zendrik::Shared
