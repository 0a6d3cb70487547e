#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// A task for the player, such as to roll the dice five times.
struct QuestDescription : Description {
  using Description::Description;

  TriggerPointer ActivateTrigger;
  TriggerPointer CompleteTrigger;
  TriggerPointer RewardTrigger;
  TriggerPointer FailTrigger;
  RewardPointer Reward;          // given each time the RewardTrigger fires
  RewardPointer CompleteReward;  // given when the quest is done or, if it is claimable, when it is claimed
  bool Claimable = false;        // the player has to collect the CompleteReward
  std::string SkipAction;        // not used
  std::string ClaimAction;       // the id of the action by which the player collects the CompleteReward

  static void DeclareFields(Fields<QuestDescription> fields);
};

// One of the day's quests is drawn from this list.
struct DailyQuestsTier {
  std::vector<std::string> Quests;

  static void DeclareFields(Fields<DailyQuestsTier> fields);
};

struct DailyQuestsGroup {
  std::vector<DailyQuestsTier> QuestsTiers;  // one for each quest of a day: one to three
  std::vector<std::string> Milestones;       // the ids of the quests that run for as long as this group is used

  static void DeclareFields(Fields<DailyQuestsGroup> fields);
};

// Each day has three quests, drawn from the three tiers of the current group.
struct DailyQuestsDescription : Description {
  using Description::Description;

  RequirementPointer Requirement;
  std::vector<DailyQuestsGroup> Groups;
  std::string QuestsSchedule;      // when it moves on, new quests are drawn
  std::string MilestonesSchedule;  // when it moves on, the next group takes its turn
  std::string Random;
  RewardPointer ResetReward;  // awarded when the next group takes its turn

  static void DeclareFields(Fields<DailyQuestsDescription> fields);
};

// The power goals: quests that the player does by getting more power.
struct TrophyRoadDescription : Description {
  using Description::Description;

  std::vector<std::string> Quests;
  RequirementPointer Requirement;

  static void DeclareFields(Fields<TrophyRoadDescription> fields);
};

}  // namespace Zendrik::Shared
