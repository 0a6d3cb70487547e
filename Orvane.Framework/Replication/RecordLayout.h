#pragma once

#include <atomic>
#include <compare>
#include <cstdint>
#include <vector>

namespace Framework::Replication {

// The list of a record's children: their keys, and where in memory each of them lies.
//
// All records of a class have the same members at the same distances from their start. So they share one layout, and
// need no memory for lists of their own. Every record begins with the layout Empty(). For each member that is
// constructed, With returns the layout that has this member too.
class RecordLayout {
 public:
  struct Place {
    const char* Key;
    std::intptr_t Offset;  // how many bytes after the start of the record the child lies
    auto operator<=>(const Place&) const = default;
  };

  static const RecordLayout& Empty();
  // Returns the layout that has the children of this one, and one more at `place`. All records with the same children
  // get the same layout. May be called on any thread.
  //
  // Returns null if the child seems to lie outside of its record, such as on the heap. Its distance is then different
  // for each record, so they can't share a layout.
  const RecordLayout* With(Place place) const;

  // Makes a layout that belongs to a single record. The record has to destroy it.
  explicit RecordLayout(std::vector<Place> places) : Places(std::move(places)) {}

  std::vector<Place> Places;
  const bool IsShared = false;  // true for the layouts that Empty and With return

 private:
  RecordLayout(const RecordLayout& layout, Place place);
  RecordLayout() : IsShared(true) {}

  // The layout that With returned last. The next record is usually of the same class, and needs the same layout.
  mutable std::atomic<const RecordLayout*> _last = nullptr;
};

}  // namespace Framework::Replication
