#pragma once

#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// Camera systems in which the camera hangs from several objects. Each object is a child of the one before, like a hand
// at an arm. So several things can move the camera at the same time: one object goes with the character, for example,
// while another one is shaken.
//
// Move and turn these objects by the functions below, because these also tell the camera that it has to move. Some
// functions return a changer: an object by which a scenario can read and set one position or rotation.
namespace Zendrik::Game {

class CameraScenariosMono;

using Vector3Changer = std::shared_ptr<IValueChanger<Engine::Vector3>>;
using QuaternionChanger = std::shared_ptr<IValueChanger<Engine::Rotation>>;

// The camera systems of the board and of the arena derive from this class. Scenarios can move and turn CameraHand, and
// the camera with it.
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

// The camera of the board. It hangs from four objects, each of which is a child of the one before:
//
//   CameraRoot    goes with the character
//   CameraHand    is moved by scenarios
//   CameraSway    swings a little as the player's finger moves
//   CameraPoint   is where the camera is
class CameraLandingMonoSystem : public CameraRig {
 public:
  Engine::Ref<Engine::Object> CameraRoot, CameraSway;
  Engine::Ref<Engine::Object> TargetFocus;  // what the camera looks at
  Engine::Ref<CameraScenariosMono> CameraScenarios;

  Engine::Vector3 TargetFocusPosition() const { return TargetFocus->Position(); }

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

// The camera of the arena in which the player meets another survivor.
class PvpCameraMonoSystem : public CameraRig, public ITweenableCamera {
 public:
  void SetCameraPosition(const Engine::Vector3& position);
  void SetCameraRotation(const Engine::Rotation& rotation);
  Vector3Changer CameraPositionChanger() override;
  QuaternionChanger CameraRotationChanger() override;
};

}  // namespace Zendrik::Game
