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

void CollectionsCollectService::Collect(const Shared::CollectionItemDescription& card) {
  Framework::Forget(ClaimCollection(_collections.GetCollectionByItemId(card.Id())));
  if (const auto* album = _collections.TryGetAlbumByItemId(card.Id())) CompleteAlbum(*album);
  Make(card.ConvertAction);
}

Awaiter<> CollectionsCollectService::CollectAll(const Shared::CollectionAlbumDescription& album) {
  for (const std::string& id : album.Collections) co_await ClaimCollection(_user.Metadata().Collections.Get(id));
  CompleteAlbum(album);
}

Awaiter<> CollectionsCollectService::ClaimCollection(const Shared::CollectionDescription& collection) {
  const Shared::SharedAwardResult result = Make(collection.ClaimAction);
  if (!result) co_return;
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection.Id());
  _awardResults.push_back({result, CollectableRewardType::Collection, look ? look->Title : ""});
  ViewDescriptionManager::Release(look);
  ApplyToCharacter(result);
}

void CollectionsCollectService::CompleteAlbum(const Shared::CollectionAlbumDescription& album) {
  const Shared::SharedAwardResult result = Make(album.CompleteAction);
  if (!result) return;
  _awardResults.push_back({result, CollectableRewardType::Album, "congratulation_title"});
  ApplyToCharacter(result);
  if (auto traded = TradePoints("auto_trade_lunch_box_point_by_collect")) {
    _awardResults.push_back({std::move(traded), CollectableRewardType::Trade, ""});
  }
}

Shared::SharedAwardResult CollectionsCollectService::TradePoints(std::string_view action) const {
  if (!Make(action)) return nullptr;
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  for (int grade = static_cast<int>(exchanger.Grades.size()) - 1; grade >= 0; --grade) {
    // For points alone.
    if (Shared::AwardResult traded = exchanger.Exchange(_user, grade, {})) return traded;
  }
  return nullptr;
}

Shared::SharedAwardResult CollectionsCollectService::Make(std::string_view action) const {
  Shared::IMakeResult made = _user.Metadata().Actions.Get(action).Make(_user);
  return made.IsRight() ? std::move(made.AsRight().AwardResult) : nullptr;
}

void CollectionsCollectService::ApplyToCharacter(const Shared::SharedAwardResult& result) const {
  const PathSceneRoot* const scene = _scene.Root();
  if (!scene) return;
  Shared::ForEach<Shared::IAwardResult>(*result, [&](const Shared::IAwardResult& part) {
    scene->Character->ApplyReward({result, &part}, RewardSource::Collections);
  });
}

}  // namespace Zendrik::Game
