#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct CollectionClaimReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionDescription& collection) : Collection(collection) {}

    const CollectionDescription& Collection;
  };

  std::string Collection;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionClaimReward> fields);
};

// Gives copies of one card.
struct CollectionItemReward : Reward {
  struct Result : IAwardResult {
    Result(const CollectionItemDescription& item, std::int64_t collected) : Item(item), Collected(collected) {}

    const CollectionItemDescription& Item;
    std::int64_t Collected;  // the copies given
  };

  std::string CollectionItem;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionItemReward> fields);
};

// Draws different cards from those of the collections whose requirement is met.
struct CollectionItemsReward : Reward {
  struct Drawn {
    const CollectionItemDescription* Item;
    std::int64_t Copies;
  };
  struct Result : IAwardResult {
    explicit Result(std::vector<Drawn> items) : Items(std::move(items)) {}

    std::vector<Drawn> Items;
  };

  std::string Random;
  std::vector<std::string> Collections;
  AmountPointer Amount;      // of cards
  AmountPointer Multiplier;  // the copies of each, evaluated for each

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionItemsReward> fields);
};

// Takes copies of every card of a collection, as far as there are any.
struct DiscardCollectionItemsReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionDescription& collection) : Collection(collection) {}

    const CollectionDescription& Collection;
  };

  std::string Collection;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<DiscardCollectionItemsReward> fields);
};

// Converts every duplicate in an album.
struct ConvertAlbumDuplicatesReward : Reward {
  struct Result : ListAwardResult {};

  std::string Album;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ConvertAlbumDuplicatesReward> fields);
};

// Converts one duplicate of a card, if it has one.
struct ConvertCollectionItemDuplicateReward : Reward {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;
  };

  std::string Item;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ConvertCollectionItemDuplicateReward> fields);
};

// Takes all its cards, and makes the rewards of its collections claimable again.
struct ResetAlbumReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionAlbumDescription& album) : Album(album) {}

    const CollectionAlbumDescription& Album;
  };

  std::string Album;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetAlbumReward> fields);
};

// Takes all its cards. A reward that was claimed stays so.
struct ResetCollectionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionDescription& collection) : Collection(collection) {}

    const CollectionDescription& Collection;
  };

  std::string Collection;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetCollectionReward> fields);
};

}  // namespace Zendrik::Shared
