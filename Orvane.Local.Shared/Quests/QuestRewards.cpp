/*
 * Rewards that change the state of a quest. Award looks the quest up for the player, and SetState
 * of the derived reward calls the matching QuestData function and names the state for the result.
 */
#include "Orvane.Local.Shared/Quests/QuestRewards.h"

#include <memory>

#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult QuestReward::Award(IUser& user) const {
  QuestData& quest = user.GetQuest(Quest);
  // This can set off more changes: Activate attaches the triggers again, and a CompleteTrigger
  // that fires at once completes the quest before this returns.
  const QuestStateDescription& state = SetState(quest);
  return std::make_unique<Result>(quest.Description, state);
}

void QuestReward::DeclareFields(Fields<QuestReward> fields) {
  fields("quest", &QuestReward::Quest);
}

const QuestStateDescription& QuestActivateReward::SetState(QuestData& quest) const {
  quest.Activate();
  return QuestStateDescription::Enum().Active;
}

const QuestStateDescription& QuestCompleteReward::SetState(QuestData& quest) const {
  // Also awards the CompleteReward first, unless the quest is claimable.
  quest.Complete();
  return QuestStateDescription::Enum().Complete;
}

const QuestStateDescription& QuestClaimReward::SetState(QuestData& quest) const {
  quest.Claim();
  return QuestStateDescription::Enum().Claimed;
}

const QuestStateDescription& QuestDeactivateReward::SetState(QuestData& quest) const {
  quest.Deactivate();
  return QuestStateDescription::Enum().Inactive;
}

const QuestStateDescription& QuestFailReward::SetState(QuestData& quest) const {
  quest.Fail();
  return QuestStateDescription::Enum().Failed;
}

}  // namespace Zendrik::Shared
