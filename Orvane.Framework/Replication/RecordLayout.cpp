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

const RecordLayout* RecordLayout::With(Place place) const {
  const RecordLayout* next = _last.load(std::memory_order_acquire);
  if (next && next->Places.back() == place) return next;

  constexpr std::size_t MaxPlaces = 16;
  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, const char*>, std::map<std::intptr_t, const RecordLayout*>> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  auto& places = layouts.Next[{this, place.Key}];
  if (places.size() == MaxPlaces && !places.contains(place.Offset)) return nullptr;
  const RecordLayout*& known = places[place.Offset];
  if (!known) known = new RecordLayout(*this, place);
  _last.store(known, std::memory_order_release);
  return known;
}

}  // namespace Framework::Replication
