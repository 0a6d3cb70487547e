#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CameraScenariosMono, CameraTransitionScenario, CameraMovementEventMono, CameraShakeEventMono,
                       CameraShakeSystem>
    classes;

constexpr float ShakeSeconds = 0.8f;

}  // namespace

void CameraScenariosMono::DeclareFields(Framework::Fields<CameraScenariosMono> fields) {
  Framework::Members<&CameraScenariosMono::RootAnimation, &CameraScenariosMono::AnimationScenarios>()(fields);
}

void CameraScenariosMono::Play(ScenarioType type) {
  const auto index = static_cast<std::size_t>(type);
  if (index >= AnimationScenarios.size()) throw Framework::IndexError();
  _scenario = &AnimationScenarios[index];
  _currentTime = 0;
  DataBinding::AnimationExtension::PlayFromStart(*RootAnimation, _scenario->ClipName);
}

void CameraScenariosMono::Stop() {
  if (_scenario) DataBinding::AnimationExtension::Reset(*RootAnimation, std::exchange(_scenario, nullptr)->ClipName);
}

bool CameraScenariosMono::AnimationIsPlaying() const {
  return _scenario && RootAnimation->IsPlaying(_scenario->ClipName);
}

void CameraScenariosMono::Update() {
  if (!_scenario || _currentTime > EndTimeOf(_scenario->CurveFOV)) return;
  if (Engine::Camera* const camera = Engine::Camera::Main()) camera->FieldOfView = _scenario->CurveFOV.At(_currentTime);
  _currentTime += Engine::Time::Delta();
}

void CameraTransitionScenario::Play(CameraObject& camera, CameraMonoSystem& system) {
  _camera = camera;
  _cameraSystem = system;
}

void CameraTransitionScenario::LateUpdate() {
  if (_cameraSystem) _camera->SetPosAndRot(_cameraSystem->CameraPosition(), _cameraSystem->CameraRotation());
}

void CameraMovementEventMono::DeclareMethods(Engine::Methods<CameraMovementEventMono> methods) {
  methods("Play", &CameraMovementEventMono::Play);
  methods("ReturnPlay", &CameraMovementEventMono::ReturnPlay);
}

void CameraMovementEventMono::Play() {
  PutBack();
  _previous = AnimationRoot->Local();
  _run.Stop();
  _run = StartRoutine(Run(false));
}

void CameraMovementEventMono::ReturnPlay() {
  _run.Stop();
  _run = StartRoutine(Run(true));
}

Framework::Awaiter<> CameraMovementEventMono::Run(bool isBack) {
  const float duration = isBack ? AnimationMove.TimeBackward : AnimationMove.TimeForward;
  for (float elapsed = 0; elapsed < duration; elapsed += Engine::Time::Delta()) {
    const float share = isBack ? 1 - elapsed / duration : elapsed / duration;
    AnimationRoot->SetLocalPosition(AnimationMove.Position.Evaluate(share));
    AnimationRoot->SetLocalRotation(Engine::Rotation::FromEuler(AnimationMove.Rotation.Evaluate(share)));
    co_await Engine::NextFrame();
  }
  if (isBack) PutBack();
}

void CameraMovementEventMono::PutBack() {
  if (const auto previous = std::exchange(_previous, {}); previous && AnimationRoot) AnimationRoot->SetLocal(*previous);
}

void CameraShakeEventMono::DeclareMethods(Engine::Methods<CameraShakeEventMono> methods) {
  methods("ShakeCamera", &CameraShakeEventMono::ShakeCamera);
}

void CameraShakeEventMono::ShakeCamera() {
  // In the middle of a shake the object is not at rest.
  if (!_rest) _rest = Owner().Local().Position;
  _shake.Stop();
  const float magnitude = Engine::Random::Range(0.25f, 0.8f);
  _shake = StartRoutine(Shake(magnitude, Engine::Random::Range(0.0f, 100.0f)));
}

void CameraShakeEventMono::PutBack() {
  if (const auto rest = std::exchange(_rest, {})) Owner().SetLocalPosition(*rest);
}

Framework::Awaiter<> CameraShakeEventMono::Shake(float magnitude, float noiseScale) {
  const Engine::Vector3 start = Engine::Random::InsideUnitSphere() * -noiseScale;
  for (float elapsed = 0; elapsed < ShakeSeconds; elapsed += Engine::Time::Delta()) {
    const Engine::Vector3 point = start * (1 - elapsed / ShakeSeconds);
    Owner().SetLocalPosition(*_rest + Engine::Vector3{0, Engine::Random::Noise(point.X, point.Y) * magnitude, 0});
    co_await Engine::NextFrame();
  }
  PutBack();
}

void CameraShakeSystem::DeclareMethods(Engine::Methods<CameraShakeSystem> methods) {
  methods("StartShake", &CameraShakeSystem::StartShake);
}

void CameraShakeSystem::Update() {
  if (!_currentTime) return;
  const bool isOver = *_currentTime > EndTimeOf(CameraShakeRule);
  const float offset = isOver ? 0 : CameraShakeRule.At(*_currentTime);
  CameraRoot->SetLocalPosition(CameraRoot->Local().Position + Engine::Vector3{0, 0, offset - _offset});
  _offset = offset;
  *_currentTime += Engine::Time::Delta();
  if (isOver) _currentTime.reset();
}

}  // namespace Zendrik::Game
