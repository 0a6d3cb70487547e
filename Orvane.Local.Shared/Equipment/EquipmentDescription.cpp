#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <vector>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"

namespace Zendrik::Shared {

namespace {

struct GradePlace {
  std::size_t Interval;
  std::size_t Position;
};

// `gradeIndex` counts through all intervals: if the first one has 3 grades, index 3 is the first grade of the second.
// If there is no such grade, Interval is the number of intervals.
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

// The index counts through the grades of all intervals.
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

// An interval is a group of grades that look alike, and belong to the same set of equipment.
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
