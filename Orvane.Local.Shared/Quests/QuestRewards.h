#pragma once

#include <string>

#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// These rewards don't check the quest's current state.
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
  // Returns the new state.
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
