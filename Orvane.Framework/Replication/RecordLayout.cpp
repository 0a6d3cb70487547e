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

// A layout lists where in a record its children lie. All records of a class share one, so that they need no lists of
// their own. The returned layout also has the child at `place`. It is null if this child can't be in a shared layout:
// the record then makes a list for itself.
const RecordLayout* RecordLayout::With(Place place) const {
  // Records of the same class are often made one after the other, so this record usually needs the layout that was
  // returned here last. Then no lock is needed.
  const RecordLayout* const last = _last.load(std::memory_order_acquire);
  if (last && last->Places.back() == place) return last;

  // Each shared layout adds one child to another layout. So it is found by this other layout (`this`), the key of the
  // added child, and the child's distance from the record.
  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, const char*>, std::map<std::intptr_t, const RecordLayout*>> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  std::map<std::intptr_t, const RecordLayout*>& byOffset = layouts.Next[{this, place.Key}];

  // A child that is a member has the same offset in all records of its class. One on the heap has another offset in
  // each record, so sharing layouts is useless. But this shows only after a while: a few offsets are normal, because
  // several classes may use the same key.
  constexpr std::size_t maxOffsets = 16;
  if (byOffset.size() == maxOffsets && !byOffset.contains(place.Offset)) return nullptr;

  const RecordLayout*& layout = byOffset[place.Offset];
  if (!layout) layout = new RecordLayout(*this, place);
  _last.store(layout, std::memory_order_release);
  return layout;
}

}  // namespace Framework::Replication
