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

enum class CollectableRewardType { Collection, Album, Trade };

// Claims whatever a new card completes, and keeps the results for the screens that follow the opening of a pack.
class CollectionsCollectService : public Engine::Service {
 public:
  struct Collected {
    Shared::SharedAwardResult AwardResult;
    CollectableRewardType Type;
    std::string Title;  // a term; empty for a trade
  };

  CollectionsCollectService(Shared::IUser& user, PathSceneProvider& scene, Shared::CollectionsService& collections)
      : _user(user), _scene(scene), _collections(collections) {}

  // A collection's result comes once its look is loaded, so perhaps after the album's.
  void Collect(const Shared::CollectionItemDescription& card);
  // The same for every collection of the album.
  Framework::Awaiter<> CollectAll(const Shared::CollectionAlbumDescription& album);
  // Makes the action, and then trades the exchange points for the best grade that they buy. Null when either is
  // refused.
  Shared::SharedAwardResult TradePoints(std::string_view action) const;
  std::vector<Collected> TakeRewards() { return std::exchange(_awardResults, {}); }

 private:
  Framework::Awaiter<> ClaimCollection(const Shared::CollectionDescription& collection);
  void CompleteAlbum(const Shared::CollectionAlbumDescription& album);
  // Null when refused.
  Shared::SharedAwardResult Make(std::string_view action) const;
  void ApplyToCharacter(const Shared::SharedAwardResult& result) const;

  Shared::IUser& _user;
  PathSceneProvider& _scene;
  const Shared::CollectionsService& _collections;
  std::vector<Collected> _awardResults;
};

}  // namespace Zendrik::Game
