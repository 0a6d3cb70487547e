#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

namespace {

// Where to find a grade of a piece of equipment: the index of the interval of grades, and the position in it.
struct GradePlace {
  std::size_t Interval;
  std::size_t Position;
};

// Finds out in which interval a grade is. An interval is a group of grades, and `gradeIndex` counts through all of
// them: if the first interval has 3 grades, index 3 is the first grade of the second interval. If there is no such
// grade, Interval is the number of intervals.
GradePlace FindGrade(const std::vector<GradesInterval>& intervals, int gradeIndex) {
  auto position = static_cast<std::size_t>(std::max(gradeIndex, 0));
  for (std::size_t interval = 0; interval < intervals.size(); ++interval) {
    const std::size_t gradesInInterval = intervals[interval].Grades.size();
    if (position < gradesInInterval) return {.Interval = interval, .Position = position};
    position -= gradesInInterval;
  }
  return {.Interval = intervals.size(), .Position = position};
}

}  // namespace

void GradesInterval::DeclareFields(Fields<GradesInterval> fields) {
  fields("grades", &GradesInterval::Grades);
  fields("collection_id", &GradesInterval::EquipmentCollectionId, "");
}

int EquipmentDescription::TotalGrades() const {
  std::size_t total = 0;
  for (const GradesInterval& interval : Intervals) total += interval.Grades.size();
  return static_cast<int>(total);
}

int EquipmentDescription::GetIntervalIndex(int gradeIndex) const {
  return static_cast<int>(FindGrade(Intervals, gradeIndex).Interval);
}

// Returns the grade with this index. The grades are divided into intervals, but the index counts through all of them:
// if the first interval has 3 grades, index 3 is the first grade of the second one.
const Grade& EquipmentDescription::GetGrade(int gradeIndex) const {
  const GradePlace place = FindGrade(Intervals, gradeIndex);
  if (place.Interval == Intervals.size()) {
    throw Framework::ArgumentRangeError(fmt::format("Not found grade {0}, intervals count: {1}, total grades: {2}",
                                                    gradeIndex, Intervals.size(), TotalGrades()));
  }
  return Intervals[place.Interval].Grades[place.Position];
}

std::optional<int> EquipmentDescription::TryGetNextIntervalGradeIndex(int gradeIndex) const {
  const int next = GetIntervalIndex(gradeIndex) + 1;
  return next < std::ssize(Intervals) ? std::optional(next) : std::nullopt;
}

// Finds out where the next set of equipment begins. Returns the index of its first interval, which is a group of grades
// that look alike. Returns nothing if this grade belongs to the last set.
std::optional<int> EquipmentDescription::TryGetNextUniqueCollectionIndex(int gradeIndex) const {
  const std::size_t current = FindGrade(Intervals, gradeIndex).Interval;
  for (std::size_t next = current + 1; next < Intervals.size(); ++next) {
    const bool isSameSet = Intervals[next].EquipmentCollectionId == Intervals[current].EquipmentCollectionId;
    if (!isSameSet) return static_cast<int>(next);
  }
  return std::nullopt;
}

void EquipmentDescription::DeclareFields(Fields<EquipmentDescription> fields) {
  fields("group_index", &EquipmentDescription::Group, 0);
  fields("intervals", &EquipmentDescription::Intervals);
}

void EquipmentCollectionDescription::DeclareFields(Fields<EquipmentCollectionDescription> fields) {
  fields("equipment_types", &EquipmentCollectionDescription::EquipmentTypes);
}

}  // namespace Zendrik::Shared
