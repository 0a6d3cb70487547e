#include "Orvane.Local.Shared/Quests/QuestDescription.h"

namespace Zendrik::Shared {

void QuestDescription::DeclareFields(Fields<QuestDescription> fields) {
  using Self = QuestDescription;
  fields("activate_trigger", &Self::ActivateTrigger, TriggerDescription::Instant());
  fields("complete_trigger", &Self::CompleteTrigger);
  fields("reward_trigger", &Self::RewardTrigger, TriggerDescription::Never());
  fields("fail_trigger", &Self::FailTrigger, TriggerDescription::Never());
  fields("reward", &Self::Reward, Reward::Empty());                   // each time the RewardTrigger fires
  fields("complete_reward", &Self::CompleteReward, Reward::Empty());  // when the quest is done, or claimed
  fields("claimable", &Self::Claimable, false);
  fields("skip_action", &Self::SkipAction, "empty");  // not used
  fields("claim_action", &Self::ClaimAction, "empty");
}

void DailyQuestsTier::DeclareFields(Fields<DailyQuestsTier> fields) {
  fields("value", &DailyQuestsTier::Quests);
}

void DailyQuestsGroup::DeclareFields(Fields<DailyQuestsGroup> fields) {
  fields("quest_tiers", &DailyQuestsGroup::QuestsTiers);
  fields("milestones", &DailyQuestsGroup::Milestones, {});
}

void DailyQuestsDescription::DeclareFields(Fields<DailyQuestsDescription> fields) {
  using Self = DailyQuestsDescription;
  fields("requirement", &Self::Requirement, Requirement::True());
  fields("groups", &Self::Groups);
  fields("quests_schedule", &Self::QuestsSchedule);
  fields("milestones_schedule", &Self::MilestonesSchedule);
  fields("random", &Self::Random);  // the id of the random numbers that choose the quests of each day
  fields("reset_reward", &Self::ResetReward, Reward::Empty());  // awarded when the next group takes its turn
}

void TrophyRoadDescription::DeclareFields(Fields<TrophyRoadDescription> fields) {
  fields("quests", &TrophyRoadDescription::Quests);
  fields("requirement", &TrophyRoadDescription::Requirement, Requirement::True());
}

}  // namespace Zendrik::Shared
