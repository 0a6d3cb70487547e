#include "Zendrik.Scripts/Features/Rewards/Stashes/StashExtensions.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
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

// Players can win events of these types, such as a boost that doubles the supplies.
bool IsPrize(EventType type) {
  return type == EventType::Mini || type == EventType::MegaHeist || type == EventType::MiniBaseRush;
}

}  // namespace

Awaiter<> AddCounterToStash(StashItems& stash, const Shared::CounterReward::Result& result, IconSizeType iconSizeType) {
  return AddCounterToStash(stash, result.Counter.Id(), result.GetLongDiff(), iconSizeType);
}

Awaiter<> AddCounterToStash(StashItems& stash, Shared::IUser& user, const Shared::CounterReward& reward,
                            IconSizeType iconSizeType) {
  return AddCounterToStash(stash, reward.Counter, Shared::AmountToShow(*reward.Amount, user), iconSizeType);
}

// `stash` has the items of a reward screen.
Awaiter<> AddCounterToStash(StashItems& stash, std::string counterId, std::int64_t amount, IconSizeType iconSizeType) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(counterId);
  if (!look) co_return;
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(iconSizeType);

  // The same counter may have been added while the icon was being loaded.
  if (ItemStashReward* const item = FindItem(stash, RewardViewType::Counter, counterId)) {
    item->Value += amount;
  } else {
    stash.push_back({.ViewDescription = look, .Icon = icon, .Value = amount, .ViewType = RewardViewType::Counter});
  }
}

// A reward can also begin an event for the player, such as a boost that doubles the supplies. Adds this event to the
// items of a reward screen (`stash`).
Awaiter<> AddMiniEventToStash(StashItems& stash, AssetManagement::AssetLoader<Engine::Sprite>& spriteLoader,
                              std::string eventId) {
  if (eventId.empty()) co_return;
  const auto look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(eventId);
  if (!look || !IsPrize(look->Type)) co_return;  // for example, nobody can win a tournament as a prize

  Ref<Engine::Sprite> icon;  // stays null if the event has none
  const auto* const view = dynamic_cast<const MiniEventView*>(look->View.get());
  if (view) icon = co_await spriteLoader.LoadAssetAsync(view->Icon);

  const bool isListed = FindItem(stash, RewardViewType::Event, eventId) != nullptr;
  if (!isListed) stash.push_back({.ViewDescription = look, .Icon = icon, .ViewType = RewardViewType::Event});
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

// `stash` has the items of a reward screen. Equal packs share an item.
Awaiter<> AddPackToStash(StashItems& stash, std::string packId, int cardsAmount, IconSizeType iconSizeType) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionItemsPackViewDescription>(packId);
  if (!look) co_return;
  const Ref<Engine::Sprite> icon = co_await look->Icons.GetIconByType(iconSizeType);

  // Another pack of this kind may have been added while the icon was being loaded.
  ItemStashReward* const item = FindItem(stash, RewardViewType::Pack, packId);
  if (!item) {
    stash.push_back(
        {.ViewDescription = look, .Icon = icon, .CardsAmount = cardsAmount, .ViewType = RewardViewType::Pack});
    co_return;
  }

  // Value counts the packs. But it is 0 for a single pack, so that no number is shown there.
  const std::int64_t packsBefore = item->Value == 0 ? 1 : item->Value;
  item->Value = packsBefore + 1;
}

}  // namespace Zendrik::Game::StashExtensions
