#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

// An action may have given several rewards, each of which is shown by a scenario. Adds the scenario of one reward. This
// scenario is played after the earlier ones. But if it and the one before it may both be played in parallel, they are
// played at the same time.
void AwardScenarioBatch::Add(AwardScenario next) {
  if (!next.Scenario) return;

  // Parallel scenarios are gathered in a group, until one comes that has to be played alone. `Finish` adds the last
  // group.
  if (next.Parallel) {
    if (!_group) _group = std::make_shared<ParallelScenario>();
    _group->Add(std::move(next.Scenario));
    return;
  }

  // `next` has to be played alone, after the group that was gathered before. If there is no group, _group is null, and
  // the first Enqueue adds nothing.
  if (!_sequence) _sequence = std::make_shared<SequenceScenario>();
  _sequence->Enqueue(std::exchange(_group, nullptr));
  _sequence->Enqueue(std::move(next.Scenario));
}

// Returns a single scenario, which plays all that were added.
AwardScenario AwardScenarioBatch::Finish() {
  const bool areAllParallel = !_sequence;
  if (areAllParallel) return {std::move(_group)};
  _sequence->Enqueue(std::move(_group));
  return {std::move(_sequence)};
}

}  // namespace Zendrik::Game
