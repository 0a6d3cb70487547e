/*
 * Turns the player's card copies into numbers. GetLong reads the current counts from the user on
 * each call, while CollectInfluences lists the data that observers of the number should watch. The
 * structs themselves hold only an id, so the result depends on the user that is passed in.
 */
#include "Orvane.Local.Shared/Albums/AlbumAmounts.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t CollectionItemAmount::GetLong(IUser& user) const {
  return user.GetCollectionItem(Item).Collected.Value();
}

void CollectionItemAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCollectionItem(Item));
}

void CollectionItemAmount::DeclareFields(Fields<CollectionItemAmount> fields) {
  fields("item", &CollectionItemAmount::Item);
}

// The number of complete sets that the player has.
std::int64_t MinCollectionItemAmount::GetLong(IUser& user) const {
  std::int64_t fewestCopies = MaxLong;
  for (const std::string& card : user.GetCollection(Collection).Description.Items) {
    const std::int64_t copies = user.GetCollectionItem(card).Collected.Value();
    // The scarcest card limits the number of sets: copies of 3, 1 and 2 make 1 set, and a single
    // missing card makes it 0.
    fewestCopies = std::min(fewestCopies, copies);
  }
  return fewestCopies;
}

void MinCollectionItemAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCollection(Collection));
}

void MinCollectionItemAmount::DeclareFields(Fields<MinCollectionItemAmount> fields) {
  fields("collection", &MinCollectionItemAmount::Collection);
}

}  // namespace Zendrik::Shared
