/*
 * Turns a reward into the entries that a screen shows for it. Create takes the parts that are due,
 * adds up the counters among them and starts a load for each counter and for each pack that the
 * player would get. Only then does it wait for the loads, which fill in the icons from the view
 * descriptions. A load that finds no description gives null, and its entry is dropped.
 */
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"

#include <algorithm>

#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

using Framework::Awaiter;

// The entries keep the order in which the counters first occur: 50 energy, 10 coins and 20 energy
// give 70 energy and then 10 coins.
std::vector<CounterRewardUIData> SumCounters(const std::vector<const Shared::Reward*>& parts, Shared::IUser& user) {
  std::vector<CounterRewardUIData> counters;
  for (const Shared::Reward* part : parts) {
    const auto* const reward = dynamic_cast<const Shared::CounterReward*>(part);
    if (!reward || reward->Amount->IsDrawn()) continue;
    const auto known = std::ranges::find(counters, reward->Counter, &CounterRewardUIData::Counter);
    // The reference is used only in this pass of the loop, because a later emplace_back may move
    // the entries.
    CounterRewardUIData& data = known != counters.end() ? *known : counters.emplace_back();
    data.Counter = reward->Counter;
    data.Value += reward->Amount->GetLong(user);
  }
  return counters;
}

// These return null if the game's files have no icons for the counter or the pack.
Awaiter<std::shared_ptr<IRewardUIData>> LoadCounter(CounterRewardUIData data) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(data.Counter);
  if (!look) co_return nullptr;
  data.Icon = co_await look->Icons.GetIconByType(IconSizeType::Medium);
  data.BigIcon = co_await look->Icons.GetIconByType(IconSizeType::Large);
  co_return std::make_shared<CounterRewardUIData>(std::move(data));
}

Awaiter<std::shared_ptr<IRewardUIData>> LoadPack(std::string id, int cards) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionItemsPackViewDescription>(id);
  if (!look) co_return nullptr;
  const auto data = std::make_shared<CollectionItemsPackRewardUIData>();
  data->Icon = co_await look->Icons.GetIconByType(IconSizeType::Medium);
  data->SmallIcon = co_await look->Icons.GetIconByType(IconSizeType::Small);
  data->LargeIcon = co_await look->Icons.GetIconByType(IconSizeType::Large);
  // Text isn't set, so FormattedValue returns an empty string for a pack.
  data->CardsAmountFormattedValue = std::to_string(cards);
  co_return data;
}

}  // namespace

std::string RewardWithBigIconUIData::FormattedValue() const {
  return NumberFormatter::AsReward(Value);
}

Awaiter<RewardUIDataList> RewardUIDataFactory::Create(const Shared::Reward& source, Shared::IUser& user) {
  const std::vector<const Shared::Reward*> parts = Shared::GetDueParts(source, user);
  std::vector<Awaiter<std::shared_ptr<IRewardUIData>>> loads;
  // LoadCounter takes its own copy, because the list from SumCounters is gone after this loop,
  // while the loads may still be waiting.
  for (const CounterRewardUIData& counter : SumCounters(parts, user)) loads.push_back(LoadCounter(counter));
  // Packs aren't added up: two equal packs give two entries.
  for (const Shared::Reward* part : parts) {
    const auto* const pack = dynamic_cast<const Shared::CollectionItemsPackReward*>(part);
    if (!pack || !WouldGetPack(*pack, user)) continue;
    const int cards = Shared::GetCardsInPack(user, pack->CollectionItemsPack);
    loads.push_back(LoadPack(pack->CollectionItemsPack, cards));
  }

  // From here on, the reward and the user aren't read any more, so they needn't outlive the waits.
  // Awaiting the loads in their order in the list keeps the counters before the packs, whichever
  // is ready first.
  RewardUIDataList list;
  for (const auto& load : loads) {
    if (auto data = co_await load) list.push_back(std::move(data));
  }
  co_return list;
}

}  // namespace Zendrik::Game
