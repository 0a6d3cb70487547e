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

// Puts the scenario into a sequence of its own, which ForceDestroy can empty. An empty sequence counts as finished, and
// so the ScenariosService removes it. Some scenarios can't be ended early by themselves.
ScenarioPtr OwnScenarios::Remember(ScenarioPtr scenario) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(std::move(scenario));

  std::erase_if(_sequences, [](const auto& earlier) { return earlier.expired(); });
  _sequences.push_back(sequence);
  return sequence;
}

void OwnScenarios::ForceDestroy() {
  for (const auto& remembered : std::exchange(_sequences, {})) {
    const std::shared_ptr<SequenceScenario> sequence = remembered.lock();
    if (sequence) sequence->ForceDestroy();  // otherwise, it has already finished
  }
}

}  // namespace Zendrik::Game
