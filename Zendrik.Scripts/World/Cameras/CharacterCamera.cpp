#include "Zendrik.Scripts/World/Cameras/CharacterCamera.h"

#include <array>

#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Object.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<CharacterCustomizationCameraMonoSystem> classes;
}  // namespace

void CharacterCustomizationCameraMonoSystem::DeclareFields(
    Framework::Fields<CharacterCustomizationCameraMonoSystem> fields) {
  using Self = CharacterCustomizationCameraMonoSystem;
  fields("Kind", &Self::_kind);
  fields("Inventory", &Self::_inventory);
  fields("Customization", &Self::_customization);
  fields("Skin", &Self::_skin);
  fields("Trophy", &Self::_trophy);
  fields("CameraPoint", &Self::_point);
  fields("CameraAnimation", &Self::_animation);
}

void CharacterCustomizationCameraMonoSystem::DeclareMethods(
    Engine::Methods<CharacterCustomizationCameraMonoSystem> methods) {
  methods("ResetAnimation", &CharacterCustomizationCameraMonoSystem::ResetAnimation);
}

void CharacterCustomizationCameraMonoSystem::SetPosition(CharacterCameraPositionType kind) {
  const std::array poses{_inventory, _customization, _skin, _trophy};  // in the order of CharacterCameraPositionType
  const Pose pose = poses.at(static_cast<std::size_t>(kind));
  _kind = kind;
  _position = pose.Position;
  _rotation = Engine::Rotation::FromEuler(pose.Euler);

  // Clips, such as a zoom, move the object `_point` from here. The camera follows it only while a clip is playing.
  if (_point) {
    _point->SetPosition(_position);
    _point->SetRotation(_rotation);
  }
  CameraPointUpdated.Raise(*this);  // takes the camera to _position
}

// The clip, such as a zoom, moves the object `_point`. As long as _clipsInPlay is above 0, LateUpdate takes the camera
// along in each frame.
Framework::Awaiter<> CharacterCustomizationCameraMonoSystem::Play(const char* clip) {
  const Engine::Ref<CharacterCustomizationCameraMonoSystem> self = *this;
  ++_clipsInPlay;
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(_animation, clip);
  if (!self) co_return;  // the scene was closed in the meantime
  --_clipsInPlay;
  FollowPoint();  // takes the camera to the place where the clip has ended
}

void CharacterCustomizationCameraMonoSystem::ResetAnimation() {
  if (_animation) DataBinding::AnimationExtension::Reset(*_animation);
  FollowPoint();
}

void CharacterCustomizationCameraMonoSystem::LateUpdate() {
  if (_clipsInPlay > 0) FollowPoint();
}

// The object `_point` is moved by clips.
void CharacterCustomizationCameraMonoSystem::FollowPoint() {
  constexpr float smallestMove = 1e-5f;
  if (!_point || Distance(_point->Position(), _position) < smallestMove) return;
  _position = _point->Position();
  CameraPointUpdated.Raise(*this);
}

}  // namespace Zendrik::Game
