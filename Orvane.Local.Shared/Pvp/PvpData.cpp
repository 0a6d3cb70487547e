#include "Orvane.Local.Shared/Pvp/PvpData.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AirdropData::AirdropData(const AirdropRewardsDescription& description)
    : Description(description),
      RewardsReceived(*this, "rewards_received", static_cast<int>(description.Rewards.size()), {},
                      [](std::string_view) { return LongData(0, MaxLong); }) {}

// How often this prize was taken out of the airdrop, which works like a bag.
std::int64_t AirdropData::Received(const AirdropRewardVariant& variant) const {
  const LongData* const received = RewardsReceived.TryGetValue(variant.Id);
  return received ? received->Value() : 0;
}

bool AirdropData::IsUsedUp() const {
  return std::ranges::all_of(Description.Rewards,
                             [this](const auto& variant) { return Received(variant) >= variant.Count; });
}

// An airdrop works like a bag, in which each prize is as often as its Count says. This doesn't take the prize out yet.
const AirdropRewardVariant& AirdropData::GetNextRewardVariant(IUser& user) const {
  const bool isRefilled = IsUsedUp();
  std::vector<RandomEntry<const AirdropRewardVariant*>> bag;
  for (const AirdropRewardVariant& variant : Description.Rewards) {
    const std::int64_t missing = isRefilled ? 0 : Received(variant);
    bag.push_back({.Weight = variant.Count - missing, .Value = &variant});
  }
  const auto* const drawn = user.GetRandom("airdrop_reward").RandomElementByWeight(bag, /*incSeed=*/false);
  if (!drawn) throw Framework::InvalidOperationError(fmt::format("Airdrop '{}' has nothing to give", Description.Id()));
  return *drawn->Value;
}

// An airdrop works like a bag of prizes: the prize is taken out, and once the bag is empty, it is filled again.
const AirdropRewardVariant& AirdropData::TakeNextVariant(IUser& user) {
  if (IsUsedUp()) RewardsReceived.Clear();

  // RewardsReceived counts how often each prize was taken out. It only has room for as many prizes as the airdrop has
  // now. So those that an update of the game has removed are forgotten.
  std::vector<std::string> removedIds;
  for (const auto& [id, received] : RewardsReceived) {
    const bool exists =
        std::ranges::find(Description.Rewards, id, &AirdropRewardVariant::Id) != Description.Rewards.end();
    if (!exists) removedIds.emplace_back(id);
  }
  for (const std::string& id : removedIds) RewardsReceived.Remove(id);
  for (const AirdropRewardVariant& variant : Description.Rewards) {
    if (!RewardsReceived.ContainsKey(variant.Id)) RewardsReceived.Add(variant.Id);
  }

  const AirdropRewardVariant& drawn = GetNextRewardVariant(user);
  RandomData& random = user.GetRandom("airdrop_reward");
  random.SetSeed(random.Seed() + 1);  // so that the next draw is another one
  RewardsReceived[drawn.Id].SetValue(Received(drawn) + 1);
  return drawn;
}

// The coefficient is 1 for a win, and 0.5 for two who share.
AwardResult AirdropData::AwardVariant(IUser& user, double coefficient) {
  const Nesting nesting(Description);  // throws an error if a prize gives the airdrop again, and so on in a circle
  user.GetCounter<DoubleCounterData>("pvp_reward_mult").SetDoubleAmount(coefficient);  // the prizes read this counter
  AwardResult result = TakeNextVariant(user).Reward->Award(user);
  Description.EndReward->Award(user);
  return result;
}

AwardResult AirdropData::AwardWin(IUser& user) {
  return AwardVariant(user, Description.WinRewardCoefficient);
}

AwardResult AirdropData::AwardSplit(IUser& user) {
  return AwardVariant(user, Description.SplitRewardCoefficient);
}

// When two players meet, the winner of their fight gets a prize from the airdrop, or both share one without a fight.
// Whoever loses only gets the LoseReward. The EndReward comes after every encounter.
AwardResult AirdropData::AwardLose(IUser& user) {
  const Nesting nesting(Description);  // throws an error if a prize gives the airdrop again, and so on in a circle
  RandomData& random = user.GetRandom("airdrop_reward");
  AwardResult result = Description.LoseReward->Award(user);
  Description.EndReward->Award(user);  // only resets a counter, so the player isn't shown this
  random.SetSeed(random.Seed() + 1);   // the seed decides the next prize, and the player has missed that one
  return result;
}

PvpData::PvpData(const Metadata& metadata)
    : BotCombatId(*this, "bot_combat", metadata.PvpCombats.Enum()),
      AirdropRewards(*this, "airdrops_rewards", metadata.AirdropRewards.Enum()) {}

}  // namespace Zendrik::Shared
