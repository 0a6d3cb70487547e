// The constructors of messages that name something from the configuration, such as an offer. On the wire, the offer is
// named by its index in the configuration. So these messages can only be written and read with the configuration.

#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"

namespace Zendrik::Shared {

// Exchanger has no initializer in the header, so this constructor has to bind it to the list of
// exchangers. It leaves the choice itself open, which is the empty form that MakeMessage needs.
CollectionExchangeRequest::CollectionExchangeRequest(const Metadata& metadata)
    : Exchanger(*this, "exchanger", metadata.CollectionsExchangers.Enum()) {}

CollectionExchangeRequest::CollectionExchangeRequest(const Metadata& metadata,
                                                     const CollectionsExchangerDescription& exchanger, int grade,
                                                     std::span<const std::string> duplicates)
    : CollectionExchangeRequest(metadata) {
  // The delegated constructor has already bound Exchanger to its list, so a value can now be set.
  // It should be an exchanger from this same metadata, as its index there is what travels.
  Exchanger.SetValue(&exchanger);
  Grade.SetValue(grade);
  // Each id gets its own entry, in the order given and without merging: {"a", "a", "b"} gives
  // three entries. An empty span leaves the list empty.
  for (const std::string& id : duplicates) Duplicates.Add().SetValue(id);
}

MarkSeenEventRequest::MarkSeenEventRequest(const Metadata& metadata) : Event(*this, "event", metadata.Events.Enum()) {}

MarkSeenEventRequest::MarkSeenEventRequest(const Metadata& metadata, const EventDescription& event)
    : MarkSeenEventRequest(metadata) {
  // The event is passed as a reference, so this form can't be called without one; an unset event
  // is only possible through the constructor above.
  Event.SetValue(&event);
}

RaidDataRequest::RaidDataRequest(const Metadata& metadata) : Raid(*this, "raid", metadata.Raids.Enum()) {}

RaidDataRequest::RaidDataRequest(const Metadata& metadata, const RaidDescription& raid, std::int64_t playerId)
    : RaidDataRequest(metadata) {
  Raid.SetValue(&raid);
  PlayerId.SetValue(playerId);
}

IntentPurchaseRequest::IntentPurchaseRequest(const Metadata& metadata)
    : Offer(*this, "offer", metadata.Offers.Enum()) {}

// Adds what the empty form lacks: the offer, the store and the time, which comes from the caller
// rather than from a clock read here.
IntentPurchaseRequest::IntentPurchaseRequest(const Metadata& metadata, const OfferDescription& offer,
                                             const StoreInfo& store, std::int64_t time)
    : IntentPurchaseRequest(metadata) {
  Offer.SetValue(&offer);
  Store.SetValue(&store);
  Time.SetValue(time);
}

IntentFreeProductPurchaseRequest::IntentFreeProductPurchaseRequest(const Metadata& metadata)
    : Offer(*this, "offer", metadata.Offers.Enum()) {}

// Takes the same values as IntentPurchaseRequest, but it is a separate type, so a change to one
// has to be repeated in the other if both should keep carrying the same data.
IntentFreeProductPurchaseRequest::IntentFreeProductPurchaseRequest(const Metadata& metadata,
                                                                   const OfferDescription& offer,
                                                                   const StoreInfo& store, std::int64_t time)
    : IntentFreeProductPurchaseRequest(metadata) {
  Offer.SetValue(&offer);
  Store.SetValue(&store);
  Time.SetValue(time);
}

// Builder and Building are bound to two different lists, so equal indexes in them name unrelated
// things.
CheatsFullBuildToRequest::CheatsFullBuildToRequest(const Metadata& metadata)
    : Builder(*this, "builder", metadata.Builders.Enum()), Building(*this, "building", metadata.Buildings.Enum()) {}

// Only Counter needs the configuration. Amount is set up by its initializer in the header, and the
// caller fills in both afterwards.
CheatsSetCounterRequest::CheatsSetCounterRequest(const Metadata& metadata)
    : Counter(*this, "counter", metadata.Counters.Enum()) {}

}  // namespace Zendrik::Shared
