/*
 * Moves and turns the objects from which a camera hangs, either by direct calls or through
 * changers handed to scenarios. Each setter first writes to its object and then calls UpdateMoved,
 * so that a listening camera finds the new place when it reads CameraPoint. A changer keeps a
 * reference to the camera system and one getter and setter of it, so a value set by a scenario
 * takes the same path as a direct call.
 */
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"

#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CameraLandingMonoSystem, PvpCameraMonoSystem> classes;

// Lets a scenario move or turn a part of a camera system, such as CameraHand.
template <class Rig, class T>
class JointChanger : public IValueChanger<T> {
 public:
  using Getter = T (Rig::*)() const;
  using Setter = void (Rig::*)(const T&);
  JointChanger(Rig& rig, Getter get, Setter set) : _rig(rig), _get(get), _set(set) {}

  // Turns false once the camera system is destroyed. BezierCurveCameraTweener asks this after each
  // frame and ends its flight then.
  bool Enable() const override { return static_cast<bool>(_rig); }
  T Value() const override { return (*_rig.*_get)(); }
  void SetValue(const T& value) override { (*_rig.*_set)(value); }

 private:
  Engine::Ref<Rig> _rig;
  Getter _get;
  Setter _set;
};

// T is deduced from the setter alone. The getter may therefore be inherited, like CameraPosition
// of CameraMonoSystem, and is converted to a member of Rig.
template <class Rig, class T>
std::shared_ptr<IValueChanger<T>> ChangerOfJoint(Rig& rig, typename JointChanger<Rig, T>::Getter get,
                                                 void (Rig::*set)(const T&)) {
  return std::make_shared<JointChanger<Rig, T>>(rig, get, set);
}

}  // namespace

void CameraRig::SetLocalPosition(const Engine::Vector3& position) {
  CameraHand->SetLocalPosition(position);
  UpdateMoved();
}

void CameraRig::SetLocalRotation(const Engine::Rotation& rotation) {
  CameraHand->SetLocalRotation(rotation);
  UpdateMoved();
}

Vector3Changer CameraRig::PositionChanger() {
  return ChangerOfJoint(*this, &CameraRig::LocalPosition, &CameraRig::SetLocalPosition);
}

QuaternionChanger CameraRig::RotationChanger() {
  return ChangerOfJoint(*this, &CameraRig::LocalRotation, &CameraRig::SetLocalRotation);
}

void CameraLandingMonoSystem::DeclareFields(Framework::Fields<CameraLandingMonoSystem> fields) {
  using Self = CameraLandingMonoSystem;
  Framework::MembersAfter<CameraRig, &Self::CameraRoot, &Self::CameraSway, &Self::TargetFocus,
                          &Self::CameraScenarios>()(fields);
}

void CameraLandingMonoSystem::SetRootPosition(const Engine::Vector3& position) {
  // This is a position in the world, whereas CameraHand and CameraSway are placed relative to
  // their parents.
  CameraRoot->SetPosition(position);
  UpdateMoved();
}

void CameraLandingMonoSystem::SetRootRotation(const Engine::Rotation& rotation) {
  CameraRoot->SetRotation(rotation);
  UpdateMoved();
}

Vector3Changer CameraLandingMonoSystem::RootPositionChanger() {
  return ChangerOfJoint(*this, &CameraLandingMonoSystem::RootPosition, &CameraLandingMonoSystem::SetRootPosition);
}

QuaternionChanger CameraLandingMonoSystem::RootRotationChanger() {
  return ChangerOfJoint(*this, &CameraLandingMonoSystem::RootRotation, &CameraLandingMonoSystem::SetRootRotation);
}

void CameraLandingMonoSystem::SetSway(const Engine::Vector3& position, const Engine::Rotation& rotation) {
  CameraSway->SetLocalPosition(position);
  CameraSway->SetLocalRotation(rotation);
  // Raised once after both changes, so the camera never takes the new position with the old
  // rotation.
  UpdateMoved();
}

void PvpCameraMonoSystem::SetCameraPosition(const Engine::Vector3& position) {
  // Changes the offset from CameraHand too, so later moves of the hand carry the camera on from
  // here.
  CameraPoint->SetPosition(position);
  UpdateMoved();
}

void PvpCameraMonoSystem::SetCameraRotation(const Engine::Rotation& rotation) {
  CameraPoint->SetRotation(rotation);
  UpdateMoved();
}

Vector3Changer PvpCameraMonoSystem::CameraPositionChanger() {
  return ChangerOfJoint(*this, &PvpCameraMonoSystem::CameraPosition, &PvpCameraMonoSystem::SetCameraPosition);
}

QuaternionChanger PvpCameraMonoSystem::CameraRotationChanger() {
  return ChangerOfJoint(*this, &PvpCameraMonoSystem::CameraRotation, &PvpCameraMonoSystem::SetCameraRotation);
}

}  // namespace Zendrik::Game
