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

RecordLayout::RecordLayout(const RecordLayout& layout, Child child) : Children(layout.Children), IsShared(true) {
  Children.push_back(child);
}

const RecordLayout& RecordLayout::With(Child child) const {
  const RecordLayout* next = _last.load(std::memory_order_acquire);
  if (next && next->Children.back() == child) return *next;

  struct Layouts {
    std::mutex Mutex;
    std::map<std::pair<const RecordLayout*, Child>, const RecordLayout*> Next;
  };
  static Layouts& layouts = *new Layouts;
  const std::lock_guard lock(layouts.Mutex);
  const RecordLayout*& known = layouts.Next[{this, child}];
  if (!known) known = new RecordLayout(*this, child);
  _last.store(known, std::memory_order_release);
  return *known;
}

}  // namespace Framework::Replication
