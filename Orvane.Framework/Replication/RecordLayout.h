#pragma once

#include <atomic>
#include <compare>
#include <cstdint>
#include <vector>

namespace Framework::Replication {

// Where the children of a record lie and what they are called. The records of one class have the same members at the
// same places, so they share one layout, and a child costs a record nothing but itself.
class RecordLayout {
 public:
  struct Child {
    const char* Key;
    std::intptr_t Offset;  // from the record
    auto operator<=>(const Child&) const = default;
  };

  // Without children: how every record begins.
  static const RecordLayout& Empty();
  // The layout with one child more, made when it is first needed. Any thread may ask.
  const RecordLayout& With(Child child) const;

  // For a record with children that lie elsewhere, which keeps a layout for itself.
  explicit RecordLayout(std::vector<Child> children) : Children(std::move(children)) {}

  std::vector<Child> Children;
  const bool IsShared = false;

 private:
  RecordLayout(const RecordLayout& layout, Child child);
  RecordLayout() : IsShared(true) {}

  mutable std::atomic<const RecordLayout*> _last = nullptr;  // what With gave last
};

}  // namespace Framework::Replication
