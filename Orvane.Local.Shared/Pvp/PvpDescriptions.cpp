#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"

namespace Zendrik::Shared {

void DescriptionCounterData::DeclareFields(Fields<DescriptionCounterData> fields) {
  fields("id", &DescriptionCounterData::Id);
  fields("amount", &DescriptionCounterData::Amount);
}

void PvpCombatDescription::DeclareFields(Fields<PvpCombatDescription> fields) {
  using Self = PvpCombatDescription;
  fields("join_matchmaking_requirement", &Self::JoinMatchmakingRequirement, Requirement::True());  // not used
  fields("airdrop_rewards", &Self::AirdropRewardsDescription);
  fields("attack_decision_modifier", &Self::AttackDecisionModifier, 0);  // not used
  fields("combat_starting_distance", &Self::CombatStartingDistance);
  fields("unique_opponent_chance", &Self::UniqueOpponentChance, 0);  // not used
  fields("pvp_counters", &Self::PvpCounters, {});
  fields("pvp_stats", &Self::PvpStats, {});
  fields("pvp_opponents", &Self::Opponents, {});
  fields("can_cancel_bot_combat", &Self::CanCancelBotCombat, false);
}

// A kind of made-up opponent, such as "weak" or "strong". The player only meets it if they have won between
// `min_win_rate` and `max_win_rate` percent of their latest encounters.
void PvpOpponentDescription::DeclareFields(Fields<PvpOpponentDescription> fields) {
  using Self = PvpOpponentDescription;
  fields("counters", &Self::Counters, {});
  fields("min_win_rate", &Self::MinWinRate, 0);
  fields("max_win_rate", &Self::MaxWinRate, 0);
  fields("power", &Self::Power, 0);
  fields("equipment_percent", &Self::EquipmentPercent, 0);  // not used
  fields("builder_percent", &Self::BuilderPercent, 0);      // not used
  fields("attack_chance", &Self::AttackChance, 0);          // in percent; otherwise, the opponent greets the player
  fields("emotion_behaviour_presets", &Self::EmotionBehaviourPresets, {});
}

void AirdropRewardVariant::DeclareFields(Fields<AirdropRewardVariant> fields) {
  fields("id", &AirdropRewardVariant::Id);
  fields("count", &AirdropRewardVariant::Count, 0);
  fields("type", &AirdropRewardVariant::Type, AirdropRewardType::Common);
  fields("reward", &AirdropRewardVariant::Reward);
}

// An airdrop is the prize when two players meet. The winner of their fight gets one of the rewards. If they greet each
// other instead, they split one.
void AirdropRewardsDescription::DeclareFields(Fields<AirdropRewardsDescription> fields) {
  using Self = AirdropRewardsDescription;
  fields("rewards", &Self::Rewards);
  fields("lose_reward", &Self::LoseReward, Reward::Empty());
  fields("end_reward", &Self::EndReward, Reward::Empty());  // after every encounter, however it has ended
  fields("win_coef", &Self::WinRewardCoefficient, 0);       // the winner gets the reward times this
  fields("split_coef", &Self::SplitRewardCoefficient, 0);   // each of two who split it gets the reward times this
}

void FakeUsersDescription::DeclareFields(Fields<FakeUsersDescription> fields) {
  fields("rating_offset", &FakeUsersDescription::RatingMinMaxOffset);
  fields("builder_offset", &FakeUsersDescription::BuilderProgressMinMaxOffset);
}

}  // namespace Zendrik::Shared
