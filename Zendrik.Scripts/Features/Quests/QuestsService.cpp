#include "Zendrik.Scripts/Features/Quests/QuestsService.h"

#include <optional>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {

namespace {

const Engine::Services<QuestsService> services;

std::optional<std::int64_t> MilestoneTarget(const Shared::MilestonesComponent& chain, int index, Shared::IUser& user) {
  if (index < 0 || index >= std::ssize(chain.Milestones)) return std::nullopt;
  const Shared::TriggerPointer& trigger = chain.Milestones[static_cast<std::size_t>(index)].CompleteTrigger;
  const auto* const amount = dynamic_cast<const Shared::AmountTrigger*>(trigger.get());
  return amount ? std::optional(amount->AmountToMatch->GetLong(user)) : std::nullopt;
}

}  // namespace

float QuestsService::GetCurrentProgress(Shared::MilestonesComponent& milestones, std::int64_t amount) const {
  const std::optional<std::int64_t> target = MilestoneTarget(milestones, milestones.Index.Value(), _user);
  if (!target) return 1;
  const auto [reached, needed] = RearrangeQuestValues(amount, GetPreviousQuestMaxProgress(milestones), *target);
  return needed == 0 ? 1 : static_cast<float>(reached) / static_cast<float>(needed);
}

std::int64_t QuestsService::GetPreviousQuestMaxProgress(const Shared::MilestonesComponent& milestones) const {
  return MilestoneTarget(milestones, milestones.Index.Value() - 1, _user).value_or(0);
}

}  // namespace Zendrik::Game
