#pragma once

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"

namespace Zendrik::Game {

// An authored flight of the camera through the world.
class CameraTweener : public Engine::Component {
 public:
  // Called off, it leaves the camera where it is.
  virtual Framework::Awaiter<> PlayAsync(ITweenableCamera& camera, Framework::CancellationToken token = {}) = 0;
  virtual void ApplyStartState(ITweenableCamera& camera) const = 0;
  virtual void ApplyEndState(ITweenableCamera& camera) const = 0;
  virtual void ApplyState(ITweenableCamera& camera, float normalizedTime) const = 0;
  void Play(ITweenableCamera& camera) { StartRoutine(PlayAsync(camera)); }
};

class BezierCurveCameraTweener : public CameraTweener {
 public:
  Engine::Vector3 P0, P1{0, 0, 1}, P2{0, 0, 4}, P3{0, 0, 5};
  Engine::Vector3 StartAngles, EndAngles;
  Engine::Curve PositionCurve = Engine::Curve::Ease(), RotationCurve = Engine::Curve::Ease();
  float Duration = 1;

  Framework::Awaiter<> PlayAsync(ITweenableCamera& camera, Framework::CancellationToken token = {}) override;
  void ApplyStartState(ITweenableCamera& camera) const override;
  void ApplyEndState(ITweenableCamera& camera) const override;
  void ApplyState(ITweenableCamera& camera, float normalizedTime) const override;

  using Self = BezierCurveCameraTweener;
  static constexpr Framework::Members<&Self::P0, &Self::P1, &Self::P2, &Self::P3, &Self::PositionCurve,
                                      &Self::StartAngles, &Self::EndAngles, &Self::RotationCurve, &Self::Duration>
      DeclareFields;

 private:
  void Place(ITweenableCamera& camera, float alongCurve, float turned) const;
};

}  // namespace Zendrik::Game
