#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// Plays the scenarios of the whole game, unless it is paused. While it needs waiting for, the board makes no action.
class ScenariosService : public IDisposable {
 public:
  // Beside everything else.
  void Add(ScenarioPtr scenario) { _parallelScenario.Add(std::move(scenario)); }
  // After what was enqueued before.
  void Enqueue(ScenarioPtr scenario) { _sequenceScenario.Enqueue(std::move(scenario)); }
  bool NeedWait() const { return _sequenceScenario.NeedWait() || _parallelScenario.NeedWait(); }
  void SpeedUp();
  void EndSpeedUp();
  void Start() { _parallelScenario.Start(); }
  std::vector<ScenarioPtr> Scenarios() const;
  void EvaluateTick();

  void Dispose() override;

 private:
  SequenceScenario _sequenceScenario;
  ParallelScenario _parallelScenario;
};

// For a service that ends before the player of scenarios does: what it has handed in ends with it.
class OwnScenarios {
 public:
  explicit OwnScenarios(ScenariosService& service) : _service(service) {}
  OwnScenarios(const OwnScenarios&) = delete;
  OwnScenarios& operator=(const OwnScenarios&) = delete;

  void Add(ScenarioPtr scenario) { _service.Add(Remember(std::move(scenario))); }
  void Enqueue(ScenarioPtr scenario) { _service.Enqueue(Remember(std::move(scenario))); }
  // Anybody's.
  bool NeedWait() const { return _service.NeedWait(); }
  // To be called when the owner is disposed.
  void ForceDestroy();

 private:
  ScenarioPtr Remember(ScenarioPtr scenario);

  ScenariosService& _service;
  std::vector<std::weak_ptr<SequenceScenario>> _handedIn;
};

}  // namespace Zendrik::Game
