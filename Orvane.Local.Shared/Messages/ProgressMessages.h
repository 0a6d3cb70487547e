/*
 * Declares requests that report what the player has done or seen: cards, landscapes, events and
 * mails. Those that refer to the configuration take Metadata, and their constructors are defined
 * in ConfiguredMessages.cpp, so this header gets by with forward declarations. The others can be
 * created empty and carry plain ids.
 */
#pragma once

#include <span>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"

namespace Zendrik::Shared {

struct CollectionExchangeRequest : UserMessage {
  ReferenceData<CollectionsExchangerDescription> Exchanger;
  IntData Grade{*this, "grade", 0, MaxInt};                      // the index of the reward among the exchanger's grades
  ListData<StringData> Duplicates{*this, "duplicates", MaxInt};  // the ids of the cards given away

  explicit CollectionExchangeRequest(const Metadata& metadata);
  CollectionExchangeRequest(const Metadata& metadata, const CollectionsExchangerDescription& exchanger, int grade,
                            std::span<const std::string> duplicates);

  std::string_view Type() const override { return "collection_exchange_request"; }
};

// If there are more than MaxItems cards, the client sends several messages.
struct MarkCollectionItemsAsViewedRequest : UserMessage {
  // This is also the limit given to the list below. With 40 cards, the client needs three
  // messages, of 16, 16 and 8.
  static constexpr int MaxItems = 16;

  ListData<StringData> ViewedItemsIds{*this, "viewed_items_ids", MaxItems};

  MarkCollectionItemsAsViewedRequest() = default;
  explicit MarkCollectionItemsAsViewedRequest(std::span<const std::string> viewedItemsIds) {
    // Doesn't split the ids itself, so the caller must pass at most MaxItems at a time.
    for (const std::string& id : viewedItemsIds) ViewedItemsIds.Add().SetValue(id);
  }

  // Unlike the other names here, this one has no "_request" at the end. Both sides match on the
  // exact text, so it has to stay that way.
  std::string_view Type() const override { return "mark_collection_items_as_viewed"; }
};

// Tells the server that the player has seen a kind of landscape, such as "desert".
struct AddVisitedBiomeRequest : UserMessage {
  StringData Biome{*this, "biome"};

  AddVisitedBiomeRequest() = default;
  explicit AddVisitedBiomeRequest(std::string biome) { Biome.SetValue(std::move(biome)); }

  std::string_view Type() const override { return "add_visited_biome_request"; }
};

struct MarkSeenEventRequest : UserMessage {
  // Has no initializer, so it must be bound to the list of events in the constructor.
  ReferenceData<EventDescription> Event;

  explicit MarkSeenEventRequest(const Metadata& metadata);
  MarkSeenEventRequest(const Metadata& metadata, const EventDescription& event);

  std::string_view Type() const override { return "mark_seen_event_request"; }
};

struct CollectMailRequest : MessageWithTime {
  // Mail ids may be negative, so the range is as wide as that of MailData::ID.
  LongData MailId{*this, "mail_id", MinLong, MaxLong};

  CollectMailRequest() = default;
  CollectMailRequest(std::int64_t mailId, std::int64_t time) {
    MailId.SetValue(mailId);
    Time.SetValue(time);
  }

  std::string_view Type() const override { return "collect_mail_request"; }
};

// Carries no time, unlike CollectMailRequest, which takes the moment of collection from its
// caller.
struct ReadMailRequest : UserMessage {
  LongData MailId{*this, "mail_id", MinLong, MaxLong};

  ReadMailRequest() = default;
  explicit ReadMailRequest(std::int64_t mailId) { MailId.SetValue(mailId); }

  std::string_view Type() const override { return "read_mail_request"; }
};

}  // namespace Zendrik::Shared
