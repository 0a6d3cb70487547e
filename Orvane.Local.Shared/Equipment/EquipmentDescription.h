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

// A piece of equipment: a garment, the backpack or the weapon. The player upgrades it from grade to grade. An interval
// is a group of grades that look alike. Grade indexes begin at 0, and count through all intervals.
struct EquipmentDescription : Description {
  using Description::Description;

  std::int32_t Group = 0;
  std::vector<GradesInterval> Intervals;

  int TotalGrades() const;
  // Returns the index of the interval that contains this grade. An interval is a group of grades that look alike. If
  // there is no such grade, returns the number of intervals.
  int GetIntervalIndex(int gradeIndex) const;
  // Returns the grade with this index. Throws an ArgumentRangeError if there is none.
  const Grade& GetGrade(int gradeIndex) const;
  // Returns the index of the interval that follows the one with this grade, or nothing if there is none. An interval is
  // a group of grades that look alike.
  std::optional<int> TryGetNextIntervalGradeIndex(int gradeIndex) const;
  // Finds out where the next set of equipment begins. Returns the index of its first interval, which is a group of
  // grades that look alike. Returns nothing if this grade belongs to the last set.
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
