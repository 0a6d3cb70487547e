#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"

namespace Zendrik::Game {

// From its first point up to, but without, its last.
struct Interval {
  std::int64_t From = 0, To = 1;

  bool HasIncluded(std::int64_t dot) const { return From <= dot && dot < To; }
  bool operator==(const Interval&) const = default;
};

// Values by intervals, which may overlap and leave gaps. Min, Max and TryGet throw while it is empty.
template <class T>
class IntervalCollection {
 public:
  struct Entry {
    Game::Interval Interval;
    T Result;
  };

  void Add(Interval interval, T value) { _entries.push_back({interval, std::move(value)}); }
  // The first with these bounds.
  bool TryRemove(Interval interval) {
    const auto found = std::ranges::find(_entries, interval, &Entry::Interval);
    if (found == _entries.end()) return false;
    _entries.erase(found);
    return true;
  }
  void Clear() { _entries.clear(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }

  // The first of those that begin lowest, and of those that end highest.
  const Entry& Min() const {
    return *std::ranges::min_element(Some(), {}, [](auto& one) { return one.Interval.From; });
  }
  const Entry& Max() const {
    return *std::ranges::max_element(Some(), {}, [](auto& one) { return one.Interval.To; });
  }

  // That of the last interval that holds the point, or of the nearest end for a point beyond all.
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

// One of the intervals of an item's grades. Throws for an index that it lacks.
struct GradeIntervalModel {
  GradeIntervalModel(int index, const Shared::EquipmentData& equipment)
      : GradesInterval(equipment.Description.Intervals.at(static_cast<std::size_t>(index))),
        GradeIntervalIndex(index) {}

  const Shared::GradesInterval& GradesInterval;
  const int GradeIntervalIndex;
};

}  // namespace Zendrik::Game
