#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"

namespace Zendrik::Shared {

// A collection item is a card of an album. Packs draw the cards of a rarity like tickets from a basket, which is filled
// again once it is empty.
void CollectionItemDescription::DeclareFields(Fields<CollectionItemDescription> fields) {
  using Self = CollectionItemDescription;
  fields("exchange_points", &Self::ExchangePoints, 0);
  fields("converter", &Self::Converter, "");  // the id of what turns duplicates into a reward
  fields("rarity", &Self::Rarity, CollectionItemRarity::Common);
  fields("buy_action", &Self::BuyAction, "empty");          // not used
  fields("convert_action", &Self::ConvertAction, "empty");  // despite its name, made for each card from a pack
  fields("count_at_basket", &Self::CountAtBasket, 0);       // how many tickets the card has in the basket
}

void CollectionDescription::DeclareFields(Fields<CollectionDescription> fields) {
  fields("items", &CollectionDescription::Items);
  fields("claim_action", &CollectionDescription::ClaimAction, "");
  fields("requirement", &CollectionDescription::Requirement, Requirement::True());
}

void CollectionAlbumDescription::DeclareFields(Fields<CollectionAlbumDescription> fields) {
  fields("collections", &CollectionAlbumDescription::Collections);
  fields("complete_action", &CollectionAlbumDescription::CompleteAction, "");
  fields("requirement", &CollectionAlbumDescription::Requirement, Requirement::True());
}

void CollectionItemsBasketDescription::DeclareFields(Fields<CollectionItemsBasketDescription> fields) {
  fields("items_count_for_rarity", &CollectionItemsBasketDescription::ItemsCountForRarity);
}

// A pack contains some random cards of the albums, and some guaranteed ones.
void CollectionItemsPackDescription::DeclareFields(Fields<CollectionItemsPackDescription> fields) {
  using Self = CollectionItemsPackDescription;
  fields("basket", &Self::Basket, "");  // the id of a list that says how many of the random cards are rare
  fields("random_items_count", &Self::RandomItemsCount, 0);
  fields("guaranteed_unique_items_count", &Self::GuaranteedUniqueItemsCount, 0);  // cards that the player doesn't have
  fields("guaranteed_items_count", &Self::GuaranteedItemsCount, {});              // for each rarity: {"Epic": 1}
}

}  // namespace Zendrik::Shared
