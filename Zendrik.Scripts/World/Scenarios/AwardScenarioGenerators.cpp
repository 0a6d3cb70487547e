#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

// Adds the scenario that shows the next reward of an action. It is played after the scenarios that were added before,
// or together with the last of them if both may be played in parallel.
void AwardScenarioBatch::Add(AwardScenario next) {
  if (!next.Scenario) return;

  if (next.Parallel) {
    // Put the scenario into the group of those that are played together. The group ends with the next scenario that has
    // to be played alone.
    if (!_group) _group = std::make_shared<ParallelScenario>();
    _group->Add(std::move(next.Scenario));
    return;
  }

  // Play the group first, if there is one, and then this scenario alone.
  if (!_sequence) _sequence = std::make_shared<SequenceScenario>();
  if (_group) _sequence->Enqueue(std::exchange(_group, nullptr));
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
