#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Shared {
struct CollectionAlbumDescription;
}

namespace Zendrik::Game {

// The album that packs fill now. The state doesn't hold it: the client works it out from the events.
class CollectionsData {
 public:
  // Also for the one that was active already.
  Framework::Event<const Shared::CollectionAlbumDescription*> OnActiveAlbumChanged;

  // Null for none.
  const Shared::CollectionAlbumDescription* TryGetActiveAlbum() const { return _activeAlbum; }
  void SetActiveAlbum(const Shared::CollectionAlbumDescription* album) {
    OnActiveAlbumChanged.Raise(_activeAlbum = album);
  }

 private:
  const Shared::CollectionAlbumDescription* _activeAlbum = nullptr;
};

}  // namespace Zendrik::Game
