#pragma once

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

// The game has one camera for all its scenes. It never works out where to look: each scene brings a camera system, and
// the camera follows the one that is attached.
namespace Engine {
class PhysicsRaycaster;
}

namespace Zendrik::Game {

class ICameraPositionContext {
 public:
  virtual ~ICameraPositionContext() = default;

  // The camera follows only when this is raised.
  Framework::Event<ICameraPositionContext&> CameraPointUpdated;

  // Whether it can answer now.
  virtual bool IsLoaded() const = 0;
  // Both in the world.
  virtual Engine::Vector3 CameraPosition() const = 0;
  virtual Engine::Rotation CameraRotation() const = 0;
};

// Beside the camera of the first scene, and a service of the root scope.
class CameraObject : public Engine::Component, public IMoveableCameraObject {
 public:
  // After every placement.
  Framework::Event<> CameraPositionChanged;

  Engine::Camera& Camera() const;
  Engine::Vector3 Position() const { return Owner().Position(); }
  Engine::Vector3 WorldToViewportPoint(const Engine::Vector3& point) const;
  // Where the point is seen, in the space of a rectangle of the interface.
  Engine::Vector3 WorldToScreenPoint(const Engine::Vector3& point, const Engine::Rectangle& rectangle) const;

  // Whether the finger reaches things in the world.
  bool EnablePhysicRaycaster() const;
  void SetEnablePhysicRaycaster(bool isEnabled);

  void SetSettings(const CameraSettings& settings) override;
  void AttachSystem(ICameraPositionContext* system) override;
  // The camera stays where it is.
  void DetachCurrentSystem() { AttachSystem(nullptr); }
  // Holds until the attached system moves.
  void SetPosAndRot(const Engine::Vector3& position, const Engine::Rotation& rotation);
  // Back to the attached system; without one, to its parent's origin.
  void ResetCameraPosition();

  void OnCreated() override;
  void OnDestroyed() override { DetachCurrentSystem(); }

 private:
  void PlaceFrom(ICameraPositionContext& system);

  Engine::Ref<Engine::Camera> _camera;
  Engine::Ref<Engine::PhysicsRaycaster> _physicsRaycaster;
  ICameraPositionContext* _cameraSystem = nullptr;  // is there for as long as the subscription is
  Framework::Subscription _pointUpdated;
};

// Has the camera follow one object.
class CameraMonoSystem : public Engine::Component, public ICameraPositionContext {
 public:
  Engine::Ref<Engine::Object> CameraPoint;

  bool IsLoaded() const override { return static_cast<bool>(CameraPoint); }
  Engine::Vector3 CameraPosition() const override { return CameraPoint->Position(); }
  Engine::Rotation CameraRotation() const override { return CameraPoint->Rotation(); }
  // For whoever has moved the point.
  void UpdateMoved() { CameraPointUpdated.Raise(*this); }

  static constexpr Framework::Members<&CameraMonoSystem::CameraPoint> DeclareFields;
};

}  // namespace Zendrik::Game
