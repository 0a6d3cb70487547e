#include "Orvane.Framework/Replication/RecordLayout.h"

#include <map>
#include <memory>
#include <mutex>

namespace Framework::Replication {

const RecordLayout& RecordLayout::Empty() {
  // This is never destroyed, because a static record may be destroyed after everything else.
  static const RecordLayout& empty = *new RecordLayout;
  return empty;
}

RecordLayout::RecordLayout(const RecordLayout& layout, Place place) : Places(layout.Places), IsShared(true) {
  Places.push_back(place);
}

// Returns the layout that has the children of this one and a further child, whose key and offset are in `place`. All
// records of a class share this layout. Returns null if the child is not a member of its record, because then it lies
// at another place in each record.
const RecordLayout* RecordLayout::With(Place place) const {
  // Usually, the last record that was made had the same class, and has got the layout `last`. Then this record gets it
  // too, and no lock is needed.
  const RecordLayout* const last = _last.load(std::memory_order_acquire);
  if (last && last->Places.back() == place) return last;

  // All shared layouts except Empty(). To find one, look up the layout with one child less, then the key of the
  // additional child, and then its offset.
  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, const char*>, std::map<std::intptr_t, const RecordLayout*>> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  std::map<std::intptr_t, const RecordLayout*>& byOffset = layouts.Next[{this, place.Key}];

  // Members of several classes may have the same key, but different offsets. If there are more offsets than this, the
  // child isn't a member: it lies on the heap, at another distance from each record.
  constexpr std::size_t maxOffsets = 16;
  if (byOffset.size() == maxOffsets && !byOffset.contains(place.Offset)) return nullptr;

  const RecordLayout*& layout = byOffset[place.Offset];
  if (!layout) layout = new RecordLayout(*this, place);
  _last.store(layout, std::memory_order_release);
  return layout;
}

}  // namespace Framework::Replication
