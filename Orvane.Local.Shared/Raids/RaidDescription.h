#pragma once

#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// While the requirement is met, a made-up rival attacks the player every `Delay` milliseconds.
struct DelayMessage {
  RequirementPointer Requirement;
  AmountPointer Delay;

  static void DeclareFields(Fields<DelayMessage> fields);
};

// There is one entry, "default". The server uses most of these values.
struct RaidDescription : Description {
  using Description::Description;

  RequirementPointer AvailableRequirement;     // the player can begin a raid only while this is met
  RequirementPointer ExecuteRequirement;       // and this must be met when they pick a chest
  RequirementPointer IncomingRaidRequirement;  // only players who meet this can be raided
  RewardPointer TrueReward;                    // what the player gets for a raid that succeeds
  RewardPointer FalseReward;                   // what they get for one that fails
  // If this is 0, the server chooses whom the player raids. Any other number is the index of a RaidOpponentDescription.
  AmountPointer OpponentSelector;
  DelayMessage FakeRaidDelayMessage;  // when rivals raid the player

  static void DeclareFields(Fields<RaidDescription> fields);
};

// A rival whom the configuration chooses for some raids. For example, "careless" is for the very first raid: it has no
// mines, which are traps for raiders, so the raid succeeds. The server makes up a rival with these properties.
struct RaidOpponentDescription : Description {
  using Description::Description;

  AmountPointer BuilderIndex;                    // which base they live in; 0 is the first
  AmountPointer BuilderProgress;                 // not used
  AmountPointer Rating;                          // not used
  AmountPointer UniqueOpponentChance;            // not used
  AmountPointer DamagedChests;                   // how many of their chests are already broken
  std::vector<DescriptionCounterData> Counters;  // such as "mine", the number of their mines

  static void DeclareFields(Fields<RaidOpponentDescription> fields);
};

}  // namespace Zendrik::Shared
