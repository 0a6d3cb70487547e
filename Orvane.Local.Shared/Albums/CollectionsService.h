#pragma once

#include <string_view>
#include <unordered_map>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// Finds the collection and the album of a card. If several collections have the card, the first of them counts.
class CollectionsService {
 public:
  // Reads from the configuration to which collection and album each card belongs. The configuration must not be
  // destroyed before Clear is called.
  void Load(const Metadata& metadata);
  void Clear();

  // Returns the collection that contains the card. Throws a KeyNotFoundError if there is none.
  const CollectionDescription& GetCollectionByItemId(std::string_view itemId) const;
  // Returns the album that contains the card, or null if the card's collection belongs to no album.
  const CollectionAlbumDescription* TryGetAlbumByItemId(std::string_view itemId) const;

 private:
  std::unordered_map<std::string_view, const CollectionDescription*> _collections;
  std::unordered_map<std::string_view, const CollectionAlbumDescription*> _albums;
};

}  // namespace Zendrik::Shared
