#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

int RandomCardsOf(const CollectionItemsPackDescription& pack, IUser& user) {
  const std::int64_t count = pack.RandomItemsCount->GetLong(user);
  if (!std::in_range<int>(count)) throw Framework::OverflowError();
  return static_cast<int>(count);
}

int GuaranteedCardsOf(const CollectionItemsPackDescription& pack) {
  int count = pack.GuaranteedUniqueItemsCount;
  for (const auto& [rarity, ofRarity] : pack.GuaranteedItemsCount) count += ofRarity;
  return count;
}

void TryResetPackBasket(CollectionItemsPackBasketData& basket) {
  std::int64_t left = 0;
  for (const auto& [rarity, tickets] : basket.Description.ItemsCountForRarity) left += tickets;
  for (const auto& [rarity, taken] : basket.CurrentBasketProgress) left -= taken.Value();
  if (left <= 0) basket.CurrentBasketProgress.Clear();
}

// The draws of one pack.
class PackOpening {
 public:
  PackOpening(IUser& user, const IAlbumsSelector& selector) : _user(user), _random(user.GetRandom("collection_items")) {
    for (const CollectionAlbumDescription& album : user.Metadata().CollectionAlbums) {
      if (!selector.IsSelected(album, user)) continue;
      for (const std::string& collection : album.Collections) {
        for (const std::string& card : user.GetCollection(collection).Description.Items)
          _pool.push_back(&user.GetCollectionItem(card));
      }
    }
  }

  std::vector<CollectionItemData*> Drawn;

  void GenerateUniqueItem() {
    std::vector<Candidate> candidates;
    const bool ownsAll =
        std::ranges::all_of(_pool, [](const CollectionItemData* card) { return card->Collected.Value() != 0; });
    for (CollectionItemData* card : _pool) {
      if (ownsAll || card->Collected.Value() == 0) candidates.push_back({card, card->Description.DrawWeight()});
    }
    const Candidate* chosen = _random.RandomElementByWeight(candidates);
    if (!chosen) throw Framework::InvalidOperationError("The selected albums have no card left for the pack");
    Take(chosen->Card);
  }

  void GenerateItemWithRarity(CollectionItemRarity rarity) {
    CollectionItemsRarityBasketData& basket = _user.GetCollectionItemsRarityBasket(static_cast<int>(rarity));
    TryResetRarityBasket(basket, rarity);

    std::vector<Candidate> candidates;
    for (CollectionItemData* card : _pool) {
      if (card->Description.Rarity != rarity) continue;
      const std::int64_t tickets = TicketsOf(*card);
      const std::int64_t left = tickets - basket.GetProgress(card->Description.Id());
      if (left > 0) candidates.push_back({card, left});
    }
    const Candidate* chosen = _random.RandomElementByWeight(candidates);
    if (!chosen)
      throw Framework::InvalidOperationError(
          fmt::format("Not found items with rarity {0}", Framework::EnumName(rarity)));
    basket.IncProgress(chosen->Card->Description.Id());
    Take(chosen->Card);
  }

  CollectionItemRarity GenerateRarity(CollectionItemsPackBasketData& basket) {
    struct RandomRarity {
      int Rarity;
      std::int64_t Weight;
    };
    auto& progress = basket.CurrentBasketProgress;
    TryResetPackBasket(basket);

    std::vector<RandomRarity> candidates;
    for (const auto& [rarity, tickets] : basket.Description.ItemsCountForRarity) {
      const IntData* taken = progress.TryGetValue(static_cast<int>(rarity));
      candidates.push_back({static_cast<int>(rarity), std::max(tickets - (taken ? taken->Value() : 0), 0)});
    }
    const RandomRarity* chosen = _random.RandomElementByWeight(candidates);
    if (!chosen)
      throw Framework::InvalidOperationError(fmt::format("The basket '{}' has no tickets", basket.Description.Id()));

    IntData& taken = progress.ContainsKey(chosen->Rarity) ? progress[chosen->Rarity] : progress.Add(chosen->Rarity);
    taken.SetValue(taken.Value() + 1);
    TryResetPackBasket(basket);
    return static_cast<CollectionItemRarity>(chosen->Rarity);
  }

 private:
  struct Candidate {
    CollectionItemData* Card;
    std::int64_t Weight;
  };

  std::int64_t TicketsOf(const CollectionItemData& card) const {
    const std::int64_t tickets = card.Description.CountAtBasket->GetLong(_user);
    // A state that counted further could not be stored.
    if (tickets > CollectionItemsRarityBasketData::MaxProgress) {
      throw Framework::ArgumentRangeError(fmt::format("The card '{}' has a count_at_basket above {}",
                                                      card.Description.Id(),
                                                      CollectionItemsRarityBasketData::MaxProgress));
    }
    return tickets;
  }

  void TryResetRarityBasket(CollectionItemsRarityBasketData& basket, CollectionItemRarity rarity) const {
    std::vector<const CollectionItemData*> cards;
    for (const CollectionItemData* card : _pool) {
      if (TicketsOf(*card) > 0 && card->Description.Rarity == rarity) cards.push_back(card);
    }
    std::int64_t left = 0;
    for (const CollectionItemData* card : cards) {
      left += TicketsOf(*card);
      left -= basket.GetProgress(card->Description.Id());
    }
    if (left <= 0) basket.Clear();
  }

  void Take(CollectionItemData* card) {
    Drawn.push_back(card);
    std::erase(_pool, card);
  }

  IUser& _user;
  RandomData& _random;
  std::vector<CollectionItemData*> _pool;  // a card is in it once for each collection that lists it
};

}  // namespace

void IAlbumsSelector::DeclareVariants(Variants<AlbumsSelectorPointer> variants) {
  variants.Add<RequirementAlbumsSelector>("requirement");
}

bool RequirementAlbumsSelector::IsSelected(const CollectionAlbumDescription& album, IUser& user) const {
  return album.Requirement->IsMet(user);
}

AwardResult CollectionItemsPackReward::Award(IUser& user) const {
  const CollectionItemsPackDescription& pack = user.Metadata().CollectionItemsPacks.Get(CollectionItemsPack);
  PackOpening opening(user, *AlbumsSelector);
  const int randomCards = RandomCardsOf(pack, user);

  for (int i = 0; i < pack.GuaranteedUniqueItemsCount; ++i) opening.GenerateUniqueItem();
  for (const auto& [rarity, count] : pack.GuaranteedItemsCount) {
    for (int i = 0; i < count; ++i) opening.GenerateItemWithRarity(rarity);
  }
  for (int i = 0; i < randomCards; ++i) {
    opening.GenerateItemWithRarity(opening.GenerateRarity(user.GetCollectionItemsPackBasket(pack.Basket)));
  }

  for (CollectionItemData* card : opening.Drawn) card->AddCopies(1);
  return std::make_unique<Result>(pack, std::move(opening.Drawn), randomCards + GuaranteedCardsOf(pack));
}

void CollectionItemsPackReward::DeclareFields(Fields<CollectionItemsPackReward> fields) {
  fields("collection_items_pack", &CollectionItemsPackReward::CollectionItemsPack);
  fields("albums_selector", &CollectionItemsPackReward::AlbumsSelector, RequirementAlbumsSelector::Instance());
}

int GetCardsInPack(IUser& user, std::string_view packId) {
  const CollectionItemsPackDescription& pack = user.Metadata().CollectionItemsPacks.Get(packId);
  return RandomCardsOf(pack, user) + GuaranteedCardsOf(pack);
}

}  // namespace Zendrik::Shared
