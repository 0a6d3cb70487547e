#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

// Tells what a reward contains, for screens that show it before the player gets it:
//
//   for (const auto& data : co_await RewardUIDataFactory::Create(*offer.Reward, _user)) ...
namespace Zendrik::Game {

// What a screen shows of one part of a reward.
struct IRewardUIData {
  virtual ~IRewardUIData() = default;

  Ref<Engine::Sprite> Icon;
  std::string CardsAmountFormattedValue;  // how many cards are in a pack; otherwise empty
  // Returns the amount as it is shown, such as "1.5K". It is empty for a pack.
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

// A pack of cards.
struct CollectionItemsPackRewardUIData : RewardWithSmallAndLargeIconUIData {};

namespace RewardUIDataFactory {

// Returns an entry for each counter in the reward, such as 50 energy, and then one for each pack of cards. Other kinds
// of reward are left out. So is what the player would only get by chance, and what the game's files have no icon for.
// If the reward contains the same counter several times, there is one entry with the sum.
Framework::Awaiter<RewardUIDataList> Create(const Shared::Reward& source, Shared::IUser& user);

}  // namespace RewardUIDataFactory
}  // namespace Zendrik::Game
