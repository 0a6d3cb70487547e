#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Engine/Scopes/Service.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
class CollectionsService;
}

namespace Zendrik::Game {

struct PathSceneProvider;

// Why the player got a reward.
enum class CollectableRewardType { Collection, Album, Trade };

// Claims the rewards of the collections and albums that the player completes with a new card. The player gets these
// rewards at once, but sees them only after all packs have been opened. Until then, this class remembers them, and
// TakeRewards returns them.
class CollectionsCollectService : public Engine::Service {
 public:
  struct Collected {
    Shared::SharedAwardResult AwardResult;
    CollectableRewardType Type;
    std::string Title;  // the key of a text, such as the collection's name; may be empty
  };

  CollectionsCollectService(Shared::IUser& user, PathSceneProvider& scene, Shared::CollectionsService& collections)
      : _user(user), _scene(scene), _collections(collections) {}

  // Claims the rewards of the card's collection and of its album, if they are complete now.
  void Collect(const Shared::CollectionItemDescription& card);
  // Claims the rewards of all complete collections in this album, and of the album itself if it is complete.
  Framework::Awaiter<> CollectAll(const Shared::CollectionAlbumDescription& album);
  // Carries out the action with this id. Then trades the player's points for the best lunch box that they can buy, and
  // returns what is in it. Returns null if the action isn't allowed now, or if the points don't suffice for any lunch
  // box.
  Shared::SharedAwardResult TradePoints(std::string_view action) const;
  std::vector<Collected> TakeRewards() { return std::exchange(_awardResults, {}); }

 private:
  Framework::Awaiter<> ClaimCollection(const Shared::CollectionDescription& collection);
  void CompleteAlbum(const Shared::CollectionAlbumDescription& album);
  Shared::SharedAwardResult Make(std::string_view action) const;
  void TellCharacterOnBoard(const Shared::SharedAwardResult& result) const;

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  const Shared::CollectionsService& _collections;
  std::vector<Collected> _awardResults;
};

}  // namespace Zendrik::Game
