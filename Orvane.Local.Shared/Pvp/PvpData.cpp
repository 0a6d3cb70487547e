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

std::int64_t AirdropData::Received(const AirdropRewardVariant& variant) const {
  const LongData* received = RewardsReceived.TryGetValue(variant.Id);
  return received ? received->Value() : 0;
}

bool AirdropData::IsUsedUp() const {
  return std::ranges::all_of(Description.Rewards,
                             [this](const auto& variant) { return Received(variant) >= variant.Count; });
}

const AirdropRewardVariant& AirdropData::GetNextRewardVariant(IUser& user) const {
  const bool isRefilled = IsUsedUp();
  std::vector<RandomEntry<const AirdropRewardVariant*>> bag;
  for (const AirdropRewardVariant& variant : Description.Rewards) {
    bag.push_back({variant.Count - (isRefilled ? 0 : Received(variant)), &variant});
  }
  const auto* drawn = user.GetRandom("airdrop_reward").RandomElementByWeight(bag, false);
  if (!drawn) throw Framework::InvalidOperationError(fmt::format("Airdrop '{}' has nothing to give", Description.Id()));
  return *drawn->Value;
}

const AirdropRewardVariant& AirdropData::TakeNextVariant(IUser& user) {
  if (IsUsedUp()) RewardsReceived.Clear();
  // There is room for today's variants only, and the player may have received others of an earlier configuration.
  std::vector<std::string> others;
  for (const auto& [id, received] : RewardsReceived) {
    if (std::ranges::find(Description.Rewards, id, &AirdropRewardVariant::Id) == Description.Rewards.end()) {
      others.emplace_back(id);
    }
  }
  for (const std::string& id : others) RewardsReceived.Remove(id);
  for (const AirdropRewardVariant& variant : Description.Rewards) {
    if (!RewardsReceived.ContainsKey(variant.Id)) RewardsReceived.Add(variant.Id);
  }
  const AirdropRewardVariant& drawn = GetNextRewardVariant(user);
  RandomData& random = user.GetRandom("airdrop_reward");
  random.SetSeed(random.Seed() + 1);
  RewardsReceived[drawn.Id].SetValue(Received(drawn) + 1);
  return drawn;
}

AwardResult AirdropData::AwardVariant(IUser& user, double coefficient) {
  const Nesting nesting(Description);
  user.GetCounter<DoubleCounterData>("pvp_reward_mult").SetDoubleAmount(coefficient);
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

AwardResult AirdropData::AwardLose(IUser& user) {
  const Nesting nesting(Description);
  RandomData& random = user.GetRandom("airdrop_reward");
  AwardResult result = Description.LoseReward->Award(user);
  Description.EndReward->Award(user);
  random.SetSeed(random.Seed() + 1);
  return result;
}

PvpData::PvpData(const Metadata& metadata)
    : BotCombatId(*this, "bot_combat", metadata.PvpCombats.Enum()),
      AirdropRewards(*this, "airdrops_rewards", metadata.AirdropRewards.Enum()) {}

}  // namespace Zendrik::Shared
