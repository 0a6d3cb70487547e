#pragma once

#include <atomic>
#include <compare>
#include <cstdint>
#include <vector>

namespace Framework::Replication {

// Which children a record has: their keys, and where they lie. The records of one class have the same members at the
// same places and share one layout, so a child costs a record nothing but itself.
class RecordLayout {
 public:
  struct Place {
    const char* Key;
    std::intptr_t Offset;  // from the record
    auto operator<=>(const Place&) const = default;
  };

  // Without children: how every record begins.
  static const RecordLayout& Empty();
  // The layout with one child more, made when it is first needed. Any thread may ask. Null for a child that
  // turns up at ever new places, as one does that is no member: shared layouts stay for ever.
  const RecordLayout* With(Place place) const;

  // For a single record whose children lie elsewhere.
  explicit RecordLayout(std::vector<Place> places) : Places(std::move(places)) {}

  std::vector<Place> Places;
  const bool IsShared = false;

 private:
  RecordLayout(const RecordLayout& layout, Place place);
  RecordLayout() : IsShared(true) {}

  mutable std::atomic<const RecordLayout*> _last = nullptr;  // what With gave last
};

}  // namespace Framework::Replication
