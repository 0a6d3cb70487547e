#pragma once

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"

namespace Zendrik::Game {

// A flight of the camera through the world, as a JSON file describes it.
class CameraTweener : public Engine::Component {
 public:
  // If the flight is cancelled, the camera stays where it is.
  virtual Framework::Awaiter<> PlayAsync(ITweenableCamera& camera, Framework::CancellationToken token = {}) = 0;
  virtual void ApplyStartState(ITweenableCamera& camera) const = 0;
  virtual void ApplyEndState(ITweenableCamera& camera) const = 0;
  // `normalizedTime` is the part of the flight that is over, from 0 to 1.
  virtual void ApplyState(ITweenableCamera& camera, float normalizedTime) const = 0;
  void Play(ITweenableCamera& camera) { StartRoutine(PlayAsync(camera)); }
};

class BezierCurveCameraTweener : public CameraTweener {
 public:
  Engine::Vector3 P0, P1{0, 0, 1}, P2{0, 0, 4}, P3{0, 0, 5};  // the start, the two control points, and the end
  Engine::Vector3 StartAngles, EndAngles;                     // in degrees
  // These curves say how far the camera has flown, and how far it has turned, at each moment of the flight. Time and
  // result both go from 0 to 1.
  Engine::Curve PositionCurve = Engine::Curve::Ease(), RotationCurve = Engine::Curve::Ease();
  float Duration = 1;  // in seconds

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
