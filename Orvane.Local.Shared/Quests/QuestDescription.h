#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

struct QuestDescription : Description {
  using Description::Description;

  TriggerPointer ActivateTrigger;
  TriggerPointer CompleteTrigger;
  TriggerPointer RewardTrigger;
  TriggerPointer FailTrigger;
  RewardPointer Reward;          // each time the reward trigger fires
  RewardPointer CompleteReward;  // on completion or, if it is claimable, when it is claimed
  bool Claimable = false;
  std::string SkipAction;
  std::string ClaimAction;

  static void DeclareFields(Fields<QuestDescription> fields);
};

// One of its quests is drawn.
struct DailyQuestsTier {
  std::vector<std::string> Quests;

  static void DeclareFields(Fields<DailyQuestsTier> fields);
};

struct DailyQuestsGroup {
  std::vector<DailyQuestsTier> QuestsTiers;  // one to three
  std::vector<std::string> Milestones;       // quests that are active for as long as the group is

  static void DeclareFields(Fields<DailyQuestsGroup> fields);
};

struct DailyQuestsDescription : Description {
  using Description::Description;

  RequirementPointer Requirement;
  std::vector<DailyQuestsGroup> Groups;
  std::string QuestsSchedule;      // its changes draw new quests
  std::string MilestonesSchedule;  // and this one's switch the group
  std::string Random;
  RewardPointer ResetReward;  // with every switch of the group

  static void DeclareFields(Fields<DailyQuestsDescription> fields);
};

struct TrophyRoadDescription : Description {
  using Description::Description;

  std::vector<std::string> Quests;
  RequirementPointer Requirement;

  static void DeclareFields(Fields<TrophyRoadDescription> fields);
};

}  // namespace Zendrik::Shared
