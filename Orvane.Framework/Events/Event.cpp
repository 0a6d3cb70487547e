#include "Orvane.Framework/Events/Event.h"

#include <limits>

namespace Framework::Events {
namespace {

// The value of Entry::FirstRaiseWithout for a subscribed handler. The raises of an event are numbered, and a raise
// calls a handler only if its own number is lower than the handler's FirstRaiseWithout. All raises have lower numbers
// than this.
constexpr std::uint32_t Subscribed = std::numeric_limits<std::uint32_t>::max();
// The value of Entry::FirstRaiseWithout for a handler that must never be called again, not even by a raise that is
// already running. No raise has a lower number than 0.
constexpr std::uint32_t Forgotten = 0;

}  // namespace

void Subscribers::Add(void* object, AnyFunction function) {
  _entries.push_back({object, function, Subscribed});
  ++_live;
}

// Unsubscribes a handler. Raises of the event that are already running still call it.
bool Subscribers::Remove(void* object, AnyFunction function) {
  // Searches from the end: of several equal handlers, the last one is removed.
  for (std::size_t i = _entries.size(); i > 0; --i) {
    Entry& entry = _entries[i - 1];
    const bool isSubscribed = entry.FirstRaiseWithout == Subscribed;
    if (!isSubscribed || entry.Object != object || entry.Function != function) continue;

    --_live;
    if (IsRaising()) {
      // A running raise goes through the entries by their positions, so none may be removed now. The running raises
      // still call this handler, but those that begin later don't. CleanUp then removes the entry.
      entry.FirstRaiseWithout = _raises + 1;
    } else {
      _entries.erase(_entries.begin() + static_cast<std::ptrdiff_t>(i - 1));
    }
    return true;
  }
  return false;
}

// Unsubscribes a handler whose object may be destroyed, so that not even a running raise of the event calls it. The
// handler may also be unsubscribed already.
void Subscribers::Forget(void* object, AnyFunction function, bool subscribed) {
  if (subscribed) Remove(object, function);
  if (!IsRaising()) return;

  // After Remove, running raises would still call the handler. They must not, because its object may be destroyed. So
  // FirstRaiseWithout gets a value that stops all of them.
  for (Entry& entry : _entries) {
    const bool isRemoved = entry.FirstRaiseWithout != Subscribed;
    if (isRemoved && entry.Object == object && entry.Function == function) entry.FirstRaiseWithout = Forgotten;
  }
}

// Called when the last running raise of the event has ended. Now nobody goes through the list any more, so the handlers
// that have unsubscribed can be deleted, or the whole list if its event is destroyed.
void Subscribers::CleanUp() {
  if (_references == 0) {
    delete this;
  } else {
    std::erase_if(_entries, [](const Entry& entry) { return entry.FirstRaiseWithout != Subscribed; });
  }
}

}  // namespace Framework::Events
