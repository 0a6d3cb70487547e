#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Frames/Time.h"

namespace Zendrik::Game {

void ActionScenario::Start() {
  if (_action) _action();
}

void AwaitTaskScenario::Start() {
  _task = Run();
  _tasks.Start(*_task);
}

// The task belongs to `_tasks`, and so ends with this scenario at the latest.
Framework::Awaiter<> AwaitTaskScenario::Run() {
  co_await _tasks.Own(_start(_cancellation.Token()));
}

bool WaitTimeScenario::EvaluateTick() {
  _time += Engine::Time::Delta();
  return _time >= _duration;
}

bool ProgressScenario::EvaluateTick() {
  _progress = _seconds > 0 ? _progress + Engine::Time::Delta() / _seconds : 1;
  _report(_progress);
  return _progress >= 1;
}

void ProgressScenario::GoToEnd() {
  _progress = 1;
  _report(_progress);
}

// Called in each frame, until it returns true.
bool PlayAnimationScenario::EvaluateTick() {
  if (!_animation) return true;  // the object has been destroyed
  if (_isPlayed) return !_animation->IsPlaying(_clipName);

  _isPlayed = true;
  Engine::ClipState* const state = _animation->State(_clipName);
  if (!state) return true;          // there is no such clip
  state->Speed = _speed;            // 1, or -1 to play the clip backwards
  state->SetNormalizedTime(_from);  // 0 begins at the first frame of the clip, and 1 at the last one
  _animation->Play(_clipName);
  return false;
}

void PlayAnimationScenario::ForceDestroy() {
  const auto animation = std::exchange(_animation, nullptr);
  if (animation) animation->Stop(_clipName);
}

PlayInvertAnimationScenario::PlayInvertAnimationScenario(Engine::Ref<Engine::Animation> animation, std::string clipName,
                                                         bool immediately, bool needWait)
    : PlayAnimationScenario(animation, std::move(clipName), needWait) {
  _speed = -1;
  _from = immediately ? 0 : 1;  // backwards from its start, a clip has ended at once
}

// If the object is a component, `_entity` tells later whether it still exists.
void ProcessableObjectScenario::Hold(IProcessableObject* object) {
  _object = object;
  _entity.reset();
  auto* const entity = dynamic_cast<Engine::Entity*>(object);
  if (entity) _entity = entity;
}

void ProcessableObjectScenario::Start() {
  if (!_object && _getObject) Hold(_getObject());
}

bool ProcessableObjectScenario::EvaluateTick() {
  const bool isBusy = ProcessableObject() && _object->IsCurrentProcess();
  if (isBusy) return false;
  Hold(nullptr);  // forgets the object, which may be destroyed from now on
  return true;
}

void ProcessableObjectScenario::SpeedUp() {
  if (ProcessableObject()) _object->SpeedUp();
  Hold(nullptr);
}

}  // namespace Zendrik::Game
