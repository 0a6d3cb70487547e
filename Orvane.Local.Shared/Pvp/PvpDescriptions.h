#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Sets one counter of a rival, an opponent that the server makes up. For example, the Id "mine" with the Amount 2 gives
// the rival two mines, which are traps for raiders.
struct DescriptionCounterData {
  std::string Id;
  AmountPointer Amount;

  static void DeclareFields(Fields<DescriptionCounterData> fields);
};

// A kind of encounter with another player. It is "default", unless BotPvpReward has chosen another, such as "first" for
// the first encounter. The server uses some of these values to choose an opponent.
struct PvpCombatDescription : Description {
  using Description::Description;

  RequirementPointer JoinMatchmakingRequirement;  // not used
  std::string AirdropRewardsDescription;          // the id of the AirdropRewardsDescription with the prizes
  AmountPointer AttackDecisionModifier;           // not used
  AmountPointer CombatStartingDistance;           // how far each of the two stands from the middle
  AmountPointer UniqueOpponentChance;             // not used
  std::vector<std::string> PvpCounters;           // the ids of the counters that the other is told
  std::vector<std::string> PvpStats;              // the ids of the stats that the other is told, such as "power"
  std::vector<std::string> Opponents;             // the ids of the kinds of rival; one is chosen at random
  // What happens when a player comes back who has left the game during an encounter with a rival. If this is true, the
  // encounter begins again. Otherwise it ends.
  bool CanCancelBotCombat = false;

  static void DeclareFields(Fields<PvpCombatDescription> fields);
};

// A kind of rival, such as "weak" or "strong". Rivals are opponents that the server makes up.
struct PvpOpponentDescription : Description {
  using Description::Description;

  std::vector<DescriptionCounterData> Counters;
  // The player can only meet this kind of rival if they win often enough, but not too often. The two numbers are
  // percentages: in how many of their last ten encounters the player has won a prize.
  AmountPointer MinWinRate;
  AmountPointer MaxWinRate;
  AmountPointer Power;             // the rival has at most this power
  AmountPointer EquipmentPercent;  // not used
  AmountPointer BuilderPercent;    // not used
  AmountPointer AttackChance;      // in percent; otherwise the rival greets
  // Whether the rival shows what they mean to do: "honest", "bluffing" or "silent".
  std::vector<RandomEntry<std::string>> EmotionBehaviourPresets;

  static void DeclareFields(Fields<PvpOpponentDescription> fields);
};

// The client chooses by this type which prizes pass by in the animation that draws one from the airdrop. Fake ones are
// small, and Epic ones large.
enum class AirdropRewardType { Common, Fake, Epic };

struct AirdropRewardVariant {
  std::string Id;
  std::int64_t Count = 0;  // how often it comes before all prizes begin again
  AirdropRewardType Type = AirdropRewardType::Common;
  RewardPointer Reward;

  static void DeclareFields(Fields<AirdropRewardVariant> fields);
};

// An airdrop is the prize of an encounter with another player. Whoever wins the fight gets one of the Rewards. Two who
// greet each other share one.
struct AirdropRewardsDescription : Description {
  using Description::Description;

  std::vector<AirdropRewardVariant> Rewards;
  RewardPointer LoseReward;  // for whoever loses the fight
  RewardPointer EndReward;   // always awarded after the prize
  // The counter "pvp_reward_mult" is set to one of these coefficients, by which the prize is multiplied.
  double WinRewardCoefficient = 0;
  double SplitRewardCoefficient = 0;

  static void DeclareFields(Fields<AirdropRewardsDescription> fields);
};

// Not used.
struct FakeUsersDescription : Description {
  using Description::Description;

  AmountPointer RatingMinMaxOffset;
  AmountPointer BuilderProgressMinMaxOffset;

  static void DeclareFields(Fields<FakeUsersDescription> fields);
};

}  // namespace Zendrik::Shared
