#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// What a reward will give, for the screens that show it before it is awarded:
//
//   for (const auto& data : co_await RewardUIDataFactory::Create(*offer.Reward, _user)) ...
namespace Zendrik::Game {

struct IRewardUIData {
  virtual ~IRewardUIData() = default;

  Ref<Engine::Sprite> Icon;
  std::string CardsAmountFormattedValue;  // empty for all but packs
  virtual std::string FormattedValue() const = 0;
};
using RewardUIDataList = std::vector<std::shared_ptr<IRewardUIData>>;

struct RewardWithBigIconUIData : IRewardUIData {
  Ref<Engine::Sprite> BigIcon;
  std::int64_t Value = 0;

  std::string FormattedValue() const override;
};

struct CounterRewardUIData : RewardWithBigIconUIData {
  std::string Counter;
};

struct RewardWithSmallAndLargeIconUIData : IRewardUIData {
  Ref<Engine::Sprite> SmallIcon, LargeIcon;
  std::string Text;

  std::string FormattedValue() const override { return Text; }
};

struct CollectionItemsPackRewardUIData : RewardWithSmallAndLargeIconUIData {};

namespace RewardUIDataFactory {

// One entry for each counter, with all its amounts added up, and then one for each pack; other rewards give none. The
// player is read before the call returns. Fails for a counter or a pack without a look.
Framework::Awaiter<RewardUIDataList> Create(const Shared::Reward& source, Shared::IUser& user);

}  // namespace RewardUIDataFactory
}  // namespace Zendrik::Game
