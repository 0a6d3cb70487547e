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

// The leaves of which scenarios are put together. Time is the game's, and passes only while they are ticked.
namespace Zendrik::Game {

// Does something as it starts.
class ActionScenario : public Scenario {
 public:
  explicit ActionScenario(std::function<void()> action = {}, bool needWait = false)
      : Scenario(needWait), _action(std::move(action)) {}

  void Start() override;
  bool EvaluateTick() override { return true; }

 private:
  std::function<void()> _action;
};

// Lasts until a condition holds.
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

// Lasts until a task is over in whatever way; a failure is logged. The task ends with the scenario at the latest.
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
  bool EvaluateTick() override { return std::exchange(_isDone, true); }

 private:
  bool _isDone = false;
};

// Reports the share of a time that has passed; the last report may lie above 1.
class ProgressScenario : public Scenario {
 public:
  ProgressScenario(std::function<void(float)> report, float seconds, bool needWait)
      : Scenario(needWait), _report(std::move(report)), _seconds(seconds) {}

  void Start() override { _progress = 0; }
  bool EvaluateTick() override;
  void ForceDestroy() override { _report(_progress = 1); }
  void SpeedUp() override { _report(_progress = 1); }

 private:
  std::function<void(float)> _report;
  float _seconds;
  float _progress = 0;
};

// Plays a clip from its first tick to the clip's end.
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

// The same backwards; immediately means straight to its first frame.
class PlayInvertAnimationScenario : public PlayAnimationScenario {
 public:
  PlayInvertAnimationScenario(Engine::Ref<Engine::Animation> animation, std::string clipName, bool immediately,
                              bool needWait);
};

// Something that runs a process of its own: a chest that opens, dice that fall, a camera on its way.
class IProcessableObject {
 public:
  virtual ~IProcessableObject() = default;

  virtual bool IsCurrentProcess() const = 0;
  virtual void SpeedUp() = 0;
};

// Lasts as long as the object's process. An object that is a component may be destroyed meanwhile; any other has to
// outlive the scenario.
class ProcessableObjectScenario : public Scenario {
 public:
  ProcessableObjectScenario(IProcessableObject* object, bool needWait) : Scenario(needWait) { Hold(object); }
  // The object is asked for at the start.
  ProcessableObjectScenario(std::function<IProcessableObject*()> getObject, bool needWait)
      : Scenario(needWait), _getObject(std::move(getObject)) {}

  IProcessableObject* ProcessableObject() const { return _entity && !*_entity ? nullptr : _object; }

  void Start() override;
  bool EvaluateTick() override;
  void ForceDestroy() override { Hold(nullptr); }
  void SpeedUp() override;

 private:
  void Hold(IProcessableObject* object);

  std::function<IProcessableObject*()> _getObject;
  IProcessableObject* _object = nullptr;
  std::optional<Engine::Ref<Engine::Entity>> _entity;
};

}  // namespace Zendrik::Game
