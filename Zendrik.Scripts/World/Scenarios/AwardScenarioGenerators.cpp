#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

// Neighbours that are `Parallel` are played at the same time, and all others one after the other.
void AwardScenarioBatch::Add(AwardScenario next) {
  if (!next.Scenario) return;

  if (next.Parallel) {
    if (!_group) _group = std::make_shared<ParallelScenario>();
    _group->Add(std::move(next.Scenario));
    return;
  }

  // This scenario has to be played alone, after the group that was collected before it.
  if (!_sequence) _sequence = std::make_shared<SequenceScenario>();
  if (_group) _sequence->Enqueue(std::exchange(_group, nullptr));
  _sequence->Enqueue(std::move(next.Scenario));
}

AwardScenario AwardScenarioBatch::Finish() {
  const bool areAllParallel = !_sequence;
  if (areAllParallel) return {std::move(_group)};
  _sequence->Enqueue(std::move(_group));  // those that were added last, if they may be played at the same time
  return {std::move(_sequence)};
}

}  // namespace Zendrik::Game
