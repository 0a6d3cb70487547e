#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"

namespace Zendrik::Shared {

void CollectionItemDescription::DeclareFields(Fields<CollectionItemDescription> fields) {
  using Self = CollectionItemDescription;
  fields("exchange_points", &Self::ExchangePoints, 0);
  fields("converter", &Self::Converter, "");
  fields("rarity", &Self::Rarity, CollectionItemRarity::Common);
  fields("buy_action", &Self::BuyAction, "empty");  // not used
  fields("convert_action", &Self::ConvertAction, "empty");
  fields("count_at_basket", &Self::CountAtBasket, 0);  // packs give the card this often before the others' turn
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

void CollectionItemsPackDescription::DeclareFields(Fields<CollectionItemsPackDescription> fields) {
  using Self = CollectionItemsPackDescription;
  fields("basket", &Self::Basket, "");
  fields("random_items_count", &Self::RandomItemsCount, 0);
  fields("guaranteed_unique_items_count", &Self::GuaranteedUniqueItemsCount, 0);
  fields("guaranteed_items_count", &Self::GuaranteedItemsCount, {});
}

}  // namespace Zendrik::Shared
