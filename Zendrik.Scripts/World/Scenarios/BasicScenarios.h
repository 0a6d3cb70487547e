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

// Calls a function, and finishes at once.
class ActionScenario : public Scenario {
 public:
  explicit ActionScenario(std::function<void()> action = {}, bool needWait = false)
      : Scenario(needWait), _action(std::move(action)) {}

  void Start() override;
  bool EvaluateTick() override { return true; }

 private:
  std::function<void()> _action;
};

// Lasts until the given function returns true.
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

// Starts a task, and lasts until the task has finished, failed or been cancelled. A failure is logged. If the scenario
// is destroyed earlier, the task is cancelled.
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

// Lets some time pass, before the next scenario of a sequence begins.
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

// Makes the next scenario of a sequence begin one frame later.
class SkipFrameScenario : public Scenario {
 public:
  SkipFrameScenario() : Scenario(true) {}

  void Start() override { _isDone = false; }
  // Returns false in the first frame, and true in the second.
  bool EvaluateTick() override { return std::exchange(_isDone, true); }

 private:
  bool _isDone = false;
};

// Calls a function in each frame of the given time, with the progress: 0.5 after half the time. The last value may be a
// little above 1.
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

// Plays a clip of an object's animation, and lasts until the clip has ended.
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

// Plays a clip backwards, from its last frame to its first. If `immediately` is true, it only shows the clip's first
// frame.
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

// Lasts until an object, such as a chest, has finished what it is doing. If the object is a component and is destroyed
// earlier, the scenario ends too. Any other object must exist for as long as the scenario.
class ProcessableObjectScenario : public Scenario {
 public:
  ProcessableObjectScenario(IProcessableObject* object, bool needWait) : Scenario(needWait) { Hold(object); }
  // The scenario gets its object by calling `getObject` when it starts.
  ProcessableObjectScenario(std::function<IProcessableObject*()> getObject, bool needWait)
      : Scenario(needWait), _getObject(std::move(getObject)) {}

  // Returns the object for which the scenario waits, or null if this object has been destroyed or has already finished.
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
