#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Plays scenarios: steps on the board, prizes, fights, flights of the camera. While NeedWait returns true, the player
// makes no further step.
class ScenariosService : public IDisposable {
 public:
  // Plays a scenario at once, at the same time as all others.
  void Add(ScenarioPtr scenario) { _parallelScenario.Add(std::move(scenario)); }
  void Enqueue(ScenarioPtr scenario) { _sequenceScenario.Enqueue(std::move(scenario)); }
  bool NeedWait() const { return _sequenceScenario.NeedWait() || _parallelScenario.NeedWait(); }
  // Speeds up all scenarios, and those that start before EndSpeedUp is called.
  void SpeedUp();
  void EndSpeedUp();
  void Start() { _parallelScenario.Start(); }
  // Returns all scenarios that haven't finished.
  std::vector<ScenarioPtr> Scenarios() const;
  void EvaluateTick();

  void Dispose() override;

 private:
  SequenceScenario _sequenceScenario;
  ParallelScenario _parallelScenario;
};

// For a service whose scenarios must end together with the service: its Dispose calls ForceDestroy.
class OwnScenarios {
 public:
  explicit OwnScenarios(ScenariosService& service) : _service(service) {}
  OwnScenarios(const OwnScenarios&) = delete;
  OwnScenarios& operator=(const OwnScenarios&) = delete;

  void Add(ScenarioPtr scenario) { _service.Add(Remember(std::move(scenario))); }
  void Enqueue(ScenarioPtr scenario) { _service.Enqueue(Remember(std::move(scenario))); }
  // Scenarios that others have added count too.
  bool NeedWait() const { return _service.NeedWait(); }
  // Ends all scenarios that were added here and haven't finished.
  void ForceDestroy();

 private:
  ScenarioPtr Remember(ScenarioPtr scenario);

  ScenariosService& _service;
  std::vector<std::weak_ptr<SequenceScenario>> _sequences;  // each holds one scenario that was added here
};

}  // namespace Zendrik::Game
