#pragma once

#include "Engine/Geometry/Curve.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// The camera of the workshop. For each part of the weapon, there is a place from where it is seen best, its alignment.
// To show the part, the camera moves there.
class CameraSystemControllerWeaponMono : public CameraMonoSystem {
 public:
  Engine::Ref<Engine::Object> CameraRoot;
  Engine::Ref<DataBinding::TweenAnimation> InitAnimation;  // may be null; JumpTo ends it
  // CameraAnimationCurve and CameraAnimationSpeed say how the camera moves to a part that the player has just added.
  // FinalCurve and FinalSpeed are for the move that shows the finished weapon. At a speed of 2, a move takes half a
  // second.
  Engine::Curve CameraAnimationCurve = Engine::Curve::Ease(), FinalCurve = Engine::Curve::Ease();
  float CameraAnimationSpeed = 2, FinalSpeed = 1;

  void JumpTo(const Engine::Object& alignment);
  // Lets the camera glide to a new part, or to the place from where it shows the finished weapon.
  void CardUpgraded(const Engine::Object& alignment) { GlideTo(alignment, CameraAnimationCurve, CameraAnimationSpeed); }
  void BuildingCompleted(const Engine::Object& alignment) { GlideTo(alignment, FinalCurve, FinalSpeed); }

  void Update() override;
  static void DeclareFields(Framework::Fields<CameraSystemControllerWeaponMono> fields);

 private:
  void GlideTo(const Engine::Object& alignment, const Engine::Curve& curve, float speed);

  Engine::Placement _from, _to;
  const Engine::Curve* _curve = nullptr;  // the curve of the present move, or null while the camera rests
  float _speed = 1, _time = 0;            // _time is 0 at the beginning of a move, and 1 at its end
};

}  // namespace Zendrik::Game
