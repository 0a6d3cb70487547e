#pragma once

#include <deque>
#include <memory>
#include <vector>

// A scenario is something that is played over some frames, such as a step on the board: the character walks, a chest
// opens, a prize flies into its counter. The rules have made the result before, and a scenario only shows it. In each
// frame, the scenario is advanced by a call of EvaluateTick, until this function returns true. Small scenarios are put
// together to larger ones, and ScenariosService plays them:
//
//   auto step = std::make_shared<SequenceScenario>();
//   step->Enqueue<WaitTimeScenario>(0.3f, true);
//   step->Enqueue<ActionScenario>([this] { Land(); }, true);
//   _scenarios.Enqueue(step);
//
// Scenarios are kept by shared pointers, as the owner of a scenario may remove it while one of its functions still
// runs.
namespace Zendrik::Game {

class IScenario {
 public:
  virtual ~IScenario() = default;

  // If this is true, the game waits until the scenario has finished. On the board, for example, the player makes no
  // further step.
  virtual bool NeedWait() const = 0;
  // Called once, before the first EvaluateTick.
  virtual void Start() {}
  // Shows the next frame. Returns true if the scenario has finished; its owner then removes it.
  virtual bool EvaluateTick() = 0;
  // Ends the scenario early, whether it has started or not. Objects that it has moved mostly stay there.
  virtual void ForceDestroy() {}
  // Goes to the end as soon as possible, because the player doesn't want to wait.
  virtual void SpeedUp() {}
};

using ScenarioPtr = std::shared_ptr<IScenario>;

class Scenario : public IScenario {
 public:
  explicit Scenario(bool needWait) : _needWait(needWait) {}

  bool NeedWait() const override { return _needWait; }

 private:
  const bool _needWait;
};

// Several of the scenarios may finish in the same frame.
class SequenceScenario : public IScenario {
 public:
  // Null adds nothing.
  void Enqueue(ScenarioPtr scenario);
  template <class T, class... Arguments>
  void Enqueue(Arguments&&... arguments) {
    Enqueue(ScenarioPtr(new T(std::forward<Arguments>(arguments)...)));
  }

  // Null before the first scenario and after the last.
  const ScenarioPtr& Current() const { return _current; }
  // The current scenario, followed by those that haven't started yet.
  std::vector<ScenarioPtr> Scenarios() const;
  bool IsComplete() const { return !_current && _scenarios.empty(); }

  bool NeedWait() const override;
  bool EvaluateTick() override;
  void ForceDestroy() override;
  // Speeds up the current scenario, and each one that starts before EndSpeedUp is called.
  void SpeedUp() override;
  void EndSpeedUp() { _isSpeedUpped = false; }

 private:
  ScenarioPtr StartNext();

  ScenarioPtr _current;
  std::deque<ScenarioPtr> _scenarios;  // those that haven't started yet
  bool _isSpeedUpped = false;
};

// For a plain SequenceScenario, the game also waits if only a later scenario needs that.
class SequenceWaitCurrentScenario : public SequenceScenario {
 public:
  bool NeedWait() const override { return Current() && Current()->NeedWait(); }
};

// A scenario that is added after Start is started at once.
class ParallelScenario : public IScenario {
 public:
  // Null adds nothing.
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
  // Speeds up all scenarios, and each one that is added before EndSpeedUp is called.
  void SpeedUp() override;
  void EndSpeedUp() { _isSpeedUpped = false; }

 private:
  std::vector<ScenarioPtr> _scenarios;
  bool _started = false;
  bool _isSpeedUpped = false;
};

}  // namespace Zendrik::Game
