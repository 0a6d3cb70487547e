#pragma once

#include "Engine/Geometry/Curve.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// The workshop's camera sits on an arm, whose root glides from one part of the weapon to the next.
class CameraSystemControllerWeaponMono : public CameraMonoSystem {
 public:
  Engine::Ref<Engine::Object> CameraRoot;
  Engine::Ref<DataBinding::TweenAnimation> InitAnimation;  // if there is one, a jump ends it
  Engine::Curve CameraAnimationCurve = Engine::Curve::Ease(), FinalCurve = Engine::Curve::Ease();
  float CameraAnimationSpeed = 2, FinalSpeed = 1;  // glides in a second

  void JumpTo(const Engine::Object& alignment);
  void CardUpgraded(const Engine::Object& alignment) { GlideTo(alignment, CameraAnimationCurve, CameraAnimationSpeed); }
  void BuildingCompleted(const Engine::Object& alignment) { GlideTo(alignment, FinalCurve, FinalSpeed); }

  void Update() override;
  static void DeclareFields(Framework::Fields<CameraSystemControllerWeaponMono> fields);

 private:
  void GlideTo(const Engine::Object& alignment, const Engine::Curve& curve, float speed);

  Engine::Placement _from, _to;
  const Engine::Curve* _curve = nullptr;  // while it glides
  float _speed = 1, _time = 0;
};

}  // namespace Zendrik::Game
