#include "Zendrik.Scripts/Features/Rewards/Stashes/StashExtensions.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game::StashExtensions {
namespace {

ItemStashReward* FindItem(StashItems& stash, RewardViewType type, std::string_view id) {
  const auto found = std::ranges::find_if(
      stash, [&](const ItemStashReward& item) { return item.ViewType == type && item.Id() == id; });
  return found != stash.end() ? &*found : nullptr;
}

bool IsPrize(EventType type) {
  return type == EventType::Mini || type == EventType::MegaHeist || type == EventType::MiniBaseRush;
}

}  // namespace

Awaiter<> AddCounterToStash(StashItems& stash, const Shared::CounterReward::Result& result, IconSizeType iconSizeType) {
  return AddCounterToStash(stash, result.Counter.Id(), result.GetLongDiff(), iconSizeType);
}

Awaiter<> AddCounterToStash(StashItems& stash, Shared::IUser& user, const Shared::CounterReward& reward,
                            IconSizeType iconSizeType) {
  return AddCounterToStash(stash, reward.Counter, reward.Amount->GetLong(user), iconSizeType);
}

Awaiter<> AddCounterToStash(StashItems& stash, std::string counterId, std::int64_t amount, IconSizeType iconSizeType) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(counterId);
  if (!look) co_return;
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(iconSizeType);
  if (ItemStashReward* const item = FindItem(stash, RewardViewType::Counter, counterId)) {
    item->Value += amount;
  } else {
    stash.push_back({.ViewDescription = look, .Icon = icon, .Value = amount, .ViewType = RewardViewType::Counter});
  }
}

Awaiter<> AddMiniEventToStash(StashItems& stash, AssetManagement::AssetLoader<Engine::Sprite>& spriteLoader,
                              std::string eventId) {
  if (eventId.empty()) co_return;
  const auto look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  if (!look || !IsPrize(look->Type)) co_return;
  Ref<Engine::Sprite> icon;
  if (const auto* const view = dynamic_cast<const MiniEventView*>(look->View.get()); view && !view->Icon.Key.empty()) {
    icon = co_await spriteLoader.LoadAssetAsync(view->Icon);
  }
  if (FindItem(stash, RewardViewType::Event, eventId)) co_return;
  stash.push_back({.ViewDescription = look, .Icon = icon, .ViewType = RewardViewType::Event});
}

Awaiter<> AddPackToStash(StashItems& stash, const Shared::CollectionItemsPackReward::Result& result,
                         IconSizeType iconSizeType) {
  return AddPackToStash(stash, result.Pack.Id(), result.CardsAmount, iconSizeType);
}

Awaiter<> AddPackToStash(StashItems& stash, Shared::IUser& user, const Shared::CollectionItemsPackReward& reward,
                         IconSizeType iconSizeType) {
  return AddPackToStash(stash, reward.CollectionItemsPack, Shared::GetCardsInPack(user, reward.CollectionItemsPack),
                        iconSizeType);
}

Awaiter<> AddPackToStash(StashItems& stash, std::string packId, int cardsAmount, IconSizeType iconSizeType) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionItemsPackViewDescription>(packId);
  if (!look) co_return;
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(iconSizeType);
  if (ItemStashReward* const item = FindItem(stash, RewardViewType::Pack, packId)) {
    item->Value = item->Value == 0 ? 2 : item->Value + 1;
  } else {
    stash.push_back(
        {.ViewDescription = look, .Icon = icon, .CardsAmount = cardsAmount, .ViewType = RewardViewType::Pack});
  }
}

}  // namespace Zendrik::Game::StashExtensions
