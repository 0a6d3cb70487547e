#pragma once

#include <string>

#include "Orvane.Local.Shared/Quests/QuestStates.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Puts a quest into a state, whichever it is in.
struct QuestReward : Reward {
  struct Result : IAwardResult {
    Result(const Shared::QuestDescription& questDescription, const QuestStateDescription& state)
        : QuestDescription(questDescription), State(state) {}

    const Shared::QuestDescription& QuestDescription;
    const QuestStateDescription& State;  // the one that was asked for
  };

  std::string Quest;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<QuestReward> fields);

 private:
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
