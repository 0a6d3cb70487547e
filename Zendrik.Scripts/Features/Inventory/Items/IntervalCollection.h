#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"

namespace Zendrik::Game {

// A range of numbers. `From` belongs to it, but `To` doesn't: {2, 5} stands for 2, 3 and 4.
struct Interval {
  std::int64_t From = 0, To = 1;

  bool HasIncluded(std::int64_t dot) const { return From <= dot && dot < To; }
  bool operator==(const Interval&) const = default;
};

// Stores a value for each of several intervals. The intervals may overlap, and there may be gaps between them. Min, Max
// and TryGet throw an InvalidOperationError if the collection is empty.
template <class T>
class IntervalCollection {
 public:
  struct Entry {
    Game::Interval Interval;
    T Result;
  };

  void Add(Interval interval, T value) { _entries.push_back({interval, std::move(value)}); }
  // Removes only the first entry with exactly this interval. Returns false if there is none.
  bool TryRemove(Interval interval) {
    const auto found = std::ranges::find(_entries, interval, &Entry::Interval);
    if (found == _entries.end()) return false;
    _entries.erase(found);
    return true;
  }
  void Clear() { _entries.clear(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }

  // Returns the interval that begins with the lowest number. If there are several, this is the first one.
  const Entry& Min() const {
    return *std::ranges::min_element(Some(), {}, [](auto& one) { return one.Interval.From; });
  }
  // Returns the interval that ends with the highest number. If there are several, this is the first one.
  const Entry& Max() const {
    return *std::ranges::max_element(Some(), {}, [](auto& one) { return one.Interval.To; });
  }

  // Returns the value of the interval that contains `dot`, or nothing in a gap between two intervals. If several
  // intervals contain it, returns the value that was added last. Below and above all intervals, the nearest one counts.
  // For example, if {10, 20} has the value "A", and {30, 40} has "B":
  //
  //   dot        12   25        35   40        41 and above   9 and below
  //   result     A    nothing   B    nothing   B              A
  std::optional<T> TryGet(std::int64_t dot) const {
    if (dot < Min().Interval.From) return Min().Result;
    if (dot > Max().Interval.To) return Max().Result;
    std::optional<T> found;
    for (const Entry& entry : _entries) {
      if (entry.Interval.HasIncluded(dot)) found = entry.Result;
    }
    return found;
  }

 private:
  const std::vector<Entry>& Some() const {
    if (_entries.empty()) throw Framework::InvalidOperationError("There are no intervals.");
    return _entries;
  }

  std::vector<Entry> _entries;
};

// One of the looks that an item gets by upgrades. A look stays the same for several upgrades (grades), such as the
// first four of a hat. The constructor throws an error if the item has no look with this index.
struct GradeIntervalModel {
  GradeIntervalModel(int index, const Shared::EquipmentData& equipment)
      : GradesInterval(equipment.Description.Intervals.at(static_cast<std::size_t>(index))),
        GradeIntervalIndex(index) {}

  const Shared::GradesInterval& GradesInterval;
  const int GradeIntervalIndex;
};

}  // namespace Zendrik::Game
