#pragma once

#include <deque>
#include <memory>
#include <vector>

// What the player sees of a result that the rules have already made: a scenario is ticked once in a frame until it
// says that it has finished.
//
//   auto step = std::make_shared<SequenceScenario>();
//   step->Enqueue<WaitTimeScenario>(0.3f, true);
//   step->Enqueue<ActionScenario>([this] { Land(); }, true);
//   _scenarios.Enqueue(step);
//
// They are shared because one may be dropped by its owner in the middle of its own call.
namespace Zendrik::Game {

class IScenario {
 public:
  virtual ~IScenario() = default;

  // Whether the game has to wait for it before its next action.
  virtual bool NeedWait() const = 0;
  virtual void Start() {}
  // True when it has finished; it is then dropped.
  virtual bool EvaluateTick() = 0;
  // Ends it early, started or not, and lets go of what it drives. Never called after it has finished.
  virtual void ForceDestroy() {}
  // To its end state as fast as it can.
  virtual void SpeedUp() {}
};

using ScenarioPtr = std::shared_ptr<IScenario>;

// One that is told whether to be waited for.
class Scenario : public IScenario {
 public:
  explicit Scenario(bool needWait) : _needWait(needWait) {}

  bool NeedWait() const override { return _needWait; }

 private:
  const bool _needWait;
};

// One after the other; each is started right before its first tick, and any number may finish in one frame.
class SequenceScenario : public IScenario {
 public:
  // Null is passed over.
  void Enqueue(ScenarioPtr scenario);
  template <class T, class... Arguments>
  void Enqueue(Arguments&&... arguments) {
    Enqueue(ScenarioPtr(new T(std::forward<Arguments>(arguments)...)));
  }

  const ScenarioPtr& Current() const { return _current; }
  // The current one, then those that wait.
  std::vector<ScenarioPtr> Scenarios() const;
  bool IsComplete() const { return !_current && _scenarios.empty(); }

  bool NeedWait() const override;
  bool EvaluateTick() override;
  void ForceDestroy() override;
  // Holds for all that start until EndSpeedUp.
  void SpeedUp() override;
  void EndSpeedUp() { _isSpeedUpped = false; }

 private:
  ScenarioPtr _current;
  std::deque<ScenarioPtr> _scenarios;
  bool _isSpeedUpped = false;
};

class SequenceWaitCurrentScenario : public SequenceScenario {
 public:
  bool NeedWait() const override { return Current() && Current()->NeedWait(); }
};

// Side by side. Once it has been started, it starts what is added at once; it ticks its children either way.
class ParallelScenario : public IScenario {
 public:
  // Null is passed over.
  void Add(ScenarioPtr scenario);
  template <class T, class... Arguments>
  void Add(Arguments&&... arguments) {
    Add(ScenarioPtr(new T(std::forward<Arguments>(arguments)...)));
  }

  const std::vector<ScenarioPtr>& Scenarios() const { return _scenarios; }

  bool NeedWait() const override;
  void Start() override;
  bool EvaluateTick() override;
  void ForceDestroy() override;
  // Holds for all that are added until EndSpeedUp.
  void SpeedUp() override;
  void EndSpeedUp() { _isSpeedUpped = false; }

 private:
  std::vector<ScenarioPtr> _scenarios;
  bool _started = false;
  bool _isSpeedUpped = false;
};

}  // namespace Zendrik::Game
