#include "Orvane.Local.Shared/Raids/RaidDescription.h"

namespace Zendrik::Shared {

void DelayMessage::DeclareFields(Fields<DelayMessage> fields) {
  fields("requirement", &DelayMessage::Requirement);
  fields("delay", &DelayMessage::Delay);
}

void RaidDescription::DeclareFields(Fields<RaidDescription> fields) {
  using Self = RaidDescription;
  fields("available_requirement", &Self::AvailableRequirement);
  fields("execute_requirement", &Self::ExecuteRequirement, Requirement::True());
  fields("incoming_raid_requirement", &Self::IncomingRaidRequirement, Requirement::True());
  fields("true_reward", &Self::TrueReward);        // for a raid that succeeds
  fields("false_reward", &Self::FalseReward);      // for one that fails
  fields("opponent", &Self::OpponentSelector, 0);  // 0 lets the server choose whom the player raids
  // Made-up players raid the player, too. While the requirement is met, they come again and again after this delay.
  fields("fake_raid_delay", &Self::FakeRaidDelayMessage, {Requirement::False(), 0});
}

// A made-up player whom the player raids, for example in the very first raid.
void RaidOpponentDescription::DeclareFields(Fields<RaidOpponentDescription> fields) {
  using Self = RaidOpponentDescription;
  fields("builder_index", &Self::BuilderIndex, 0);                   // in which base they live; 0 is the first
  fields("builder_progress", &Self::BuilderProgress, 0);             // not used
  fields("rating", &Self::Rating, 0);                                // not used
  fields("unique_opponent_chance", &Self::UniqueOpponentChance, 0);  // not used
  fields("damaged_chests", &Self::DamagedChests, 0);                 // how many of their chests are already broken
  fields("counters", &Self::Counters, {});                           // such as "mine", the number of their traps
}

}  // namespace Zendrik::Shared
