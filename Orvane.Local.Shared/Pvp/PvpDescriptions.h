#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A counter of an opponent whom the server makes up.
struct DescriptionCounterData {
  std::string Id;
  AmountPointer Amount;

  static void DeclareFields(Fields<DescriptionCounterData> fields);
};

// A kind of PvP. Unless a bot combat is set, it is the one called "default". Matchmaking and opponents are the
// server's.
struct PvpCombatDescription : Description {
  using Description::Description;

  RequirementPointer JoinMatchmakingRequirement;
  std::string AirdropRewardsDescription;  // the table that it pays from
  AmountPointer AttackDecisionModifier;
  AmountPointer CombatStartingDistance;  // of each team from the middle
  AmountPointer UniqueOpponentChance;
  std::vector<std::string> PvpCounters;
  std::vector<std::string> PvpStats;
  std::vector<std::string> Opponents;
  bool CanCancelBotCombat = false;

  static void DeclareFields(Fields<PvpCombatDescription> fields);
};

// What the server makes an opponent from.
struct PvpOpponentDescription : Description {
  using Description::Description;

  std::vector<DescriptionCounterData> Counters;
  AmountPointer MinWinRate;
  AmountPointer MaxWinRate;
  AmountPointer Power;
  AmountPointer EquipmentPercent;
  AmountPointer BuilderPercent;
  AmountPointer AttackChance;
  std::vector<RandomEntry<std::string>> EmotionBehaviourPresets;

  static void DeclareFields(Fields<PvpOpponentDescription> fields);
};

// How the airdrop's roller shows a variant.
enum class AirdropRewardType { Common, Fake, Epic };

struct AirdropRewardVariant {
  std::string Id;
  std::int64_t Count = 0;  // how often it comes out of the bag before that is refilled
  AirdropRewardType Type = AirdropRewardType::Common;
  RewardPointer Reward;

  static void DeclareFields(Fields<AirdropRewardVariant> fields);
};

// What a PvP pays: a win or a split draws one of the variants.
struct AirdropRewardsDescription : Description {
  using Description::Description;

  std::vector<AirdropRewardVariant> Rewards;
  RewardPointer LoseReward;
  RewardPointer EndReward;  // after every outcome
  // The counter "pvp_reward_mult" holds one of these while the variant is awarded.
  double WinRewardCoefficient = 0;
  double SplitRewardCoefficient = 0;

  static void DeclareFields(Fields<AirdropRewardsDescription> fields);
};

// How far players whom the server makes up lie from the real one.
struct FakeUsersDescription : Description {
  using Description::Description;

  AmountPointer RatingMinMaxOffset;
  AmountPointer BuilderProgressMinMaxOffset;

  static void DeclareFields(Fields<FakeUsersDescription> fields);
};

}  // namespace Zendrik::Shared
