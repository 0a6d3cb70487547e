#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Tells which albums a pack draws from.
struct IAlbumsSelector;
using AlbumsSelectorPointer = std::shared_ptr<const IAlbumsSelector>;
struct IAlbumsSelector {
  virtual ~IAlbumsSelector() = default;

  virtual bool IsSelected(const CollectionAlbumDescription& album, IUser& user) const = 0;

  static void DeclareVariants(Variants<AlbumsSelectorPointer> variants);
};

// Those whose own requirement is met.
struct RequirementAlbumsSelector : Singleton<RequirementAlbumsSelector, IAlbumsSelector> {
  bool IsSelected(const CollectionAlbumDescription& album, IUser& user) const override;
};

// Opens a pack: first the cards that the player lacks, then those of fixed rarities, then the random ones. No card is
// in it twice. When one of them can't be drawn, it throws and gives none.
struct CollectionItemsPackReward : Reward {
  struct Result : IAwardResult {
    Result(const CollectionItemsPackDescription& pack, std::vector<CollectionItemData*> items, int cardsAmount)
        : Pack(pack), Items(std::make_shared<decltype(items)>(std::move(items))), CardsAmount(cardsAmount) {}

    const CollectionItemsPackDescription& Pack;
    // In that order, and counted already. Copies share them, which tells them from another pack with the same cards.
    std::shared_ptr<const std::vector<CollectionItemData*>> Items;
    int CardsAmount;
  };

  std::string CollectionItemsPack;
  AlbumsSelectorPointer AlbumsSelector;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CollectionItemsPackReward> fields);
};

int GetCardsInPack(IUser& user, std::string_view packId);

}  // namespace Zendrik::Shared
