#include "Orvane.Framework/Events/Event.h"

#include <limits>

namespace Framework::Events {
namespace {

constexpr std::uint32_t Live = std::numeric_limits<std::uint32_t>::max();
constexpr std::uint32_t Forgotten = 0;

}  // namespace

void Subscribers::Add(void* object, AnyFunction function) {
  _entries.push_back({object, function, Live});
  ++_live;
}

bool Subscribers::Remove(void* object, AnyFunction function) {
  for (std::size_t i = _entries.size(); i-- > 0;) {
    Entry& entry = _entries[i];
    if (entry.RemovedBy != Live || entry.Object != object || entry.Function != function) continue;
    --_live;
    if (!IsRaising()) {
      _entries.erase(_entries.begin() + static_cast<std::ptrdiff_t>(i));
    } else {
      entry.RemovedBy = _raises + 1;
    }
    return true;
  }
  return false;
}

void Subscribers::Forget(void* object, AnyFunction function, bool subscribed) {
  if (subscribed) Remove(object, function);
  if (!IsRaising()) return;
  for (Entry& entry : _entries) {
    if (entry.RemovedBy != Live && entry.Object == object && entry.Function == function) entry.RemovedBy = Forgotten;
  }
}

void Subscribers::CleanUp() {
  if (_references == 0) {
    delete this;
  } else {
    std::erase_if(_entries, [](const Entry& entry) { return entry.RemovedBy != Live; });
  }
}

}  // namespace Framework::Events
