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
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

int ToNumberOfCards(std::int64_t count) {
  if (!std::in_range<int>(count)) throw Framework::OverflowError();
  return static_cast<int>(count);
}

int GuaranteedCardsOf(const CollectionItemsPackDescription& pack) {
  int count = pack.GuaranteedUniqueItemsCount;
  for (const auto& [rarity, cardsOfRarity] : pack.GuaranteedItemsCount) count += cardsOfRarity;
  return count;
}

// A basket has some tickets for each rarity, and each random card takes one out.
void TryResetPackBasket(CollectionItemsPackBasketData& basket) {
  std::int64_t ticketsLeft = 0;
  for (const auto& [rarity, tickets] : basket.Description.ItemsCountForRarity) ticketsLeft += tickets;
  for (const auto& [rarity, taken] : basket.CurrentBasketProgress) ticketsLeft -= taken.Value();
  if (ticketsLeft <= 0) basket.CurrentBasketProgress.Clear();
}

class PackOpening {
 public:
  PackOpening(IUser& user, const IAlbumsSelector& selector) : _user(user), _random(user.GetRandom("collection_items")) {
    for (const CollectionAlbumDescription& album : user.Metadata().CollectionAlbums) {
      if (selector.IsSelected(album, user)) AddToPool(album);
    }
  }

  std::vector<CollectionItemData*> Drawn;

  // Draws a card that the player doesn't have yet, if there is one.
  void GenerateUniqueItem() {
    const auto isMissing = [](const CollectionItemData* card) { return card->Collected.Value() == 0; };
    const bool hasAll = std::ranges::none_of(_pool, isMissing);

    std::vector<Candidate> candidates;
    for (CollectionItemData* card : _pool) {
      if (hasAll || isMissing(card)) candidates.push_back({.Card = card, .Weight = card->Description.DrawWeight()});
    }
    const Candidate* const drawn = _random.RandomElementByWeight(candidates);
    if (!drawn) throw Framework::InvalidOperationError("The selected albums have no card left for the pack");
    Take(drawn->Card);
  }

  // Each card has some tickets, and uses one up whenever this draws it. This way, the cards take turns.
  void GenerateItemWithRarity(CollectionItemRarity rarity) {
    CollectionItemsRarityBasketData& basket = _user.GetCollectionItemsRarityBasket(static_cast<int>(rarity));
    TryResetRarityBasket(basket, rarity);

    std::vector<Candidate> candidates;
    for (CollectionItemData* card : _pool) {
      if (card->Description.Rarity != rarity) continue;
      const std::int64_t tickets = InitialTicketsOf(*card);
      const std::int64_t ticketsLeft = tickets - basket.GetProgress(card->Description.Id());
      if (ticketsLeft > 0) candidates.push_back({.Card = card, .Weight = ticketsLeft});
    }
    const Candidate* const drawn = _random.RandomElementByWeight(candidates);
    if (!drawn) {
      throw Framework::InvalidOperationError(
          fmt::format("Not found items with rarity {0}", Framework::EnumName(rarity)));
    }
    basket.IncProgress(drawn->Card->Description.Id());  // takes one of the card's tickets
    Take(drawn->Card);
  }

  // The basket has some tickets for each rarity, and this draws one.
  CollectionItemRarity GenerateRarity(CollectionItemsPackBasketData& basket) {
    // The basket is usually filled again below. But an update of the game may have reduced its tickets since.
    TryResetPackBasket(basket);

    auto& takenTickets = basket.CurrentBasketProgress;
    std::vector<RandomRarity> candidates;
    for (const auto& [rarity, tickets] : basket.Description.ItemsCountForRarity) {
      const int key = static_cast<int>(rarity);
      const IntData* const taken = takenTickets.TryGetValue(key);
      const int ticketsLeft = taken ? tickets - taken->Value() : tickets;
      candidates.push_back({.Rarity = key, .Weight = std::max(ticketsLeft, 0)});
    }
    const RandomRarity* const drawn = _random.RandomElementByWeight(candidates);
    if (!drawn) {
      throw Framework::InvalidOperationError(fmt::format("The basket '{}' has no tickets", basket.Description.Id()));
    }

    const int rarity = drawn->Rarity;
    IntData& taken = takenTickets.ContainsKey(rarity) ? takenTickets[rarity] : takenTickets.Add(rarity);
    taken.SetValue(taken.Value() + 1);
    TryResetPackBasket(basket);  // that may have been the last ticket
    return static_cast<CollectionItemRarity>(rarity);
  }

 private:
  struct Candidate {
    CollectionItemData* Card;
    std::int64_t Weight;
  };
  struct RandomRarity {
    int Rarity;
    std::int64_t Weight;
  };

  // The pool holds the cards that the pack can contain.
  void AddToPool(const CollectionAlbumDescription& album) {
    for (const std::string& collection : album.Collections) {
      for (const std::string& card : _user.GetCollection(collection).Description.Items) {
        _pool.push_back(&_user.GetCollectionItem(card));
      }
    }
  }

  // Each card has some tickets, and uses one up whenever it is drawn. Used ones count here, too.
  std::int64_t InitialTicketsOf(const CollectionItemData& card) const {
    const std::int64_t tickets = card.Description.CountAtBasket->GetLong(_user);
    // The player's state can't count more used tickets than this.
    if (tickets > CollectionItemsRarityBasketData::MaxProgress) {
      throw Framework::ArgumentRangeError(fmt::format("The card '{}' has a count_at_basket above {}",
                                                      card.Description.Id(),
                                                      CollectionItemsRarityBasketData::MaxProgress));
    }
    return tickets;
  }

  // Each card has some tickets, and uses one up whenever it is drawn. If no card that the pack can contain has any
  // left, all cards of this rarity get theirs back.
  void TryResetRarityBasket(CollectionItemsRarityBasketData& basket, CollectionItemRarity rarity) const {
    std::vector<const CollectionItemData*> cards;
    for (const CollectionItemData* card : _pool) {
      if (InitialTicketsOf(*card) > 0 && card->Description.Rarity == rarity) cards.push_back(card);
    }

    std::int64_t ticketsLeft = 0;
    for (const CollectionItemData* card : cards) {
      ticketsLeft += InitialTicketsOf(*card);
      ticketsLeft -= basket.GetProgress(card->Description.Id());  // those that are used up
    }
    if (ticketsLeft <= 0) basket.Clear();
  }

  // The card leaves the pool, so that the pack doesn't contain it twice.
  void Take(CollectionItemData* card) {
    Drawn.push_back(card);
    std::erase(_pool, card);
  }

  IUser& _user;
  RandomData& _random;
  std::vector<CollectionItemData*> _pool;  // a card that belongs to several collections is in it several times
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
  const int randomCards = ToNumberOfCards(pack.RandomItemsCount->GetLong(user));  // those with a random rarity

  for (int i = 0; i < pack.GuaranteedUniqueItemsCount; ++i) opening.GenerateUniqueItem();
  for (const auto& [rarity, count] : pack.GuaranteedItemsCount) {
    for (int i = 0; i < count; ++i) opening.GenerateItemWithRarity(rarity);
  }
  for (int i = 0; i < randomCards; ++i) {
    const CollectionItemRarity rarity = opening.GenerateRarity(user.GetCollectionItemsPackBasket(pack.Basket));
    opening.GenerateItemWithRarity(rarity);
  }

  // Only now, so that the player gets none of the cards if a draw fails.
  for (CollectionItemData* card : opening.Drawn) card->AddCopies(1);
  const int cardsInPack = randomCards + GuaranteedCardsOf(pack);  // as many as were drawn
  return std::make_unique<Result>(pack, std::move(opening.Drawn), cardsInPack);
}

void CollectionItemsPackReward::DeclareFields(Fields<CollectionItemsPackReward> fields) {
  fields("collection_items_pack", &CollectionItemsPackReward::CollectionItemsPack);
  fields("albums_selector", &CollectionItemsPackReward::AlbumsSelector, RequirementAlbumsSelector::Instance());
}

int GetCardsInPack(IUser& user, std::string_view packId) {
  const CollectionItemsPackDescription& pack = user.Metadata().CollectionItemsPacks.Get(packId);
  return ToNumberOfCards(AmountToShow(*pack.RandomItemsCount, user)) + GuaranteedCardsOf(pack);
}

}  // namespace Zendrik::Shared
