#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

#include <algorithm>
#include <utility>

namespace Zendrik::Game {

void SequenceScenario::Enqueue(ScenarioPtr scenario) {
  if (scenario) _scenarios.push_back(std::move(scenario));
}

std::vector<ScenarioPtr> SequenceScenario::Scenarios() const {
  std::vector<ScenarioPtr> all(_scenarios.begin(), _scenarios.end());
  if (_current) all.insert(all.begin(), _current);
  return all;
}

bool SequenceScenario::NeedWait() const {
  const bool needsCurrent = _current && _current->NeedWait();
  return needsCurrent || std::ranges::any_of(_scenarios, &IScenario::NeedWait);
}

bool SequenceScenario::EvaluateTick() {
  while (!IsComplete()) {
    // `current` keeps the scenario in memory, because the scenario may call ForceDestroy of this sequence.
    const ScenarioPtr current = _current ? _current : StartNext();
    const bool wasEmptied = !_current;  // ForceDestroy was called while the scenario started
    if (wasEmptied) break;

    const bool hasFinished = current->EvaluateTick();
    if (!hasFinished) break;
    _current = nullptr;  // the loop goes on with the next scenario
  }
  return IsComplete();
}

ScenarioPtr SequenceScenario::StartNext() {
  const ScenarioPtr next = std::move(_scenarios.front());
  _scenarios.pop_front();
  _current = next;
  next->Start();

  const bool wasEmptied = !_current;  // the scenario may have called ForceDestroy of this sequence
  if (!wasEmptied && _isSpeedUpped) next->SpeedUp();
  return next;
}

// `_current` and `_scenarios` are emptied first, because a scenario may use this sequence while it is being ended.
void SequenceScenario::ForceDestroy() {
  const ScenarioPtr current = std::exchange(_current, nullptr);
  if (current) current->ForceDestroy();
  for (const ScenarioPtr& queued : std::exchange(_scenarios, {})) queued->ForceDestroy();
}

void SequenceScenario::SpeedUp() {
  if (_isSpeedUpped) return;
  _isSpeedUpped = true;
  const ScenarioPtr current = _current;  // holds the scenario, even if its SpeedUp destroys this sequence
  if (current) current->SpeedUp();
}

void ParallelScenario::Add(ScenarioPtr scenario) {
  if (!scenario) return;
  _scenarios.push_back(scenario);
  if (!_started) return;  // Start will start it

  scenario->Start();
  if (_isSpeedUpped) scenario->SpeedUp();  // the player doesn't want to wait
}

bool ParallelScenario::NeedWait() const {
  return std::ranges::any_of(_scenarios, &IScenario::NeedWait);
}

void ParallelScenario::Start() {
  _started = true;  // from now on, Add starts each new scenario itself

  // While a scenario starts, it may add others, which must not be started again here. It may also call ForceDestroy,
  // which empties the list.
  const std::size_t countBefore = _scenarios.size();
  for (std::size_t i = 0; i < countBefore && i < _scenarios.size(); ++i) {
    const ScenarioPtr scenario = _scenarios[i];
    scenario->Start();
  }
}

bool ParallelScenario::EvaluateTick() {
  std::size_t i = 0;
  while (i < _scenarios.size()) {
    const ScenarioPtr scenario = _scenarios[i];
    const bool hasFinished = scenario->EvaluateTick();
    if (!hasFinished) {
      ++i;
      continue;
    }
    // The list may have been emptied meanwhile, because a scenario can call ForceDestroy.
    const bool isStillInList = i < _scenarios.size() && _scenarios[i] == scenario;
    if (isStillInList) _scenarios.erase(_scenarios.begin() + static_cast<std::ptrdiff_t>(i));
  }
  return _scenarios.empty();
}

void ParallelScenario::ForceDestroy() {
  for (const ScenarioPtr& child : std::exchange(_scenarios, {})) child->ForceDestroy();
}

void ParallelScenario::SpeedUp() {
  if (_isSpeedUpped) return;
  _isSpeedUpped = true;  // Add speeds up the scenarios that come later

  // A scenario may add others during this loop. If Add speeds them up, the loop does so again, which does no harm.
  for (std::size_t i = 0; i < _scenarios.size(); ++i) {
    const ScenarioPtr scenario = _scenarios[i];
    scenario->SpeedUp();
  }
}

}  // namespace Zendrik::Game
