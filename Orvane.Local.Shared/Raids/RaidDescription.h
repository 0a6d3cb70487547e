#pragma once

#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// When the server makes up a raid or a heist on the player.
struct DelayMessage {
  RequirementPointer Requirement;
  AmountPointer Delay;

  static void DeclareFields(Fields<DelayMessage> fields);
};

// The rules read when a raid is offered and what it pays; the rest is the server's.
struct RaidDescription : Description {
  using Description::Description;

  RequirementPointer AvailableRequirement;
  RequirementPointer ExecuteRequirement;
  RequirementPointer IncomingRaidRequirement;
  RewardPointer TrueReward;  // for a raid that succeeded
  RewardPointer FalseReward;
  AmountPointer OpponentSelector;
  DelayMessage FakeRaidDelayMessage;

  static void DeclareFields(Fields<RaidDescription> fields);
};

// What the server makes a target from.
struct RaidOpponentDescription : Description {
  using Description::Description;

  AmountPointer BuilderIndex;
  AmountPointer BuilderProgress;
  AmountPointer Rating;
  AmountPointer UniqueOpponentChance;
  AmountPointer DamagedChests;
  std::vector<DescriptionCounterData> Counters;

  static void DeclareFields(Fields<RaidOpponentDescription> fields);
};

}  // namespace Zendrik::Shared
