/*
 * Lets the player pay with copies of each card in a collection. Check compares the copies with the
 * amount, and Pay takes that many away and returns a record of it. Pay doesn't compare again, so
 * Check has to succeed first: AddCopies stops at 0, and a player with too few copies would pay
 * only in part.
 */
#include "Orvane.Local.Shared/Albums/CollectionPrice.h"

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void CollectionPrice::Result::DeclareFields(Fields<Result> fields) {
  fields("collection", &Result::Collection);
  fields("amount", &Result::Amount, 0);
}

PriceResult CollectionPrice::Check(IUser& user) const {
  const CollectionDescription& collection = user.GetCollection(Collection).Description;
  const std::int64_t requiredCopies = Amount->GetLong(user);
  for (const std::string& card : collection.Items) {
    const bool hasEnough = user.GetCollectionItem(card).Collected.Value() >= requiredCopies;
    // The first card that falls short decides. With an amount of 2, copies of 3, 1 and 5 fail at
    // the second card.
    if (!hasEnough) return std::make_unique<CheckLeft>(collection);
  }
  return {};  // the player can pay
}

PayResult CollectionPrice::Pay(IUser& user) const {
  const CollectionDescription& collection = user.GetCollection(Collection).Description;
  auto paid = std::make_unique<Result>();
  paid->Collection = Collection;
  paid->Amount = static_cast<std::int32_t>(Amount->GetLong(user));
  // Reuses the recorded amount, so that the result and the cards are based on the same number.
  const std::int64_t copies = paid->Amount;
  for (const std::string& card : collection.Items) user.GetCollectionItem(card).AddCopies(-copies);
  return paid;
}

void CollectionPrice::CollectInfluences(IUser& user, Influences& influences) const {
  // The outcome of Check depends on the amount as well as on the cards, so observers need both.
  Amount->CollectInfluences(user, influences);
  for (const std::string& card : user.GetCollection(Collection).Description.Items) {
    influences.push_back(&user.GetCollectionItem(card));
  }
}

void CollectionPrice::DeclareFields(Fields<CollectionPrice> fields) {
  fields("collection", &CollectionPrice::Collection);
  fields("amount", &CollectionPrice::Amount);
}

void CollectionItemPrice::Result::DeclareFields(Fields<Result> fields) {
  fields("item", &Result::Item);
  fields("amount", &Result::Amount, 0);
}

}  // namespace Zendrik::Shared
