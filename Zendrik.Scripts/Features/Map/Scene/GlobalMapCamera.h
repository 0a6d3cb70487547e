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

// The map is a strip along Z. The camera keeps its distance from a focus on the ground, which the player drags and
// cut-scenes carry from pin to pin.
namespace Zendrik::Game {

class InputService;

// Who has the camera: the player, one of the two cut-scenes, or nobody.
enum class GlobalMapCameraScenarioType { None, BuilderPins, LandingPins, Block };
enum class GlobalMapCameraStateType { None, BuilderPinMoved, FreeMove, Lock, LandingPinMoved };

// Speeds up, cruises and slows down. A short way has no cruise.
class SpeedProfile {
 public:
  SpeedProfile(float distance, const GlobalMapAnimationSettings::LandingPinsSettings& settings);

  float Duration() const { return _duration; }
  float DistanceAt(float time) const;

 private:
  float _distance, _acceleration, _deceleration, _peak, _duration;
};

class GlobalMapCameraSystem : public ICameraPositionContext, public IScenarioStateMachine {
 public:
  GlobalMapCameraSystem(const GlobalMapReferencesHolderMono& holder, InputService& input, CameraObject& camera,
                        Shared::IUser& user);

  GlobalMapCameraScenarioType CameraScenarioType = GlobalMapCameraScenarioType::None;

  void SetCameraToPin(const Engine::Vector3& focus);
  // Flies in the way of the scenario type, which is set before. Gives the seconds that it takes.
  float PlayAnimation(const Engine::Vector3& from, const Engine::Vector3& to, bool isZoomNeeded, float inDelay,
                      float outDelay, float speed);
  void DoUpdate() override;
  // Ends a drag or a flight where it is.
  void Lock() { _mode = GlobalMapCameraStateType::Lock; }
  bool IsCurrentProcess() const override;
  // Under the finger that is on the screen, or has just left it: what that ends on was not tapped.
  bool HasMovedDuringTouch() const { return _hasMoved; }

  bool IsLoaded() const override { return static_cast<bool>(_holder.CameraTransform); }
  Engine::Vector3 CameraPosition() const override { return _holder.CameraTransform->Position(); }
  Engine::Rotation CameraRotation() const override { return _holder.CameraTransform->Rotation(); }

 private:
  struct Flight {
    Engine::Vector3 From, To;
    bool Zooms = false;
    float InDelay = 0, Duration = 0, OutDelay = 0;
    float Time = 0;
  };

  void OnFingerDown(const Engine::InputAction& finger);
  bool MayDrag() const;
  void Drag();
  std::optional<float> GroundZ(Engine::Vector2 screenPosition) const;
  void Fly();
  void ShowFlight();
  void PoseBetweenBases(float share);
  // Along the strip, and no further than its ends.
  void MoveTo(float z);
  void Publish();

  const GlobalMapReferencesHolderMono& _holder;
  InputService& _input;
  CameraObject& _camera;
  Shared::IUser& _user;
  const Engine::Vector3 _cameraOffset;
  float _minZ, _maxZ;

  GlobalMapCameraStateType _mode = GlobalMapCameraStateType::Lock;
  Flight _flight;
  Engine::Vector2 _touch;
  float _movement = 0, _inertia = 0;
  bool _isFingerOnMap = false;  // it came down there, and on no screen
  bool _inDrag = false, _hasMoved = false;
  Framework::Subscription _fingerDown;
};

}  // namespace Zendrik::Game
