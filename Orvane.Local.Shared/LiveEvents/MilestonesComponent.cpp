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

const Milestone* MilestonesComponent::TryGetMilestone(int index) const {
  return index >= 0 && index < Count() ? &Milestones[static_cast<std::size_t>(index)] : nullptr;
}

std::unique_ptr<TriggerData> MilestonesComponent::BuildTrigger(int index) const {
  // The chain may have become shorter since the state was stored.
  const Milestone* milestone = TryGetMilestone(index);
  return (milestone ? milestone->CompleteTrigger : TriggerDescription::Never())->Build(_user);
}

auto MilestonesComponent::TryGetActiveMilestone() -> std::optional<ActiveMilestone> {
  const int index = Index.Value();
  const Milestone* milestone = TryGetMilestone(index);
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
  KeepRemoved keep;  // it may fire at once, and be followed by the next
  _fire = {};
  trigger.Detach();
  trigger.Reset();
  _fire = trigger.Fire.Listen(Framework::On<&MilestonesComponent::OnFire>(this));
  trigger.Attach();
}

void MilestonesComponent::ClearTriggers() {
  KeepRemoved keep;
  _fire = {};
  for (const auto& [index, trigger] : _triggers) {
    trigger.Detach();
    trigger.Reset();
  }
  _triggers.Clear();
}

void MilestonesComponent::OnFire(IUser&, const TriggerDescription&) {
  // First of all, or a reward that the trigger watches would have the milestone paid again.
  _fire = {};
  const int index = Index.Value();
  const Milestone* milestone = TryGetMilestone(index);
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
