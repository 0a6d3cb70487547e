#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"

#include <cstdint>
#include <optional>
#include <vector>

#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

MilestonesComponent::MilestonesComponent(IUser& user, const std::vector<Milestone>& milestones)
    : Milestones(milestones),
      _user(user),
      _triggers(*this, "triggers", 1, {0, Count()}, [this](std::int32_t index) { return BuildTrigger(index); }) {}

// Returns the milestone with this index, or null if there is none.
const Milestone* MilestonesComponent::TryGetMilestone(int index) const {
  const bool exists = index >= 0 && index < Count();
  return exists ? &Milestones[static_cast<std::size_t>(index)] : nullptr;
}

// Creates the trigger of a milestone for this player. A stored state may have a trigger for a milestone that an update
// of the game has removed. Such a trigger never fires.
std::unique_ptr<TriggerData> MilestonesComponent::BuildTrigger(int index) const {
  const Milestone* const milestone = TryGetMilestone(index);
  const TriggerPointer& trigger = milestone ? milestone->CompleteTrigger : TriggerDescription::Never();
  return trigger->Build(_user);
}

// Returns the current milestone with its trigger, or nothing if the player has reached them all. The player's state
// only holds one trigger. If the stored trigger belongs to another milestone, or there is none, this creates the right
// one.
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

// Lets the trigger begin to count from 0, and call OnFire when it fires.
void MilestonesComponent::AttachTrigger(TriggerData& trigger) {
  // The trigger may fire before Attach returns. OnFire then removes it from the player's state. KeepRemoved keeps it in
  // memory until this function has returned.
  KeepRemoved keep;
  _fire = {};
  trigger.Detach();
  trigger.Reset();
  _fire = trigger.Fire.Listen(Framework::On<&MilestonesComponent::OnFire>(this));
  trigger.Attach();
}

// Stops the current trigger and removes it from the player's state.
void MilestonesComponent::ClearTriggers() {
  KeepRemoved keep;  // the trigger may be running, because OnFire calls this
  _fire = {};
  for (const auto& [index, trigger] : _triggers) {
    trigger.Detach();
    trigger.Reset();
  }
  _triggers.Clear();
}

// Called when the player has reached the current milestone. Gives them its reward, and goes on to the next milestone.
void MilestonesComponent::OnFire(IUser&, const TriggerDescription&) {
  // Stop listening to the trigger before giving the reward, because the reward may change what the trigger observes.
  // The trigger would then fire again, and the player would get the reward twice.
  _fire = {};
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
