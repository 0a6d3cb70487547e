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

// Why the player got a reward: they completed a collection, they completed an album, or duplicates were traded.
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

  // Claims the rewards of the collection and of the album, if the player has completed them with this card. The player
  // gets the rewards at once. A little later, TakeRewards returns them too, so that they can be shown.
  void Collect(const Shared::CollectionItemDescription& card);
  // Claims the rewards of all complete collections in this album. If the whole album is complete, claims its reward
  // too.
  Framework::Awaiter<> CollectAll(const Shared::CollectionAlbumDescription& album);
  // Turns the player's duplicates of cards into points, and then trades the points for the best lunch box that they can
  // buy. `action` is the id of the action that gives the points. Returns the prizes from the lunch box. Returns null if
  // the rules don't allow the action now, or if the points don't suffice for any lunch box.
  Shared::SharedAwardResult TradePoints(std::string_view action) const;
  // Returns the rewards that haven't been shown yet, and forgets them.
  std::vector<Collected> TakeRewards() { return std::exchange(_awardResults, {}); }

 private:
  Framework::Awaiter<> ClaimCollection(const Shared::CollectionDescription& collection);
  void CompleteAlbum(const Shared::CollectionAlbumDescription& album);
  // Carries out the action with this id, and returns what the player gets for it. Returns null if the rules don't allow
  // the action now.
  Shared::SharedAwardResult Make(std::string_view action) const;
  // Tells the character on the board that the player has got a reward. The character then raises RewardApplied.
  void ApplyToCharacter(const Shared::SharedAwardResult& result) const;

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  const Shared::CollectionsService& _collections;
  std::vector<Collected> _awardResults;
};

}  // namespace Zendrik::Game
