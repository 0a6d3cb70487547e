#include "Zendrik.Scripts/Features/Quests/QuestsService.h"

#include <optional>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Game {

namespace {

const Engine::Services<QuestsService> services;

// Returns how many points the player needs for the milestone, or nothing if there is no such milestone.
std::optional<std::int64_t> MilestoneTarget(const Shared::MilestonesComponent& milestones, int index,
                                            Shared::IUser& user) {
  if (index < 0 || index >= std::ssize(milestones.Milestones)) return std::nullopt;
  const Shared::TriggerPointer& trigger = milestones.Milestones[static_cast<std::size_t>(index)].CompleteTrigger;
  const auto* const amountTrigger = dynamic_cast<const Shared::AmountTrigger*>(trigger.get());
  if (!amountTrigger) return std::nullopt;
  return amountTrigger->AmountToMatch->GetLong(user);
}

}  // namespace

float QuestsService::GetCurrentProgress(Shared::MilestonesComponent& milestones, std::int64_t amount) const {
  const std::optional<std::int64_t> target = MilestoneTarget(milestones, milestones.Index.Value(), _user);
  if (!target) return 1;  // all milestones are reached

  // With 120 points, and milestones at 100 and 150, the player has reached 20 of 50 points.
  const std::int64_t previousTarget = GetPreviousQuestMaxProgress(milestones);
  const auto [reached, needed] = RearrangeQuestValues(amount, previousTarget, *target);
  if (needed == 0) return 1;  // both milestones are reached by the same amount
  return static_cast<float>(reached) / static_cast<float>(needed);
}

std::int64_t QuestsService::GetPreviousQuestMaxProgress(const Shared::MilestonesComponent& milestones) const {
  return MilestoneTarget(milestones, milestones.Index.Value() - 1, _user).value_or(0);
}

}  // namespace Zendrik::Game
