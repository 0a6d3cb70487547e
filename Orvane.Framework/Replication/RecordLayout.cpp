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
  // Usually, the record before had the same class. Then no lock is needed.
  const RecordLayout* const last = _last.load(std::memory_order_acquire);
  if (last && last->Places.back() == place) return last;

  // All shared layouts except Empty(). Each is found by the layout from which it was made, and by the key and the
  // offset of the child that was added.
  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, const char*>, std::map<std::intptr_t, const RecordLayout*>> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  std::map<std::intptr_t, const RecordLayout*>& byOffset = layouts.Next[{this, place.Key}];

  // Several classes may begin with the same keys, but have them at different offsets. More offsets than this mean that
  // the child is not a member.
  constexpr std::size_t maxOffsets = 16;
  if (byOffset.size() == maxOffsets && !byOffset.contains(place.Offset)) return nullptr;

  const RecordLayout*& layout = byOffset[place.Offset];
  if (!layout) layout = new RecordLayout(*this, place);
  _last.store(layout, std::memory_order_release);
  return layout;
}

}  // namespace Framework::Replication
