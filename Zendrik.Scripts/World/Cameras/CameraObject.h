#pragma once

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

// The game has one camera for all its scenes. Each scene has a camera system, which says where the camera is and where
// it looks. The camera follows the system that is attached to it: the camera system of the current scene.
namespace Engine {
class PhysicsRaycaster;
}

namespace Zendrik::Game {

// A camera system.
class ICameraPositionContext {
 public:
  virtual ~ICameraPositionContext() = default;

  // The camera follows only when it hears of this event.
  Framework::Event<ICameraPositionContext&> CameraPointUpdated;

  // Returns false if the position isn't known yet. The camera then stays where it is.
  virtual bool IsLoaded() const = 0;
  virtual Engine::Vector3 CameraPosition() const = 0;
  virtual Engine::Rotation CameraRotation() const = 0;
};

// This component is on the same object as the camera, in the first scene. Other code gets it as a service.
class CameraObject : public Engine::Component, public IMoveableCameraObject {
 public:
  Framework::Event<> CameraPositionChanged;

  Engine::Camera& Camera() const;
  Engine::Vector3 Position() const { return Owner().Position(); }
  // The result goes from 0 to 1 across and upwards.
  Engine::Vector3 WorldToViewportPoint(const Engine::Vector3& point) const;
  // The result is a position within the given rectangle of the interface.
  Engine::Vector3 WorldToScreenPoint(const Engine::Vector3& point, const Engine::Rectangle& rectangle) const;

  // Tells whether the player can tap things in the world, or only buttons.
  bool EnablePhysicRaycaster() const;
  void SetEnablePhysicRaycaster(bool isEnabled);

  void SetSettings(const CameraSettings& settings) override;
  void AttachSystem(ICameraPositionContext* system) override;
  void DetachCurrentSystem() { AttachSystem(nullptr); }
  // The camera stays here until its camera system moves it again.
  void SetPosAndRot(const Engine::Vector3& position, const Engine::Rotation& rotation);
  // Puts the camera back to where its camera system wants it.
  void ResetCameraPosition();

  void OnCreated() override;
  void OnDestroyed() override { DetachCurrentSystem(); }

 private:
  void PlaceFrom(ICameraPositionContext& system);

  Engine::Ref<Engine::Camera> _camera;
  Engine::Ref<Engine::PhysicsRaycaster> _physicsRaycaster;
  ICameraPositionContext* _cameraSystem = nullptr;  // only valid while _pointUpdated is subscribed
  Framework::Subscription _pointUpdated;
};

// A camera system that keeps the camera where one object is.
class CameraMonoSystem : public Engine::Component, public ICameraPositionContext {
 public:
  Engine::Ref<Engine::Object> CameraPoint;

  bool IsLoaded() const override { return static_cast<bool>(CameraPoint); }
  Engine::Vector3 CameraPosition() const override { return CameraPoint->Position(); }
  Engine::Rotation CameraRotation() const override { return CameraPoint->Rotation(); }
  // Must be called whenever CameraPoint has been moved.
  void UpdateMoved() { CameraPointUpdated.Raise(*this); }

  static constexpr Framework::Members<&CameraMonoSystem::CameraPoint> DeclareFields;
};

}  // namespace Zendrik::Game
