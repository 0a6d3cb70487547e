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

// The camera leaves the board, for example for a raid. A clip moves it, and Update changes its field of view.
void CameraScenariosMono::Play(ScenarioType type) {
  const auto index = static_cast<std::size_t>(type);
  if (index >= AnimationScenarios.size()) throw Framework::IndexError();
  _scenario = &AnimationScenarios[index];
  _currentTime = 0;
  DataBinding::AnimationExtension::PlayFromStart(*RootAnimation, _scenario->ClipName);
}

void CameraScenariosMono::Stop() {
  const AnimationScenario* const stopped = std::exchange(_scenario, nullptr);
  if (stopped) DataBinding::AnimationExtension::Reset(*RootAnimation, stopped->ClipName);
}

bool CameraScenariosMono::AnimationIsPlaying() const {
  return _scenario && RootAnimation->IsPlaying(_scenario->ClipName);
}

// Play has started a clip that moves the camera. Meanwhile, this changes the camera's field of view.
void CameraScenariosMono::Update() {
  const bool isChanging = _scenario && _currentTime <= EndTimeOf(_scenario->CurveFOV);
  if (!isChanging) return;
  Engine::Camera* const camera = Engine::Camera::Main();
  if (camera) camera->FieldOfView = _scenario->CurveFOV.At(_currentTime);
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
  PutBack();                           // if the last movement hasn't led back yet
  _previous = AnimationRoot->Local();  // ReturnPlay leads back there
  _run.Stop();
  _run = StartRoutine(Run(/*isBack=*/false));
}

void CameraMovementEventMono::ReturnPlay() {
  _run.Stop();
  _run = StartRoutine(Run(/*isBack=*/true));
}

// If `isBack` is true, the object moves from the end of the curves to their start, and at last to where it was before.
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
  const std::optional<Engine::Placement> previous = std::exchange(_previous, {});
  if (previous && AnimationRoot) AnimationRoot->SetLocal(*previous);
}

void CameraShakeEventMono::DeclareMethods(Engine::Methods<CameraShakeEventMono> methods) {
  methods("ShakeCamera", &CameraShakeEventMono::ShakeCamera);
}

void CameraShakeEventMono::ShakeCamera() {
  // If the object is already shaking, its place has been noted before.
  if (!_rest) _rest = Owner().Local().Position;
  _shake.Stop();

  // The object moves up and down as if it was pulled over hilly ground. `magnitude` is the height of the hills. The
  // longer the way is, the more hills lie on it, and the faster the object shakes, because the time is always the same.
  const float magnitude = Engine::Random::Range(0.25f, 0.8f);
  const float wayLength = Engine::Random::Range(0.0f, 100.0f);
  _shake = StartRoutine(Shake(magnitude, wayLength));
}

void CameraShakeEventMono::PutBack() {
  const std::optional<Engine::Vector3> rest = std::exchange(_rest, {});
  if (rest) Owner().SetLocalPosition(*rest);
}

// The object moves up and down as if it was pulled over hilly ground.
Framework::Awaiter<> CameraShakeEventMono::Shake(float magnitude, float wayLength) {
  // The way leads straight from a random point to the point 0, 0. Noise returns how high the hills are at a point.
  const Engine::Vector3 start = -(Engine::Random::InsideUnitSphere() * wayLength);
  for (float elapsed = 0; elapsed < ShakeSeconds; elapsed += Engine::Time::Delta()) {
    const float shareLeft = 1 - elapsed / ShakeSeconds;
    const Engine::Vector3 point = start * shareLeft;
    const float height = Engine::Random::Noise(point.X, point.Y) * magnitude;
    Owner().SetLocalPosition(*_rest + Engine::Vector3{0, height, 0});
    co_await Engine::NextFrame();
  }
  PutBack();
}

void CameraShakeSystem::DeclareMethods(Engine::Methods<CameraShakeSystem> methods) {
  methods("StartShake", &CameraShakeSystem::StartShake);
}

void CameraShakeSystem::Update() {
  if (!_currentTime) return;  // nothing shakes
  const bool isOver = *_currentTime > EndTimeOf(CameraShakeRule);
  const float offset = isOver ? 0 : CameraShakeRule.At(*_currentTime);

  // Only the difference to the last frame is added, because other things may move the object too.
  CameraRoot->SetLocalPosition(CameraRoot->Local().Position + Engine::Vector3{0, 0, offset - _offset});
  _offset = offset;
  *_currentTime += Engine::Time::Delta();
  if (isOver) _currentTime.reset();
}

}  // namespace Zendrik::Game
