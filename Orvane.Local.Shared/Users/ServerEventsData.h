#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Numbered reports that the server writes for a player, such as one for each raid that they have suffered.
//
// The server may remove a report at any time, so don't keep a reference to one.
template <class TEvent>
struct ServerEventsData : CompositeData {
  explicit ServerEventsData(Factory<TEvent, std::int64_t> build = {})
      : Events(*this, "events", MaxInt, {0, MaxLong}, build) {}

  LongData ServerIndex{*this, "server_index", 0, MaxLong};  // the number of the next report
  DictionaryData<std::int64_t, TEvent> Events;              // by their numbers

  TEvent* TryGetEvent(std::int64_t index) const { return Events.TryGetValue(index); }
  auto begin() const { return Events.begin(); }
  auto end() const { return Events.end(); }
};

}  // namespace Zendrik::Shared
