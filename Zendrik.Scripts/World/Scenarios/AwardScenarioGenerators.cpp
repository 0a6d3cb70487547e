#include "Zendrik.Scripts/World/Scenarios/AwardScenarioGenerators.h"

namespace Zendrik::Game {

void AwardScenarioBatch::Add(AwardScenario next) {
  if (!next.Scenario) return;
  if (next.Parallel) {
    if (!_group) _group = std::make_shared<ParallelScenario>();
    _group->Add(std::move(next.Scenario));
    return;
  }
  if (!_sequence) _sequence = std::make_shared<SequenceScenario>();
  _sequence->Enqueue(std::exchange(_group, nullptr));
  _sequence->Enqueue(std::move(next.Scenario));
}

AwardScenario AwardScenarioBatch::Finish() {
  if (!_sequence) return {std::move(_group)};
  _sequence->Enqueue(std::move(_group));
  return {std::move(_sequence)};
}

}  // namespace Zendrik::Game
