#pragma once

#include <string_view>
#include <unordered_map>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// If several collections have the same card, the first of them counts.
class CollectionsService {
 public:
  // The configuration must not be destroyed before Clear is called.
  void Load(const Metadata& metadata);
  void Clear();

  // Throws a KeyNotFoundError if no collection contains the card.
  const CollectionDescription& GetCollectionByItemId(std::string_view itemId) const;
  // Returns null if the card's collection belongs to no album.
  const CollectionAlbumDescription* TryGetAlbumByItemId(std::string_view itemId) const;

 private:
  std::unordered_map<std::string_view, const CollectionDescription*> _collections;
  std::unordered_map<std::string_view, const CollectionAlbumDescription*> _albums;
};

}  // namespace Zendrik::Shared
