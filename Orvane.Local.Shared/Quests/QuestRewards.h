#pragma once

#include <string>

#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// The base of rewards that change the state of a quest. They don't check its current state.
struct QuestReward : Reward {
  struct Result : IAwardResult {
    Result(const Shared::QuestDescription& questDescription, const QuestStateDescription& state)
        : QuestDescription(questDescription), State(state) {}

    const Shared::QuestDescription& QuestDescription;
    const QuestStateDescription& State;  // what the reward should change it to; perhaps it has changed again since
  };

  std::string Quest;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<QuestReward> fields);

 private:
  // Changes the state of the quest, and returns the new one.
  virtual const QuestStateDescription& SetState(QuestData& quest) const = 0;
};

struct QuestActivateReward : QuestReward {
  const QuestStateDescription& SetState(QuestData& quest) const override;
};
struct QuestCompleteReward : QuestReward {
  const QuestStateDescription& SetState(QuestData& quest) const override;
};
struct QuestClaimReward : QuestReward {
  const QuestStateDescription& SetState(QuestData& quest) const override;
};
struct QuestDeactivateReward : QuestReward {
  const QuestStateDescription& SetState(QuestData& quest) const override;
};
struct QuestFailReward : QuestReward {
  const QuestStateDescription& SetState(QuestData& quest) const override;
};

}  // namespace Zendrik::Shared
