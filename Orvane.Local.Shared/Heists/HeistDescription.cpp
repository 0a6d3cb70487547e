#include "Orvane.Local.Shared/Heists/HeistDescription.h"

namespace Zendrik::Shared {

void HeistDescription::DeclareFields(Fields<HeistDescription> fields) {
  using Self = HeistDescription;
  fields("clicks", &Self::Clicks);  // how many lockers the player opens until three match
  fields("incoming_heist_requirement", &Self::IncomingHeistRequirement, Requirement::True());
  fields("defender_loss_percentage", &Self::DefenderLossPercentage, 0);
  fields("action", &Self::ActionId);
  fields("random", &Self::DevastationRandom);
  fields("probability", &Self::DevastationProbability);  // that the robbed player loses twice as much
  fields("opponent", &Self::OpponentSelector, 0);        // 0 lets the server choose whom the player robs
  // Made-up players rob the player, too. The greater its weight, the more often they do this kind of heist.
  fields("fake_heist_weight", &Self::FakeHeistWeight, 0);
  // Despite its name, this is no message: while the requirement is met, they come again and again after this delay.
  fields("fake_incoming_heist_cooldown", &Self::FakeHeistDelayMessage, {Requirement::False(), 0});
  fields("write_offing_counters", &Self::WriteOffingCounters, {});  // robbed players lose some of these
}

// A made-up player whom the player robs, for example in the very first heist.
void HeistOpponentDescription::DeclareFields(Fields<HeistOpponentDescription> fields) {
  using Self = HeistOpponentDescription;
  fields("builder_index", &Self::BuilderIndex, 0);                   // in which base they live
  fields("builder_progress", &Self::BuilderProgress, 0);             // not used
  fields("unique_opponent_chance", &Self::UniqueOpponentChance, 0);  // not used
  fields("counters", &Self::Counters, {});                           // not used
}

}  // namespace Zendrik::Shared
