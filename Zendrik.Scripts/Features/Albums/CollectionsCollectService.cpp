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
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {
const Services<CollectionsCollectService> services;
}  // namespace

void CollectionsCollectService::Collect(const Shared::CollectionItemDescription& card) {
  Framework::Forget(ClaimCollection(_collections.GetCollectionByItemId(card.Id())));
  if (const auto* album = _collections.TryGetAlbumByItemId(card.Id())) CompleteAlbum(*album);
  _user.Metadata().Actions.Get(card.ConvertAction).Make(_user);
}

Awaiter<> CollectionsCollectService::CollectAll(const Shared::CollectionAlbumDescription& album) {
  for (const std::string& id : album.Collections) co_await ClaimCollection(_user.Metadata().Collections.Get(id));
  CompleteAlbum(album);
}

Awaiter<> CollectionsCollectService::ClaimCollection(const Shared::CollectionDescription& collection) {
  std::optional<Collected> claimed = Make(collection.ClaimAction, CollectableRewardType::Collection);
  if (!claimed) co_return;
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection.Id());
  if (look) claimed->Title = look->Title;
  ViewDescriptionManager::Release(look);
  ApplyToCharacter(claimed->AwardResult);
  _awardResults.push_back(std::move(*claimed));
}

void CollectionsCollectService::CompleteAlbum(const Shared::CollectionAlbumDescription& album) {
  std::optional<Collected> completed = Make(album.CompleteAction, CollectableRewardType::Album);
  if (!completed) return;
  completed->Title = "congratulation_title";
  ApplyToCharacter(completed->AwardResult);
  _awardResults.push_back(std::move(*completed));
  if (auto traded = TradePoints("auto_trade_lunch_box_point_by_collect", "")) {
    _awardResults.push_back(std::move(*traded));
  }
}

std::optional<CollectionsCollectService::Collected> CollectionsCollectService::TradePoints(std::string_view action,
                                                                                           std::string title) const {
  if (!Make(action, CollectableRewardType::Trade)) return {};
  const auto& exchanger = _user.Metadata().CollectionsExchangers.Get(ExchangerId);
  auto unseen = std::make_shared<UnseenPrize>(_feedback);
  for (int grade = static_cast<int>(exchanger.Grades.size()) - 1; grade >= 0; --grade) {
    // For points alone.
    Shared::AwardResult traded = exchanger.Exchange(_user, grade, {});
    if (!traded) continue;
    unseen->SetAward(*traded);
    return Collected{std::move(traded), CollectableRewardType::Trade, std::move(title), std::move(unseen)};
  }
  return {};
}

std::optional<CollectionsCollectService::Collected> CollectionsCollectService::Make(std::string_view action,
                                                                                    CollectableRewardType type) const {
  const Shared::ActionDescription& claim = _user.Metadata().Actions.Get(action);
  // Most cards complete nothing, and the counters needn't stop for them.
  if (claim.Check(_user).IsLeft()) return {};
  auto unseen = std::make_shared<UnseenPrize>(_feedback);
  Shared::IMakeResult made = claim.Make(_user);
  if (made.IsLeft()) return {};
  unseen->SetAward(*made.AsRight().AwardResult);
  return Collected{std::move(made.AsRight().AwardResult), type, "", std::move(unseen)};
}

void CollectionsCollectService::ApplyToCharacter(const Shared::SharedAwardResult& result) const {
  const PathSceneRoot* const scene = _scene.Root();
  if (!scene) return;
  Shared::ForEach<Shared::IAwardResult>(*result, [&](const Shared::IAwardResult& part) {
    scene->Character->ApplyReward({result, &part}, RewardSource::Collections);
  });
}

}  // namespace Zendrik::Game
