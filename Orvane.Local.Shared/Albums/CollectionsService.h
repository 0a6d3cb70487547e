#pragma once

#include <string_view>
#include <unordered_map>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// Finds where a card belongs. Of several collections or albums that list it, the first counts.
class CollectionsService {
 public:
  // The configuration stays until Clear.
  void Load(const Metadata& metadata);
  void Clear();

  // A card that no collection lists throws a KeyNotFoundError.
  const CollectionDescription& GetCollectionByItemId(std::string_view itemId) const;
  const CollectionAlbumDescription* TryGetAlbumByItemId(std::string_view itemId) const;

 private:
  std::unordered_map<std::string_view, const CollectionDescription*> _collections;
  std::unordered_map<std::string_view, const CollectionAlbumDescription*> _albums;
};

}  // namespace Zendrik::Shared
