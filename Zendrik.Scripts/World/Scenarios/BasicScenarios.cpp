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

Framework::Awaiter<> AwaitTaskScenario::Run() {
  co_await _tasks.Own(_start(_cancellation.Token()));
}

bool WaitTimeScenario::EvaluateTick() {
  return _duration <= (_time += Engine::Time::Delta());
}

bool ProgressScenario::EvaluateTick() {
  _progress = _seconds > 0 ? _progress + Engine::Time::Delta() / _seconds : 1;
  _report(_progress);
  return _progress >= 1;
}

bool PlayAnimationScenario::EvaluateTick() {
  if (!_animation) return true;
  if (std::exchange(_isPlayed, true)) return !_animation->IsPlaying(_clipName);
  Engine::ClipState* const state = _animation->State(_clipName);
  if (!state) return true;
  state->Speed = _speed;
  state->SetNormalizedTime(_from);
  _animation->Play(_clipName);
  return false;
}

void PlayAnimationScenario::ForceDestroy() {
  if (const auto animation = std::exchange(_animation, nullptr)) animation->Stop(_clipName);
}

PlayInvertAnimationScenario::PlayInvertAnimationScenario(Engine::Ref<Engine::Animation> animation, std::string clipName,
                                                         bool immediately, bool needWait)
    : PlayAnimationScenario(animation, std::move(clipName), needWait) {
  _speed = -1;
  _from = immediately ? 0 : 1;
}

void ProcessableObjectScenario::Hold(IProcessableObject* object) {
  _object = object;
  _entity.reset();
  if (auto* const entity = dynamic_cast<Engine::Entity*>(object)) _entity = entity;
}

void ProcessableObjectScenario::Start() {
  if (!_object && _getObject) Hold(_getObject());
}

bool ProcessableObjectScenario::EvaluateTick() {
  if (ProcessableObject() && _object->IsCurrentProcess()) return false;
  Hold(nullptr);
  return true;
}

void ProcessableObjectScenario::SpeedUp() {
  if (ProcessableObject()) _object->SpeedUp();
  Hold(nullptr);
}

}  // namespace Zendrik::Game
