#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Decides from which albums a pack takes its cards.
struct IAlbumsSelector;
using AlbumsSelectorPointer = std::shared_ptr<const IAlbumsSelector>;
struct IAlbumsSelector {
  virtual ~IAlbumsSelector() = default;

  virtual bool IsSelected(const CollectionAlbumDescription& album, IUser& user) const = 0;

  static void DeclareVariants(Variants<AlbumsSelectorPointer> variants);
};

// For example, the album of the current season is selected.
struct RequirementAlbumsSelector : Singleton<RequirementAlbumsSelector, IAlbumsSelector> {
  bool IsSelected(const CollectionAlbumDescription& album, IUser& user) const override;
};

// Gives the player a pack of cards: first cards that they don't have yet, then cards of guaranteed rarities, then
// random ones. No card is in the pack twice. If there aren't enough cards for the pack, this throws an
// InvalidOperationError, and the player gets nothing.
struct CollectionItemsPackReward : Reward {
  struct Result : IAwardResult {
    Result(const CollectionItemsPackDescription& pack, std::vector<CollectionItemData*> items, int cardsAmount)
        : Pack(pack), Items(std::make_shared<decltype(items)>(std::move(items))), CardsAmount(cardsAmount) {}

    const CollectionItemsPackDescription& Pack;
    // The cards in the order in which they were drawn. The player has them already. Copies of a result share this list,
    // so that the client can tell whether two results are about the same pack.
    std::shared_ptr<const std::vector<CollectionItemData*>> Items;
    int CardsAmount;
  };

  std::string CollectionItemsPack;
  AlbumsSelectorPointer AlbumsSelector;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionItemsPackReward> fields);
};

// For screens: if chance decides how many cards are in the pack, this is the least number.
int GetCardsInPack(IUser& user, std::string_view packId);

}  // namespace Zendrik::Shared
