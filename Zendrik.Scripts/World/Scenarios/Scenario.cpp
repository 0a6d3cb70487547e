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
  return (_current && _current->NeedWait()) || std::ranges::any_of(_scenarios, &IScenario::NeedWait);
}

bool SequenceScenario::EvaluateTick() {
  while (!IsComplete()) {
    const bool isNew = !_current;
    if (isNew) {
      _current = std::move(_scenarios.front());
      _scenarios.pop_front();
    }
    const ScenarioPtr current = _current;
    if (isNew) current->Start();
    if (isNew && _current && _isSpeedUpped) current->SpeedUp();
    if (!_current || !current->EvaluateTick()) break;
    _current = nullptr;
  }
  return IsComplete();
}

void SequenceScenario::ForceDestroy() {
  if (const ScenarioPtr current = std::exchange(_current, nullptr)) current->ForceDestroy();
  for (const ScenarioPtr& queued : std::exchange(_scenarios, {})) queued->ForceDestroy();
}

void SequenceScenario::SpeedUp() {
  if (!std::exchange(_isSpeedUpped, true) && _current) ScenarioPtr(_current)->SpeedUp();
}

void ParallelScenario::Add(ScenarioPtr scenario) {
  if (!scenario) return;
  _scenarios.push_back(scenario);
  if (!_started) return;
  scenario->Start();
  if (_isSpeedUpped) scenario->SpeedUp();
}

bool ParallelScenario::NeedWait() const {
  return std::ranges::any_of(_scenarios, &IScenario::NeedWait);
}

void ParallelScenario::Start() {
  _started = true;
  // What a child adds meanwhile is started by the adding.
  for (std::size_t i = 0, count = _scenarios.size(); i < std::min(count, _scenarios.size()); ++i) {
    ScenarioPtr(_scenarios[i])->Start();
  }
}

bool ParallelScenario::EvaluateTick() {
  for (std::size_t i = 0; i < _scenarios.size();) {
    const ScenarioPtr child = _scenarios[i];
    if (!child->EvaluateTick()) {
      ++i;
    } else if (i < _scenarios.size() && _scenarios[i] == child) {
      _scenarios.erase(_scenarios.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }
  return _scenarios.empty();
}

void ParallelScenario::ForceDestroy() {
  for (const ScenarioPtr& child : std::exchange(_scenarios, {})) child->ForceDestroy();
}

void ParallelScenario::SpeedUp() {
  if (std::exchange(_isSpeedUpped, true)) return;
  for (std::size_t i = 0; i < _scenarios.size(); ++i) ScenarioPtr(_scenarios[i])->SpeedUp();
}

}  // namespace Zendrik::Game
