#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Physics/PhysicsRaycaster.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"

namespace Zendrik::Game {

const Engine::Register<CameraObject, CameraMonoSystem> classes;

void CameraObject::OnCreated() {
  _camera = Owner().Find<Engine::Camera>();
  _physicsRaycaster = Owner().Find<Engine::PhysicsRaycaster>();
}

Engine::Camera& CameraObject::Camera() const {
  return *_camera;
}

Engine::Vector3 CameraObject::WorldToViewportPoint(const Engine::Vector3& point) const {
  return _camera->WorldToViewportPoint(point);
}

Engine::Vector3 CameraObject::WorldToScreenPoint(const Engine::Vector3& point,
                                                 const Engine::Rectangle& rectangle) const {
  const Engine::Vector3 onScreen = _camera->WorldToScreenPoint(point);
  const Engine::Vector2 local = rectangle.ScreenToLocal({onScreen.X, onScreen.Y});
  return {local.X, local.Y, 0};
}

bool CameraObject::EnablePhysicRaycaster() const {
  return _physicsRaycaster->IsEnabled();
}

void CameraObject::SetEnablePhysicRaycaster(bool isEnabled) {
  _physicsRaycaster->SetEnabled(isEnabled);
}

void CameraObject::SetSettings(const CameraSettings& settings) {
  _camera->FieldOfView = settings.FieldOfView;
  _camera->Background = settings.BackgroundColor;
  settings.ApplyCullingMask(*_camera);
  Engine::Quality::IsSceneInterface = settings.TypeUI == TypeUI::SceneUI;
}

// From now on, `system` decides where the camera is.
void CameraObject::AttachSystem(ICameraPositionContext* system) {
  _pointUpdated = {};
  _cameraSystem = system;
  if (!system) return;
  _pointUpdated = system->CameraPointUpdated.Listen(Framework::On<&CameraObject::PlaceFrom>(this));
  PlaceFrom(*system);
}

void CameraObject::SetPosAndRot(const Engine::Vector3& position, const Engine::Rotation& rotation) {
  Owner().SetPosition(position);
  Owner().SetRotation(rotation);
  CameraPositionChanged.Raise();
}

// Puts the camera to where the camera system of the scene wants it, or else to the place of its parent.
void CameraObject::ResetCameraPosition() {
  // If the camera system has been destroyed, the subscription to its event has ended too.
  const bool hasSystem = _pointUpdated.IsSubscribed();
  if (hasSystem) {
    PlaceFrom(*_cameraSystem);
    return;
  }
  Owner().SetLocalPosition({});
  Owner().SetLocalRotation({});
}

void CameraObject::PlaceFrom(ICameraPositionContext& system) {
  if (system.IsLoaded()) SetPosAndRot(system.CameraPosition(), system.CameraRotation());
}

}  // namespace Zendrik::Game
