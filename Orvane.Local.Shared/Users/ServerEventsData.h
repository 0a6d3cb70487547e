#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Reports that the server writes for a player over time, under running numbers. A push can remove any of them, so
// nobody keeps a reference to one.
template <class TEvent>
struct ServerEventsData : CompositeData {
  explicit ServerEventsData(Factory<TEvent, std::int64_t> build = {})
      : Events(*this, "events", MaxInt, {0, MaxLong}, build) {}

  LongData ServerIndex{*this, "server_index", 0, MaxLong};
  DictionaryData<std::int64_t, TEvent> Events;

  TEvent* TryGetEvent(std::int64_t index) const { return Events.TryGetValue(index); }
  auto begin() const { return Events.begin(); }
  auto end() const { return Events.end(); }
};

}  // namespace Zendrik::Shared
