#include "Zendrik.Scripts/Interface/Progress/AcceleratedProgressBar.h"

#include <algorithm>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Game {

void AcceleratedProgressBarViewModel::CreateStepsFromQuests(const std::vector<Shared::Milestone>& milestones,
                                                            std::int64_t from, std::int64_t to,
                                                            const StepFactory& makeStep) {
  std::int64_t begin = 0;
  for (int i = 0; i < std::ssize(milestones); ++i) {
    const auto* const trigger = dynamic_cast<const Shared::AmountTrigger*>(milestones[i].CompleteTrigger.get());
    const std::int64_t end = trigger ? trigger->AmountToMatch->GetLong(_user) : begin;
    if (end <= begin) continue;
    const std::int64_t first = std::clamp(from, begin, end), last = std::clamp(to, begin, end);
    const auto share = [&](std::int64_t at) {
      return static_cast<float>(at - begin) / static_cast<float>(end - begin);
    };
    if (first < last) EnqueueStep(makeStep(i, milestones[i], share(first), share(last)));
    begin = end;
  }
}

bool AcceleratedProgressBarViewModel::TryMoveNext() {
  if (_stepIndex + 1 >= std::ssize(_steps)) return false;
  ++_stepIndex;
  return true;
}

void AcceleratedProgressBarViewModel::CompleteSteps() {
  _stepIndex = 0;
  _steps.clear();
}

}  // namespace Zendrik::Game
