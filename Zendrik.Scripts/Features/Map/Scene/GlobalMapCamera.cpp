#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCamera.h"

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

SpeedProfile::SpeedProfile(float distance, const GlobalMapAnimationSettings::LandingPinsSettings& settings)
    : _distance(distance),
      _acceleration(settings.CameraSpeed / settings.CameraAccelerationTime),
      _deceleration(settings.CameraSpeed / settings.CameraDecelerationTime) {
  const float highest = std::sqrt(2 * distance * _acceleration * _deceleration / (_acceleration + _deceleration));
  _peak = std::min(settings.CameraSpeed, highest);
  _duration = _peak > 0 ? distance / _peak + (_peak / _acceleration + _peak / _deceleration) / 2 : 0;
}

float SpeedProfile::DistanceAt(float time) const {
  time = std::clamp(time, 0.0f, _duration);
  const float left = _duration - time, speedUp = _peak / _acceleration;
  if (time < speedUp) return _acceleration * time * time / 2;
  if (left <= _peak / _deceleration) return _distance - _deceleration * left * left / 2;
  return _peak * (time - speedUp / 2);
}

GlobalMapCameraSystem::GlobalMapCameraSystem(const GlobalMapReferencesHolderMono& holder, InputService& input,
                                             CameraObject& camera, Shared::IUser& user)
    : _holder(holder),
      _input(input),
      _camera(camera),
      _user(user),
      _cameraOffset(holder.CameraTransform->Position() - holder.FocusPointTransform->Position()),
      _fingerDown(input.Finger0().Started.Listen(Framework::On<&GlobalMapCameraSystem::OnFingerDown>(this))) {
  const float margin = holder.Settings->CameraDrag.CameraOffsetFromExtremePin.Z;
  _minZ = holder.Pins.at(0)->PinTransform->Position().Z - margin;
  _maxZ = std::max(_minZ, holder.Pins.back()->PinTransform->Position().Z + margin);
}

void GlobalMapCameraSystem::SetCameraToPin(const Engine::Vector3& focus) {
  _holder.FocusPointTransform->SetPosition(focus);
  _holder.CameraTransform->SetPosition(focus + _cameraOffset);
  Publish();
}

void GlobalMapCameraSystem::MoveTo(float z) {
  SetCameraToPin({_holder.CameraXOffset, 0, std::clamp(z, _minZ, _maxZ)});
}

void GlobalMapCameraSystem::Publish() {
  _holder.CameraTransform->SetRotation(
      Engine::Rotation::Looking(_holder.FocusPointTransform->Position() - CameraPosition()));
  _hasMoved = true;
  CameraPointUpdated.Raise(*this);
}

float GlobalMapCameraSystem::PlayAnimation(const Engine::Vector3& from, const Engine::Vector3& to, bool isZoomNeeded,
                                           float inDelay, float outDelay, float speed) {
  const bool isLanding = CameraScenarioType == GlobalMapCameraScenarioType::LandingPins;
  _mode = isLanding ? GlobalMapCameraStateType::LandingPinMoved : GlobalMapCameraStateType::BuilderPinMoved;
  const float duration = isLanding ? SpeedProfile(std::abs(to.Z - from.Z), _holder.Settings->LandingPins).Duration()
                                   : Distance(from, to) / speed;
  _flight = {from, to, isZoomNeeded, inDelay, duration, outDelay};
  ShowFlight();
  return inDelay + Distance(from, to) / speed + outDelay;
}

bool GlobalMapCameraSystem::IsCurrentProcess() const {
  return _mode != GlobalMapCameraStateType::Lock && _mode != GlobalMapCameraStateType::FreeMove;
}

void GlobalMapCameraSystem::DoUpdate() {
  if (_mode == GlobalMapCameraStateType::Lock && MayDrag()) {
    _mode = GlobalMapCameraStateType::FreeMove;
    _inDrag = false;
  }
  if (_mode == GlobalMapCameraStateType::FreeMove) Drag();
  if (IsCurrentProcess()) Fly();
  if (!_input.IsTouching()) _hasMoved = false;
}

void GlobalMapCameraSystem::OnFingerDown(const Engine::InputAction&) {
  _isFingerOnMap = !_input.IsOnScreen();
}

bool GlobalMapCameraSystem::MayDrag() const {
  return CameraScenarioType == GlobalMapCameraScenarioType::None && _input.IsTouching() && _isFingerOnMap &&
         _camera.EnablePhysicRaycaster() && IsTutorialComplete(_user);
}

void GlobalMapCameraSystem::Drag() {
  if (MayDrag()) {
    const Engine::Vector2 previous = std::exchange(_touch, _input.GetTouchPosition());
    const std::optional<float> was = GroundZ(previous), is = GroundZ(_touch);
    _movement = std::exchange(_inDrag, true) && was && is ? *was - *is : 0;
    _inertia = 1;
  } else {
    _inDrag = false;
    _inertia = std::max(_inertia - _holder.InertiaDump, 0.0f);
    if (_inertia == 0) Lock();
  }
  const float offset = _movement * _inertia;
  if (std::abs(offset) > 0.01f) MoveTo(_holder.FocusPointTransform->Position().Z + offset);
}

std::optional<float> GlobalMapCameraSystem::GroundZ(Engine::Vector2 screenPosition) const {
  const Engine::Ray ray = _camera.Camera().ScreenPointToRay(screenPosition);
  const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
  return distance ? std::optional(ray.At(*distance).Z) : std::nullopt;
}

void GlobalMapCameraSystem::Fly() {
  _flight.Time += Engine::Time::Delta();
  ShowFlight();
  if (_flight.Time >= _flight.InDelay + _flight.Duration + _flight.OutDelay) Lock();
}

void GlobalMapCameraSystem::ShowFlight() {
  const float time = _flight.Time - _flight.InDelay;
  if (_mode == GlobalMapCameraStateType::BuilderPinMoved) {
    PoseBetweenBases(_flight.Duration > 0 ? std::clamp(time / _flight.Duration, 0.0f, 1.0f) : 1);
  } else {
    const float way = _flight.To.Z - _flight.From.Z;
    const SpeedProfile profile(std::abs(way), _holder.Settings->LandingPins);
    MoveTo(_flight.From.Z + std::copysign(profile.DistanceAt(time), way));
  }
}

void GlobalMapCameraSystem::PoseBetweenBases(float share) {
  const auto& settings = _holder.Settings->BuilderPins;
  const auto along = [&](const Engine::Curve& curve) {
    return Lerp(_flight.From, _flight.To, std::clamp(curve.At(share), 0.0f, 1.0f));
  };
  const Engine::Vector3 focus = along(settings.FocusPointMoveCurve);
  const Engine::Vector3 camera = along(settings.CameraMoveCurve) + _cameraOffset;
  const float zoom = _flight.Zooms ? settings.CameraZoomCurve.At(share) * Length(_cameraOffset) : 0;
  _holder.FocusPointTransform->SetPosition(focus);
  _holder.CameraTransform->SetPosition(camera + Normalized(focus - camera) * zoom);
  Publish();
}

}  // namespace Zendrik::Game
