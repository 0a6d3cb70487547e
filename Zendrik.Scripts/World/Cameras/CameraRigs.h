#pragma once

#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// Camera systems whose point hangs from a few joints. Whatever is set here, directly or through a changer, the attached
// camera follows at once.
namespace Zendrik::Game {

class CameraScenariosMono;

using Vector3Changer = std::shared_ptr<IValueChanger<Engine::Vector3>>;
using QuaternionChanger = std::shared_ptr<IValueChanger<Engine::Rotation>>;

// Its hand is what authored scenarios move.
class CameraRig : public CameraMonoSystem, public IPositionChangerProvider, public IRotationChangerProvider {
 public:
  Engine::Ref<Engine::Object> CameraHand;

  Engine::Vector3 LocalPosition() const { return CameraHand->Local().Position; }
  Engine::Rotation LocalRotation() const { return CameraHand->Local().Rotation; }
  void SetLocalPosition(const Engine::Vector3& position);
  void SetLocalRotation(const Engine::Rotation& rotation);

  Vector3Changer PositionChanger() override;
  QuaternionChanger RotationChanger() override;
  ChangerProviders HandChangers() { return {this, this}; }

  static constexpr Framework::MembersAfter<CameraMonoSystem, &CameraRig::CameraHand> DeclareFields{};
};

// The board's: root, hand, sway, point. The root walks with the character, and the sway follows the player's finger.
class CameraLandingMonoSystem : public CameraRig {
 public:
  Engine::Ref<Engine::Object> CameraRoot, CameraSway;
  Engine::Ref<Engine::Object> TargetFocus;  // what the camera looks at
  Engine::Ref<CameraScenariosMono> CameraScenarios;

  Engine::Vector3 TargetFocusPosition() const { return TargetFocus->Position(); }

  // In the world.
  Engine::Vector3 RootPosition() const { return CameraRoot->Position(); }
  Engine::Rotation RootRotation() const { return CameraRoot->Rotation(); }
  Engine::Vector3 RootForward() const { return RootRotation() * Engine::Vector3{0, 0, 1}; }
  void SetRootPosition(const Engine::Vector3& position);
  void SetRootRotation(const Engine::Rotation& rotation);
  Vector3Changer RootPositionChanger();
  QuaternionChanger RootRotationChanger();

  Engine::Vector3 SwayPosition() const { return CameraSway->Local().Position; }
  Engine::Rotation SwayRotation() const { return CameraSway->Local().Rotation; }
  void SetSway(const Engine::Vector3& position, const Engine::Rotation& rotation);

  static void DeclareFields(Framework::Fields<CameraLandingMonoSystem> fields);
};

// A camera that a CameraTweener can put anywhere in the world.
class ITweenableCamera {
 public:
  virtual ~ITweenableCamera() = default;
  virtual Vector3Changer CameraPositionChanger() = 0;
  virtual QuaternionChanger CameraRotationChanger() = 0;
};

// A hand and a point.
class PvpCameraMonoSystem : public CameraRig, public ITweenableCamera {
 public:
  void SetCameraPosition(const Engine::Vector3& position);
  void SetCameraRotation(const Engine::Rotation& rotation);
  Vector3Changer CameraPositionChanger() override;
  QuaternionChanger CameraRotationChanger() override;
};

}  // namespace Zendrik::Game
