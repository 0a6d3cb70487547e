#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Engine {
class Animation;
}

// The simple scenarios from which all others are put together. Their times are in seconds, and pass only while the
// scenario is played. `needWait` tells whether the game has to wait until the scenario has finished.
namespace Zendrik::Game {

class ActionScenario : public Scenario {
 public:
  explicit ActionScenario(std::function<void()> action = {}, bool needWait = false)
      : Scenario(needWait), _action(std::move(action)) {}

  void Start() override;
  bool EvaluateTick() override { return true; }

 private:
  std::function<void()> _action;
};

class CustomScenario : public Scenario {
 public:
  CustomScenario(std::function<bool()> isFinished, bool needWait)
      : Scenario(needWait), _isFinished(std::move(isFinished)) {}

  bool EvaluateTick() override { return _isDestroyed || !_isFinished || _isFinished(); }
  void ForceDestroy() override { _isDestroyed = true; }

 private:
  std::function<bool()> _isFinished;
  bool _isDestroyed = false;
};

// Lasts until the task has finished, failed or been cancelled. A failure is logged.
class AwaitTaskScenario : public Scenario {
 public:
  using StartTask = std::function<Framework::Awaiter<>(Framework::CancellationToken)>;
  AwaitTaskScenario(StartTask start, bool needWait) : Scenario(needWait), _start(std::move(start)) {}

  void Start() override;
  bool EvaluateTick() override { return !_task || _task->IsCompleted() || _task->IsAbandoned(); }
  void ForceDestroy() override { _cancellation.Cancel(); }

 private:
  Framework::Awaiter<> Run();

  StartTask _start;
  Framework::CancellationSource _cancellation;
  std::optional<Framework::Awaiter<>> _task;
  Framework::Tasks _tasks;
};

class WaitTimeScenario : public Scenario {
 public:
  WaitTimeScenario(float duration, bool needWait) : Scenario(needWait), _duration(duration) {}

  void Start() override { _time = 0; }
  bool EvaluateTick() override;
  void ForceDestroy() override { _time = _duration; }
  void SpeedUp() override { _time = _duration; }

 private:
  float _duration;
  float _time = 0;
};

class SkipFrameScenario : public Scenario {
 public:
  SkipFrameScenario() : Scenario(true) {}

  void Start() override { _isDone = false; }
  // Returns false in the first frame, and true in the second.
  bool EvaluateTick() override { return std::exchange(_isDone, true); }

 private:
  bool _isDone = false;
};

// Calls `report` in each frame, with the progress from 0 to 1. The last value may be a little above 1.
class ProgressScenario : public Scenario {
 public:
  ProgressScenario(std::function<void(float)> report, float seconds, bool needWait)
      : Scenario(needWait), _report(std::move(report)), _seconds(seconds) {}

  void Start() override { _progress = 0; }
  bool EvaluateTick() override;
  void ForceDestroy() override { GoToEnd(); }
  void SpeedUp() override { GoToEnd(); }

 private:
  void GoToEnd();

  std::function<void(float)> _report;
  float _seconds;
  float _progress = 0;
};

class PlayAnimationScenario : public Scenario {
 public:
  PlayAnimationScenario(Engine::Ref<Engine::Animation> animation, std::string clipName, bool needWait)
      : Scenario(needWait), _animation(animation), _clipName(std::move(clipName)) {}

  bool EvaluateTick() override;
  void ForceDestroy() override;

 protected:
  float _speed = 1, _from = 0;

 private:
  Engine::Ref<Engine::Animation> _animation;
  std::string _clipName;
  bool _isPlayed = false;
};

// If `immediately` is true, only the clip's first frame is shown.
class PlayInvertAnimationScenario : public PlayAnimationScenario {
 public:
  PlayInvertAnimationScenario(Engine::Ref<Engine::Animation> animation, std::string clipName, bool immediately,
                              bool needWait);
};

// An object that does something by itself for a while: a chest opens, dice roll, a camera flies. IsCurrentProcess
// returns true until the object has finished that.
class IProcessableObject {
 public:
  virtual ~IProcessableObject() = default;

  virtual bool IsCurrentProcess() const = 0;
  virtual void SpeedUp() = 0;
};

// If the object is a component, the scenario also ends when it is destroyed. Any other object must exist for as long as
// the scenario.
class ProcessableObjectScenario : public Scenario {
 public:
  ProcessableObjectScenario(IProcessableObject* object, bool needWait) : Scenario(needWait) { Hold(object); }
  // `getObject` is called when the scenario starts.
  ProcessableObjectScenario(std::function<IProcessableObject*()> getObject, bool needWait)
      : Scenario(needWait), _getObject(std::move(getObject)) {}

  // Null if the object has been destroyed or has finished.
  IProcessableObject* ProcessableObject() const { return _entity && !*_entity ? nullptr : _object; }

  void Start() override;
  bool EvaluateTick() override;
  void ForceDestroy() override { Hold(nullptr); }
  void SpeedUp() override;

 private:
  void Hold(IProcessableObject* object);

  std::function<IProcessableObject*()> _getObject;
  IProcessableObject* _object = nullptr;
  std::optional<Engine::Ref<Engine::Entity>> _entity;  // the same object, if it is a component
};

}  // namespace Zendrik::Game
