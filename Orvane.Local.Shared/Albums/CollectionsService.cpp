/*
 * Answers which collection and which album a card belongs to, from two indexes that Load builds in
 * advance. Keys are views of the configuration's own strings and values point into it, so nothing
 * is copied.
 */
#include "Orvane.Local.Shared/Albums/CollectionsService.h"

#include <fmt/format.h>

#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

namespace Zendrik::Shared {

// Remembers for each card to which collection and album it belongs.
void CollectionsService::Load(const Metadata& metadata) {
  // try_emplace keeps an entry that exists, so without this a second Load would keep pointers into
  // the previous configuration.
  Clear();
  for (const CollectionDescription& collection : metadata.Collections) {
    for (const std::string& card : collection.Items) _collections.try_emplace(card, &collection);
  }
  // Here the order of the albums decides, independently of the first index.
  for (const CollectionAlbumDescription& album : metadata.CollectionAlbums) {
    for (const std::string& collection : album.Collections) {
      for (const std::string& card : metadata.Collections.Get(collection).Items) _albums.try_emplace(card, &album);
    }
  }
}

void CollectionsService::Clear() {
  _collections.clear();
  _albums.clear();
}

const CollectionDescription& CollectionsService::GetCollectionByItemId(std::string_view itemId) const {
  const auto found = _collections.find(itemId);
  if (found == _collections.end()) {
    throw Framework::KeyNotFoundError(fmt::format("No collection has the card '{}'", itemId));
  }
  return *found->second;
}

// Also null for a card that is in no collection at all, where GetCollectionByItemId throws.
const CollectionAlbumDescription* CollectionsService::TryGetAlbumByItemId(std::string_view itemId) const {
  const auto found = _albums.find(itemId);
  return found == _albums.end() ? nullptr : found->second;
}

}  // namespace Zendrik::Shared
