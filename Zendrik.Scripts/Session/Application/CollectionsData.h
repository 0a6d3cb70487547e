#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Shared {
struct CollectionAlbumDescription;
}

namespace Zendrik::Game {

// Knows which album is filled by the packs of cards that the player gets now. This isn't part of the player's state:
// the client finds it out from the live events.
class CollectionsData {
 public:
  // Raised whenever SetActiveAlbum is called, even if new cards go to the same album as before.
  Framework::Event<const Shared::CollectionAlbumDescription*> OnActiveAlbumChanged;

  // Returns the album to which new cards go, or null if there is none.
  const Shared::CollectionAlbumDescription* TryGetActiveAlbum() const { return _activeAlbum; }
  void SetActiveAlbum(const Shared::CollectionAlbumDescription* album) {
    OnActiveAlbumChanged.Raise(_activeAlbum = album);
  }

 private:
  const Shared::CollectionAlbumDescription* _activeAlbum = nullptr;
};

}  // namespace Zendrik::Game
