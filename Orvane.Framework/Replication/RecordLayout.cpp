#include "Orvane.Framework/Replication/RecordLayout.h"

#include <map>
#include <memory>
#include <mutex>

namespace Framework::Replication {

const RecordLayout& RecordLayout::Empty() {
  // Never destroyed, for there may be records in static memory.
  static const RecordLayout& empty = *new RecordLayout;
  return empty;
}

RecordLayout::RecordLayout(const RecordLayout& layout, Place place) : Places(layout.Places), IsShared(true) {
  Places.push_back(place);
}

const RecordLayout& RecordLayout::With(Place place) const {
  const RecordLayout* next = _last.load(std::memory_order_acquire);
  if (next && next->Places.back() == place) return *next;

  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, Place>, const RecordLayout*> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  const RecordLayout*& known = layouts.Next[{this, place}];
  if (!known) known = new RecordLayout(*this, place);
  _last.store(known, std::memory_order_release);
  return *known;
}

}  // namespace Framework::Replication
