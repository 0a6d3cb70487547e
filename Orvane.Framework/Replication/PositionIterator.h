#pragma once

#include <cstddef>
#include <iterator>

namespace Framework::Replication {

// Lets `for` go through a list or a dictionary that may change meanwhile. The iterator only knows its position, and
// asks the collection at each step what lies there now.
//
// The collection offers two functions: Entry(position) returns the entry at a position. SkipTo(position) returns the
// first position from there on that has an entry, or -1 if none follows.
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
