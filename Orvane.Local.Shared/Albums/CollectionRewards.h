#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Marks the prize of a collection as claimed, so that the player gets it only once.
struct CollectionClaimReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionDescription& collection) : Collection(collection) {}

    const CollectionDescription& Collection;
  };

  std::string Collection;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionClaimReward> fields);
};

// Gives the player some copies of one card: {"collection_item": ["camp_1", 4]}.
struct CollectionItemReward : Reward {
  struct Result : IAwardResult {
    Result(const CollectionItemDescription& item, std::int64_t collected) : Item(item), Collected(collected) {}

    const CollectionItemDescription& Item;
    std::int64_t Collected;  // how many copies the player has got
  };

  std::string CollectionItem;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionItemReward> fields);
};

// Gives random cards, as chests do: those of the `Collections` whose requirement is met. No card is drawn twice.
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
  AmountPointer Amount;      // how many different cards the player gets
  AmountPointer Multiplier;  // how many copies of each; worked out again for each card

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionItemsReward> fields);
};

// Takes Amount copies of each card of a collection away from the player, or as many as they have.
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

// Duplicates become points, or whatever else the cards' converters give for them.
struct ConvertAlbumDuplicatesReward : Reward {
  struct Result : ListAwardResult {};

  std::string Album;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ConvertAlbumDuplicatesReward> fields);
};

// Success is false if the player has no duplicate of the card.
struct ConvertCollectionItemDuplicateReward : Reward {
  struct Result : NestedAwardResult {
    Result(bool success, AwardResult inner) : NestedAwardResult(std::move(inner)), Success(success) {}

    bool Success;
  };

  std::string Item;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ConvertCollectionItemDuplicateReward> fields);
};

// For a new season: takes all cards of the album away, and lets the player win its prizes again.
struct ResetAlbumReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CollectionAlbumDescription& album) : Album(album) {}

    const CollectionAlbumDescription& Album;
  };

  std::string Album;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ResetAlbumReward> fields);
};

// Takes all cards of a collection away. If its prize has been claimed, the player can't win it again.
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
