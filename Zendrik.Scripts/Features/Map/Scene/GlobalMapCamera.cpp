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
  // On a short flight, the camera has to slow down before it reaches its full speed. To speed up to a speed v, it needs
  // the distance v² / (2 * _acceleration), and to stop again v² / (2 * _deceleration). `possiblePeak` is the v for
  // which both together are the whole distance.
  const float possiblePeak = std::sqrt(2 * distance * _acceleration * _deceleration / (_acceleration + _deceleration));
  _peak = std::min(settings.CameraSpeed, possiblePeak);
  if (_peak > 0) {
    const float secondsToPeak = _peak / _acceleration;
    const float secondsToStop = _peak / _deceleration;
    // At its highest speed, the camera would need distance / _peak. But while it speeds up or slows down, it has only
    // half of this speed on average, and loses half of the time.
    _duration = distance / _peak + (secondsToPeak + secondsToStop) / 2;
  } else {
    _duration = 0;
  }
}

// The camera speeds up to its highest speed (`_peak`), keeps this speed for a while, and slows down.
float SpeedProfile::DistanceAt(float time) const {
  time = std::clamp(time, 0.0f, _duration);
  const float timeLeft = _duration - time;
  const float secondsToPeak = _peak / _acceleration;
  const float secondsToStop = _peak / _deceleration;

  const bool isSpeedingUp = time < secondsToPeak;
  if (isSpeedingUp) return _acceleration * time * time / 2;
  const bool isSlowingDown = timeLeft <= secondsToStop;
  if (isSlowingDown) return _distance - _deceleration * timeLeft * timeLeft / 2;

  // The seconds in which the camera sped up count only half, because it had only half of this speed on average.
  return _peak * (time - secondsToPeak / 2);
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

// Has to be called after each movement.
void GlobalMapCameraSystem::Publish() {
  _holder.CameraTransform->SetRotation(
      Engine::Rotation::Looking(_holder.FocusPointTransform->Position() - CameraPosition()));
  CameraPointUpdated.Raise(*this);
}

// Between locations, the camera also needs time to speed up and to slow down.
float GlobalMapCameraSystem::FlightDuration(const Engine::Vector3& from, const Engine::Vector3& to, float speed) const {
  const bool isBetweenLocations = CameraScenarioType == GlobalMapCameraScenarioType::LandingPins;
  if (!isBetweenLocations) return Distance(from, to) / speed;
  return SpeedProfile(std::abs(to.Z - from.Z), _holder.Settings->LandingPins).Duration();
}

// Returns the number of seconds after which the caller can show what comes next, such as a marker that lights up.
float GlobalMapCameraSystem::PlayAnimation(const Engine::Vector3& from, const Engine::Vector3& to, bool isZoomNeeded,
                                           float inDelay, float outDelay, float speed) {
  const bool isBetweenLocations = CameraScenarioType == GlobalMapCameraScenarioType::LandingPins;
  _mode = isBetweenLocations ? GlobalMapCameraStateType::LandingPinMoved : GlobalMapCameraStateType::BuilderPinMoved;
  _flight = {.From = from,
             .To = to,
             .Zooms = isZoomNeeded,
             .InDelay = inDelay,
             .Duration = FlightDuration(from, to, speed),
             .OutDelay = outDelay};
  ShowFlight();  // its first frame

  // Between two bases, the flight is over after this time. Between two locations, it takes a little longer, because the
  // camera has to speed up and to slow down. What comes next then begins while the camera is still slowing down.
  const float secondsAtFullSpeed = Distance(from, to) / speed;
  return inDelay + secondsAtFullSpeed + outDelay;
}

bool GlobalMapCameraSystem::IsCurrentProcess() const {
  return _mode != GlobalMapCameraStateType::Lock && _mode != GlobalMapCameraStateType::FreeMove;
}

// Moves the camera with the player's finger, or on its flight.
void GlobalMapCameraSystem::DoUpdate() {
  if (_mode == GlobalMapCameraStateType::Lock && MayDrag()) {  // it stands still, and the player touches the map
    _mode = GlobalMapCameraStateType::FreeMove;
    _inDrag = false;  // so that Drag begins a new drag
  }
  if (_mode == GlobalMapCameraStateType::FreeMove) Drag();
  const bool isFlying = IsCurrentProcess();  // false if it stands still or follows the finger
  if (isFlying) Fly();
}

void GlobalMapCameraSystem::OnFingerDown(const Engine::InputAction&) {
  _isFingerOnMap = !_input.IsOnButtonOrWindow();
}

bool GlobalMapCameraSystem::MayDrag() const {
  const bool isCutscene = CameraScenarioType != GlobalMapCameraScenarioType::None;
  if (isCutscene) return false;
  const bool isTouchingMap = _input.IsTouching() && _isFingerOnMap;
  if (!isTouchingMap) return false;
  const bool isWindowOpen = !_camera.EnablePhysicRaycaster();  // PhysicRaycasterLockController sets this
  if (isWindowOpen) return false;
  return IsTutorialComplete(_user);  // during the tutorial, the map stays where it is
}

// Called in each frame while the player drags the map, and afterwards until the map stands still.
void GlobalMapCameraSystem::Drag() {
  if (MayDrag()) {
    FollowFinger();
  } else {
    SlideOn();
  }

  // Ignore movements that are smaller than this, so that the map doesn't tremble with the finger.
  constexpr float smallestOffset = 0.01f;

  // `_movement` is how far the finger has moved the map in one frame. `_inertia` is 1 during the drag, and falls to 0
  // afterwards, so that the map slides on for a moment.
  const float offset = _movement * _inertia;
  if (std::abs(offset) > smallestOffset) MoveTo(_holder.FocusPointTransform->Position().Z + offset);
}

// Finds out by how much the map has to move, so that the same point on the ground stays below the finger.
void GlobalMapCameraSystem::FollowFinger() {
  const Engine::Vector2 touchBefore = std::exchange(_touch, _input.GetTouchPosition());
  const std::optional<float> groundBefore = GroundZ(touchBefore);
  const std::optional<float> ground = GroundZ(_touch);

  // In the first frame of a drag, `touchBefore` belongs to an earlier touch, so the map doesn't move yet.
  const bool isNewDrag = !_inDrag;
  _inDrag = true;
  const bool hasMoved = !isNewDrag && groundBefore && ground;
  _movement = hasMoved ? *groundBefore - *ground : 0;
  _inertia = 1;  // the map moves exactly with the finger; SlideOn lowers this when the finger has been lifted
}

// After the finger has been lifted, the map moves less in each frame, because `_inertia` falls from 1 to 0.
void GlobalMapCameraSystem::SlideOn() {
  _inDrag = false;
  _inertia = std::max(_inertia - _holder.InertiaDump, 0.0f);
  if (_inertia == 0) Lock();  // the map stands still now
}

// Returns the Z of the point on the ground that is seen at this place of the screen, or nothing if there is only sky.
std::optional<float> GlobalMapCameraSystem::GroundZ(Engine::Vector2 screenPosition) const {
  const Engine::Ray ray = _camera.Camera().ScreenPointToRay(screenPosition);
  const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
  if (!distance) return std::nullopt;
  return ray.At(*distance).Z;
}

void GlobalMapCameraSystem::Fly() {
  _flight.Time += Engine::Time::Delta();
  ShowFlight();
  if (_flight.Time >= _flight.InDelay + _flight.Duration + _flight.OutDelay) Lock();
}

// Between bases, the camera moves by curves from the map's settings. Between locations, it speeds up, keeps its speed,
// and slows down (SpeedProfile).
void GlobalMapCameraSystem::ShowFlight() {
  const float time = _flight.Time - _flight.InDelay;  // below 0 before the camera starts
  const bool isBetweenBases = _mode == GlobalMapCameraStateType::BuilderPinMoved;
  if (isBetweenBases) {
    const float share = _flight.Duration > 0 ? std::clamp(time / _flight.Duration, 0.0f, 1.0f) : 1;
    PoseBetweenBases(share);
  } else {
    const float way = _flight.To.Z - _flight.From.Z;  // negative if the camera flies back
    const SpeedProfile profile(std::abs(way), _holder.Settings->LandingPins);
    MoveTo(_flight.From.Z + std::copysign(profile.DistanceAt(time), way));
  }
}

// The focus is the point at which the camera looks. `share` says how much of the flight is over, from 0 to 1.
void GlobalMapCameraSystem::PoseBetweenBases(float share) {
  const auto& settings = _holder.Settings->BuilderPins;
  const auto positionBy = [&](const Engine::Curve& curve) {
    return Lerp(_flight.From, _flight.To, std::clamp(curve.At(share), 0.0f, 1.0f));
  };
  // `_cameraOffset` is where the camera stands, relative to the focus.
  const Engine::Vector3 focus = positionBy(settings.FocusPointMoveCurve);
  const Engine::Vector3 camera = positionBy(settings.CameraMoveCurve) + _cameraOffset;
  const float closer = _flight.Zooms ? settings.CameraZoomCurve.At(share) * Length(_cameraOffset) : 0;
  _holder.FocusPointTransform->SetPosition(focus);
  _holder.CameraTransform->SetPosition(camera + Normalized(focus - camera) * closer);
  Publish();
}

}  // namespace Zendrik::Game
