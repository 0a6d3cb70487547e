#include "Zendrik.Scripts/Features/Albums/CollectionsCollectService.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {
const Services<CollectionsCollectService> services;
}  // namespace

// Called for each card that comes out of a pack.
void CollectionsCollectService::Collect(const Shared::CollectionItemDescription& card) {
  // If the collection is complete now, the player gets its reward at once. Forget doesn't wait until ClaimCollection
  // has also loaded the collection's name, which is shown later.
  Framework::Forget(ClaimCollection(_collections.GetCollectionByItemId(card.Id())));

  if (const auto* album = _collections.TryGetAlbumByItemId(card.Id())) CompleteAlbum(*album);

  // The configuration can give a card an action of its own, which is tried whenever a pack contains the card. At
  // present, all cards name an action that is never allowed.
  Make(card.ConvertAction);
}

Awaiter<> CollectionsCollectService::CollectAll(const Shared::CollectionAlbumDescription& album) {
  for (const std::string& id : album.Collections) co_await ClaimCollection(_user.Metadata().Collections.Get(id));
  CompleteAlbum(album);
}

// If the collection isn't complete, its ClaimAction isn't allowed, and nothing happens.
Awaiter<> CollectionsCollectService::ClaimCollection(const Shared::CollectionDescription& collection) {
  const Shared::SharedAwardResult result = Make(collection.ClaimAction);
  if (!result) co_return;

  const auto look =
      co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionViewDescription>(collection.Id());
  _awardResults.push_back({result, CollectableRewardType::Collection, look->Title});
  ViewDescriptionManager::Release(look);
  TellCharacterOnBoard(result);  // the board reacts to what the player has got
}

// If the album isn't complete, its CompleteAction isn't allowed, and nothing happens.
void CollectionsCollectService::CompleteAlbum(const Shared::CollectionAlbumDescription& album) {
  const Shared::SharedAwardResult result = Make(album.CompleteAction);
  if (!result) return;
  _awardResults.push_back({result, CollectableRewardType::Album, "congratulation_title"});
  TellCharacterOnBoard(result);  // the board reacts to what the player has got

  // The player no longer needs the duplicates of a complete album. This action turns them into points, and TradePoints
  // then pays with the points for a lunch box, which is a box of prizes.
  constexpr std::string_view turnDuplicatesIntoPoints = "auto_trade_lunch_box_point_by_collect";
  if (auto lunchBox = TradePoints(turnDuplicatesIntoPoints)) {
    _awardResults.push_back({std::move(lunchBox), CollectableRewardType::Trade, ""});
  }
}

Shared::SharedAwardResult CollectionsCollectService::TradePoints(std::string_view action) const {
  if (!Make(action)) return nullptr;  // it isn't allowed now

  // The lunch boxes are sorted by their price, so the last one that the player can pay is the best.
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  const int count = static_cast<int>(exchanger.Grades.size());
  for (int grade = count - 1; grade >= 0; --grade) {
    Shared::AwardResult traded = exchanger.Exchange(_user, grade, /*duplicates=*/{});  // only the points are traded
    if (traded) return traded;
  }
  return nullptr;  // the points don't suffice for any lunch box
}

Shared::SharedAwardResult CollectionsCollectService::Make(std::string_view action) const {
  Shared::IMakeResult made = _user.Metadata().Actions.Get(action).Make(_user);
  return made.IsRight() ? std::move(made.AsRight().AwardResult) : nullptr;
}

// For each part of the reward, the character raises the event RewardApplied, to which other parts of the board react.
void CollectionsCollectService::TellCharacterOnBoard(const Shared::SharedAwardResult& result) const {
  const PathSceneRoot* const scene = _scene.Root();
  if (!scene) return;  // the player isn't on the board
  Shared::ForEach<Shared::IAwardResult>(*result, [&](const Shared::IAwardResult& part) {
    // The character may keep this pointer to one part of the result, which then keeps the whole result.
    const Shared::SharedAwardResult sharedPart(result, &part);
    scene->Character->ApplyReward(sharedPart, RewardSource::Collections);
  });
}

}  // namespace Zendrik::Game
