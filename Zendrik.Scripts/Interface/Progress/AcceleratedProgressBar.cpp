#include "Zendrik.Scripts/Interface/Progress/AcceleratedProgressBar.h"

#include <algorithm>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Game {

// If the player comes from 5 to 25 points, and there are milestones at 10 and 20, the bar first moves from 5 to 10, and
// then from 10 to 20.
void AcceleratedProgressBarViewModel::CreateStepsFromQuests(const std::vector<Shared::Milestone>& milestones,
                                                            std::int64_t from, std::int64_t to,
                                                            const StepFactory& makeStep) {
  std::int64_t previousGoal = 0;
  for (int i = 0; i < std::ssize(milestones); ++i) {
    const auto* const trigger = dynamic_cast<const Shared::AmountTrigger*>(milestones[i].CompleteTrigger.get());
    if (!trigger) continue;  // this milestone has no amount to reach
    const std::int64_t goal = trigger->AmountToMatch->GetLong(_user);
    if (goal <= previousGoal) continue;  // it was already reached with the last milestone

    // How much of the way to this milestone is done, from 0 to 1.
    const auto progressAt = [&](std::int64_t amount) {
      return static_cast<float>(amount - previousGoal) / static_cast<float>(goal - previousGoal);
    };

    // Only the points between the last milestone and this one count here.
    const std::int64_t start = std::clamp(from, previousGoal, goal);
    const std::int64_t end = std::clamp(to, previousGoal, goal);
    if (start < end) EnqueueStep(makeStep(i, milestones[i], progressAt(start), progressAt(end)));
    previousGoal = goal;
  }
}

bool AcceleratedProgressBarViewModel::TryMoveNext() {
  const bool isLast = _stepIndex + 1 >= std::ssize(_steps);
  if (isLast) return false;
  ++_stepIndex;
  return true;
}

void AcceleratedProgressBarViewModel::CompleteSteps() {
  _stepIndex = 0;
  _steps.clear();
}

}  // namespace Zendrik::Game
