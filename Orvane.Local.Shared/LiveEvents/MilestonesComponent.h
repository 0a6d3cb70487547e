#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// Runs a chain of milestones: when the current one's trigger fires, its reward is awarded and the next one is current.
//
// The trigger starts afresh at every activation, so also with every session. Progress that is to last is kept in a
// counter, which a "have_amount" trigger watches.
struct MilestonesComponent : CompositeData {
  MilestonesComponent(IUser& user, const std::vector<Milestone>& milestones);

  const std::vector<Milestone>& Milestones;
  IntData Index{*this, "index", 0, std::max(Count(), 1)};  // their number once the chain is done

  Framework::Event<const Milestone&> OnNewQuest;
  Framework::Event<const Milestone&> OnBeforeQuestCompleted;
  // With the milestone's index.
  Framework::Event<int, const Milestone&, const SharedAwardResult&> OnQuestCompleted;

  struct ActiveMilestone {
    const Shared::Milestone& Milestone;
    TriggerData& Trigger;
  };
  // Asking adds the trigger to the state.
  std::optional<ActiveMilestone> TryGetActiveMilestone();

  void Activate();
  void Deactivate() { ClearTriggers(); }
  void Reset();

 private:
  int Count() const { return static_cast<int>(Milestones.size()); }
  const Milestone* TryGetMilestone(int index) const;
  std::unique_ptr<TriggerData> BuildTrigger(int index) const;
  void AttachTrigger(TriggerData& trigger);
  void ClearTriggers();
  void OnFire(IUser& user, const TriggerDescription& trigger);

  IUser& _user;
  DictionaryData<std::int32_t, TriggerData> _triggers;
  Framework::Subscription _fire;
};

}  // namespace Zendrik::Shared
