#include "Orvane.Framework/Events/Event.h"

#include <limits>

namespace Framework::Events {
namespace {

// Calls of Event::Raise are numbered, and Entry::FirstRaiseWithout says from which call on a handler is left out.
constexpr std::uint32_t Subscribed = std::numeric_limits<std::uint32_t>::max();  // from none
constexpr std::uint32_t Forgotten = 0;                                           // from all, even one that is running

bool IsSubscribed(const Entry& entry) {
  return entry.FirstRaiseWithout == Subscribed;
}

}  // namespace

void Subscribers::Add(void* object, AnyFunction function) {
  _entries.push_back({object, function, Subscribed});
  ++_live;
}

bool Subscribers::Remove(void* object, AnyFunction function) {
  // Search from the end, so that the latest of several subscriptions is removed.
  for (std::size_t i = _entries.size(); i > 0; --i) {
    Entry& entry = _entries[i - 1];
    if (!IsSubscribed(entry) || entry.Object != object || entry.Function != function) continue;

    --_live;
    if (IsRaising()) {
      // Raise goes through the entries by their positions, so none may be removed now. CleanUp does that later.
      entry.FirstRaiseWithout = _raises + 1;  // only later calls of Raise leave it out
    } else {
      _entries.erase(_entries.begin() + static_cast<std::ptrdiff_t>(i - 1));
    }
    return true;
  }
  return false;
}

// Called when a Subscription is destroyed. Its handler may have unsubscribed before that.
void Subscribers::Forget(void* object, AnyFunction function, bool isStillSubscribed) {
  if (isStillSubscribed) Remove(object, function);
  if (!IsRaising()) return;

  // Calls of Raise are numbered, and FirstRaiseWithout says from which one on the handler is left out. Remove has set
  // it to the next call. `Forgotten` is 0, so that even a call that is running now leaves the handler out: its object
  // may be destroyed.
  for (Entry& entry : _entries) {
    const bool isOfThisHandler = entry.Object == object && entry.Function == function;
    // If the same handler has subscribed twice, its other subscription stays.
    if (isOfThisHandler && !IsSubscribed(entry)) entry.FirstRaiseWithout = Forgotten;
  }
}

// No Raise of this event is running any more, so nobody goes through the list, and entries can be deleted.
void Subscribers::CleanUp() {
  if (_references == 0) {  // the event is destroyed
    delete this;
  } else {
    std::erase_if(_entries, [](const Entry& entry) { return !IsSubscribed(entry); });
  }
}

}  // namespace Framework::Events
