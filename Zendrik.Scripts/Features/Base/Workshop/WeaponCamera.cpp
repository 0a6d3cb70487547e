#include "Zendrik.Scripts/Features/Base/Workshop/WeaponCamera.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"

namespace Zendrik::Game {

const Engine::Register<CameraSystemControllerWeaponMono> classes;

// `alignment` is the place from where the camera shows a part of the weapon.
void CameraSystemControllerWeaponMono::JumpTo(const Engine::Object& alignment) {
  _curve = nullptr;  // ends a move that GlideTo has begun
  if (InitAnimation) InitAnimation->Stop();
  CameraRoot->SetPosition(alignment.Position());
  CameraRoot->SetRotation(alignment.Rotation());
  UpdateMoved();  // lets the game's camera follow
}

// The curve says how the camera speeds up and slows down on its way to this place (`alignment`).
void CameraSystemControllerWeaponMono::GlideTo(const Engine::Object& alignment, const Engine::Curve& curve,
                                               float speed) {
  _from = {CameraRoot->Position(), CameraRoot->Rotation()};
  _to = {alignment.Position(), alignment.Rotation()};
  _curve = &curve;
  _speed = speed;
  _time = 0;
}

// CameraRoot only marks the camera's place. The game has only one real camera, which goes there.
void CameraSystemControllerWeaponMono::Update() {
  const bool isMoving = _curve != nullptr;
  if (!isMoving) return;
  _time += Engine::Time::Delta() * _speed;  // 0 at the beginning of the way, 1 at its end
  const float share = std::clamp(_curve->At(_time), 0.f, 1.f);
  CameraRoot->SetPosition(_from.Position + (_to.Position - _from.Position) * share);
  CameraRoot->SetRotation(Engine::Rotation::Slerp(_from.Rotation, _to.Rotation, share));
  if (_time >= 1) _curve = nullptr;  // the camera has arrived
  UpdateMoved();                     // lets the real camera follow CameraRoot
}

void CameraSystemControllerWeaponMono::DeclareFields(Framework::Fields<CameraSystemControllerWeaponMono> fields) {
  using Self = CameraSystemControllerWeaponMono;
  Framework::MembersAfter<CameraMonoSystem, &Self::CameraRoot, &Self::InitAnimation, &Self::CameraAnimationCurve,
                          &Self::FinalCurve, &Self::CameraAnimationSpeed, &Self::FinalSpeed>()(fields);
}

}  // namespace Zendrik::Game
