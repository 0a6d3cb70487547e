#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Shared {
struct CollectionAlbumDescription;
}

namespace Zendrik::Game {

// Knows which album is filled by the cards that the player gets now. The client finds this out from the live events.
class CollectionsData {
 public:
  // Raised whenever SetActiveAlbum is called, even if new cards go to the same album as before.
  Framework::Event<const Shared::CollectionAlbumDescription*> OnActiveAlbumChanged;

  const Shared::CollectionAlbumDescription* TryGetActiveAlbum() const { return _activeAlbum; }
  void SetActiveAlbum(const Shared::CollectionAlbumDescription* album) {
    OnActiveAlbumChanged.Raise(_activeAlbum = album);
  }

 private:
  const Shared::CollectionAlbumDescription* _activeAlbum = nullptr;
};

}  // namespace Zendrik::Game
