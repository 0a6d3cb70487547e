#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

class ScenariosServiceController : public IScopeTickable<LobbyInstaller> {
 public:
  explicit ScenariosServiceController(ScenariosService& scenarios) : _scenarios(scenarios) {}

  void ScopeTick() override { _scenarios.EvaluateTick(); }

 private:
  ScenariosService& _scenarios;
};

const Services<ScenariosService, ScenariosServiceController> services;

}  // namespace

void ScenariosService::SpeedUp() {
  _parallelScenario.SpeedUp();
  _sequenceScenario.SpeedUp();
}

void ScenariosService::EndSpeedUp() {
  _parallelScenario.EndSpeedUp();
  _sequenceScenario.EndSpeedUp();
}

std::vector<ScenarioPtr> ScenariosService::Scenarios() const {
  std::vector<ScenarioPtr> all = _parallelScenario.Scenarios();
  for (ScenarioPtr& scenario : _sequenceScenario.Scenarios()) all.push_back(std::move(scenario));
  return all;
}

void ScenariosService::EvaluateTick() {
  _parallelScenario.EvaluateTick();
  _sequenceScenario.EvaluateTick();
}

void ScenariosService::Dispose() {
  _parallelScenario.ForceDestroy();
  _sequenceScenario.ForceDestroy();
}

ScenarioPtr OwnScenarios::Remember(ScenarioPtr scenario) {
  // A sequence that was destroyed is empty, and so finishes at its next tick.
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(std::move(scenario));
  std::erase_if(_handedIn, [](const auto& each) { return each.expired(); });
  _handedIn.push_back(sequence);
  return sequence;
}

void OwnScenarios::ForceDestroy() {
  for (const auto& each : std::exchange(_handedIn, {})) {
    if (const auto sequence = each.lock()) sequence->ForceDestroy();
  }
}

}  // namespace Zendrik::Game
