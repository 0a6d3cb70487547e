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

  // Returns true if the game must not go on before this scenario has finished: the player makes no further step until
  // then.
  virtual bool NeedWait() const = 0;
  // Starts the scenario. Called once, right before the first EvaluateTick.
  virtual void Start() {}
  // Shows the next frame. Returns true if the scenario has finished; its owner then removes it.
  virtual bool EvaluateTick() = 0;
  // Ends the scenario early, whether it has started or not. Objects that the scenario has moved stay where they are.
  // This function isn't called after the scenario has finished.
  virtual void ForceDestroy() {}
  // Makes the scenario reach its end as soon as possible, because the player doesn't want to wait.
  virtual void SpeedUp() {}
};

using ScenarioPtr = std::shared_ptr<IScenario>;

// Most scenarios derive from this class. Whoever creates a scenario decides whether the game has to wait for it.
class Scenario : public IScenario {
 public:
  explicit Scenario(bool needWait) : _needWait(needWait) {}

  bool NeedWait() const override { return _needWait; }

 private:
  const bool _needWait;
};

// Plays scenarios one after the other. Each is started right before its first tick. Several may finish in the same
// frame.
class SequenceScenario : public IScenario {
 public:
  // Adds a scenario, which is played after those that were added before. Null adds nothing.
  void Enqueue(ScenarioPtr scenario);
  template <class T, class... Arguments>
  void Enqueue(Arguments&&... arguments) {
    Enqueue(ScenarioPtr(new T(std::forward<Arguments>(arguments)...)));
  }

  // The scenario that is played now; null before the first one and after the last.
  const ScenarioPtr& Current() const { return _current; }
  // Returns the current scenario, followed by those that haven't started yet.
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

// A sequence for which the game waits only while the current scenario needs that. For a SequenceScenario, the game also
// waits if only a later scenario needs it.
class SequenceWaitCurrentScenario : public SequenceScenario {
 public:
  bool NeedWait() const override { return Current() && Current()->NeedWait(); }
};

// Plays scenarios at the same time. `Start` starts those that were added before. A scenario that is added later is
// started at once.
class ParallelScenario : public IScenario {
 public:
  // Adds a scenario. Null adds nothing.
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
