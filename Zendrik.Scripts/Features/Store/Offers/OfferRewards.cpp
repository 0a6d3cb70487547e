#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

namespace Zendrik::Game {
namespace {

// Returns the icon for one thing that the player gets: an amount of a counter, such as energy, or a pack of cards. On a
// banner, the icon of a counter is larger than usual, and that of a pack smaller.
Ref<Engine::Sprite> GetRewardUISprite(const IRewardUIData& data, OfferRewardSize size) {
  if (size == OfferRewardSize::Usual) return data.Icon;

  if (const auto* const counter = dynamic_cast<const CounterRewardUIData*>(&data)) return counter->BigIcon;
  const auto* const pack = dynamic_cast<const CollectionItemsPackRewardUIData*>(&data);
  return pack ? pack->SmallIcon : nullptr;  // leaves room for the number of the cards
}

// The caller has to show the item.
std::unique_ptr<MultipleViewModelBase> CreateRewardItem(const IRewardUIData& data, const ViewParent& parent,
                                                        OfferRewardSize size) {
  constexpr int White = 1;  // the colour of the amount
  const auto* const pack = dynamic_cast<const CollectionItemsPackRewardUIData*>(&data);
  const Ref<Engine::Sprite> iconInTooltip = pack ? pack->LargeIcon : nullptr;  // only packs have a tooltip
  auto item = std::make_unique<RewardItemCounterViewModel>(parent);
  item->Setup(GetRewardUISprite(data, size), data.FormattedValue(), data.CardsAmountFormattedValue, White,
              iconInTooltip);
  return item;
}

}  // namespace

void OfferRewardItems::Show(const RewardUIDataList& rewards, const ViewParent& parent, OfferRewardSize size) {
  Clear();
  for (const auto& data : rewards) _items.emplace_back(CreateRewardItem(*data, parent, size))->Show();
}

}  // namespace Zendrik::Game
