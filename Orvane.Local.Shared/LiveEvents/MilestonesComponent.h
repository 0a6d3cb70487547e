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

// The player's way through the milestones of an event. There is one current milestone: when its trigger fires, the
// player gets its reward, and the next milestone becomes current.
//
// Each call of Activate resets the current trigger. So a trigger that counts something begins again at 0 whenever the
// player starts the game. To keep the progress, use a counter and a "have_amount" trigger, which waits until the
// counter is high enough.
struct MilestonesComponent : CompositeData {
  MilestonesComponent(IUser& user, const std::vector<Milestone>& milestones);

  const std::vector<Milestone>& Milestones;
  // The index of the current milestone. When the player has reached them all, this is how many there are.
  IntData Index{*this, "index", 0, std::max(Count(), 1)};

  Framework::Event<const Milestone&> OnNewQuest;              // the next milestone has become current
  Framework::Event<const Milestone&> OnBeforeQuestCompleted;  // a milestone is reached, and its reward comes now
  // The first argument is the milestone's index.
  Framework::Event<int, const Milestone&, const SharedAwardResult&> OnQuestCompleted;

  struct ActiveMilestone {
    const Shared::Milestone& Milestone;
    TriggerData& Trigger;
  };
  // Returns nothing if the player has reached all milestones. The first call for one adds its trigger to the state.
  std::optional<ActiveMilestone> TryGetActiveMilestone();

  // Between Activate and Deactivate, the player can reach milestones.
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
  Framework::Subscription _fireSubscription;
};

}  // namespace Zendrik::Shared
