#include "Zendrik.Scripts/Features/Store/Offers/OfferRewards.h"

#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemCounters.h"

namespace Zendrik::Game {
namespace {

// Returns the icon for one thing that the player gets. On a banner, a counter such as energy has a larger icon than
// usual. A pack of cards has a smaller icon there, because the number of its cards needs room. Other things have no
// icon on a banner.
Ref<Engine::Sprite> GetRewardUISprite(const IRewardUIData& data, OfferRewardSize size) {
  if (size == OfferRewardSize::Usual) return data.Icon;

  if (const auto* const counter = dynamic_cast<const CounterRewardUIData*>(&data)) return counter->BigIcon;
  const auto* const pack = dynamic_cast<const CollectionItemsPackRewardUIData*>(&data);
  return pack ? pack->SmallIcon : nullptr;
}

// Creates an icon with its amount, for one thing that the player gets. The caller has to show it.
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
