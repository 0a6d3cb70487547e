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

std::int64_t MinCollectionItemAmount::GetLong(IUser& user) const {
  std::int64_t least = MaxLong;
  for (const std::string& item : user.GetCollection(Collection).Description.Items) {
    least = std::min<std::int64_t>(least, user.GetCollectionItem(item).Collected.Value());
  }
  return least;
}

void MinCollectionItemAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCollection(Collection));
}

void MinCollectionItemAmount::DeclareFields(Fields<MinCollectionItemAmount> fields) {
  fields("collection", &MinCollectionItemAmount::Collection);
}

}  // namespace Zendrik::Shared
