#pragma once

#include <cstddef>
#include <iterator>

namespace Framework::Replication {

// Walks a collection by position and asks at each step what is there now, so the collection may change on the way. It
// offers Entry(position) and SkipTo(position), the first position from there on that holds an entry, or -1.
template <class Collection>
class PositionIterator {
 public:
  using difference_type = std::ptrdiff_t;

  explicit PositionIterator(Collection& collection) : _collection(&collection), _position(collection.SkipTo(0)) {}

  decltype(auto) operator*() const { return _collection->Entry(_position); }
  PositionIterator& operator++() {
    _position = _collection->SkipTo(_position + 1);
    return *this;
  }
  bool operator==(std::default_sentinel_t) const { return _position < 0; }

 private:
  Collection* _collection;
  int _position;
};

}  // namespace Framework::Replication
