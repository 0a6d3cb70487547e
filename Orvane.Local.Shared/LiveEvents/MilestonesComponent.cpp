#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"

#include <cstdint>
#include <optional>
#include <vector>

#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

MilestonesComponent::MilestonesComponent(IUser& user, const std::vector<Milestone>& milestones)
    : Milestones(milestones),
      _user(user),
      _triggers(*this, "triggers", 1, {0, Count()}, [this](std::int32_t index) { return BuildTrigger(index); }) {}

const Milestone* MilestonesComponent::TryGetMilestone(int index) const {
  const bool exists = index >= 0 && index < Count();
  return exists ? &Milestones[static_cast<std::size_t>(index)] : nullptr;
}

// A stored state may have a trigger for a milestone that an update has removed. Such a trigger never fires.
std::unique_ptr<TriggerData> MilestonesComponent::BuildTrigger(int index) const {
  const Milestone* const milestone = TryGetMilestone(index);
  const TriggerPointer& trigger = milestone ? milestone->CompleteTrigger : TriggerDescription::Never();
  return trigger->Build(_user);
}

// The player's state only holds one trigger. If that belongs to another milestone, it is replaced.
auto MilestonesComponent::TryGetActiveMilestone() -> std::optional<ActiveMilestone> {
  const int index = Index.Value();
  const Milestone* const milestone = TryGetMilestone(index);
  if (!milestone) return std::nullopt;

  if (TriggerData* trigger = _triggers.TryGetValue(index)) return ActiveMilestone{*milestone, *trigger};
  ClearTriggers();
  return ActiveMilestone{*milestone, _triggers.Add(index)};
}

void MilestonesComponent::Activate() {
  if (const auto active = TryGetActiveMilestone()) AttachTrigger(active->Trigger);
}

void MilestonesComponent::Reset() {
  Index.SetValue(0);
  ClearTriggers();
}

void MilestonesComponent::AttachTrigger(TriggerData& trigger) {
  // OnFire may remove the trigger before Attach returns. KeepRemoved keeps it in memory until this function is done.
  KeepRemoved keep;
  _fireSubscription = {};
  trigger.Detach();
  trigger.Reset();
  _fireSubscription = trigger.Fire.Listen(Framework::On<&MilestonesComponent::OnFire>(this));
  trigger.Attach();
}

// `_triggers` has at most one entry: the trigger of the current milestone, which fires when the player reaches it.
void MilestonesComponent::ClearTriggers() {
  KeepRemoved keep;  // the trigger may be running, because OnFire calls this
  _fireSubscription = {};
  for (const auto& [index, trigger] : _triggers) {
    trigger.Detach();
    trigger.Reset();
  }
  _triggers.Clear();
}

// The player has reached the current milestone.
void MilestonesComponent::OnFire(IUser&, const TriggerDescription&) {
  // The reward may change what the trigger observes, which would then fire again and give the reward twice.
  _fireSubscription = {};
  const int index = Index.Value();
  const Milestone* const milestone = TryGetMilestone(index);
  if (!milestone) return;

  OnBeforeQuestCompleted.Raise(*milestone);
  const SharedAwardResult result = milestone->CompleteReward->Award(_user);

  Index.SetValue(index + 1);
  ClearTriggers();
  if (const auto next = TryGetActiveMilestone()) {
    AttachTrigger(next->Trigger);
    OnNewQuest.Raise(next->Milestone);
  }

  OnQuestCompleted.Raise(index, *milestone, result);
}

}  // namespace Zendrik::Shared
