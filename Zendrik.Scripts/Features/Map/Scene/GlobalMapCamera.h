#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapReferences.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

namespace Engine {
class InputAction;
}
namespace Zendrik::Shared {
class IUser;
}

// The camera of the map. The map is a long strip along the Z axis. The camera looks at a point on the ground, the
// focus, always from the same direction. The player drags the focus along the strip. In cut-scenes, the focus flies
// from one pin to another, and on the way to the next base, the camera can come closer to it.
namespace Zendrik::Game {

class InputService;

// Who moves the camera: the player (None), the flight from base to base (BuilderPins), the flight from location to
// location (LandingPins), or nobody (Block).
enum class GlobalMapCameraScenarioType { None, BuilderPins, LandingPins, Block };
// In FreeMove, the camera follows the player's finger, or slides on after a drag.
enum class GlobalMapCameraStateType { None, BuilderPinMoved, FreeMove, Lock, LandingPinMoved };

// The speed of a flight over a given distance: the camera speeds up, keeps its speed, and slows down. On a short
// flight, it slows down before it has reached the full speed.
class SpeedProfile {
 public:
  SpeedProfile(float distance, const GlobalMapAnimationSettings::LandingPinsSettings& settings);

  float Duration() const { return _duration; }  // in seconds
  float DistanceAt(float time) const;

 private:
  float _distance, _acceleration, _deceleration, _peak, _duration;
};

class GlobalMapCameraSystem : public ICameraPositionContext, public IScenarioStateMachine {
 public:
  GlobalMapCameraSystem(const GlobalMapReferencesHolderMono& holder, InputService& input, CameraObject& camera,
                        Shared::IUser& user);

  GlobalMapCameraScenarioType CameraScenarioType = GlobalMapCameraScenarioType::None;

  // Makes the camera look at this point at once.
  void SetCameraToPin(const Engine::Vector3& focus);
  // Starts a flight of the camera, which first looks at the point `from`, and at the end at `to`. The camera waits
  // `inDelay` seconds before the flight, and `outDelay` seconds after it. Returns the number of seconds after which the
  // caller can show what comes next. Set CameraScenarioType first, because it decides how the camera flies.
  float PlayAnimation(const Engine::Vector3& from, const Engine::Vector3& to, bool isZoomNeeded, float inDelay,
                      float outDelay, float speed);
  void DoUpdate() override;
  // Stops the camera where it is.
  void Lock() { _mode = GlobalMapCameraStateType::Lock; }
  // Returns true during a flight.
  bool IsCurrentProcess() const override;

  bool IsLoaded() const override { return static_cast<bool>(_holder.CameraTransform); }
  Engine::Vector3 CameraPosition() const override { return _holder.CameraTransform->Position(); }
  Engine::Rotation CameraRotation() const override { return _holder.CameraTransform->Rotation(); }

 private:
  // The times are in seconds.
  struct Flight {
    Engine::Vector3 From, To;
    bool Zooms = false;
    float InDelay = 0, Duration = 0, OutDelay = 0;
    float Time = 0;
  };

  float FlightDuration(const Engine::Vector3& from, const Engine::Vector3& to, float speed) const;
  void OnFingerDown(const Engine::InputAction& finger);
  bool MayDrag() const;
  void Drag();
  void FollowFinger();
  void SlideOn();
  std::optional<float> GroundZ(Engine::Vector2 screenPosition) const;
  void Fly();
  void ShowFlight();
  void PoseBetweenBases(float share);
  void MoveTo(float z);
  void Publish();

  const GlobalMapReferencesHolderMono& _holder;
  InputService& _input;
  CameraObject& _camera;
  Shared::IUser& _user;
  const Engine::Vector3 _cameraOffset;  // where the camera is, relative to the focus
  float _minZ, _maxZ;                   // the ends of the map

  GlobalMapCameraStateType _mode = GlobalMapCameraStateType::Lock;
  Flight _flight;
  Engine::Vector2 _touch;             // where the finger is on the screen
  float _movement = 0, _inertia = 0;  // how far the map was dragged in the last frame, and how strongly it slides on
  bool _isFingerOnMap = false;        // true if the finger has touched the map, and not a window over it
  bool _inDrag = false;
  Framework::Subscription _fingerDown;
};

}  // namespace Zendrik::Game
