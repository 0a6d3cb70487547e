#include "Zendrik.Scripts/World/Cameras/CameraTweener.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

const Engine::Register<BezierCurveCameraTweener> classes;

Framework::Awaiter<> BezierCurveCameraTweener::PlayAsync(ITweenableCamera& camera, Framework::CancellationToken token) {
  const Vector3Changer cameraPosition = camera.CameraPositionChanger();
  ApplyStartState(camera);
  const double start = Engine::Time::Now();
  while (Engine::Time::Now() < start + Duration) {
    const double elapsed = Engine::Time::Now() - start;
    ApplyState(camera, static_cast<float>(elapsed) / Duration);
    co_await Engine::NextFrame(token);

    // The scene may have been closed in the meantime.
    const bool isCameraDestroyed = !cameraPosition->Enable();
    if (IsDestroyed() || isCameraDestroyed) co_return;
  }
  ApplyEndState(camera);
}

void BezierCurveCameraTweener::ApplyStartState(ITweenableCamera& camera) const {
  Place(camera, 0, 0);
}

void BezierCurveCameraTweener::ApplyEndState(ITweenableCamera& camera) const {
  Place(camera, 1, 1);
}

void BezierCurveCameraTweener::ApplyState(ITweenableCamera& camera, float normalizedTime) const {
  Place(camera, PositionCurve.At(normalizedTime), RotationCurve.At(normalizedTime));
}

// `alongCurve` and `turned` say how far the camera has flown and turned, from 0 to 1.
void BezierCurveCameraTweener::Place(ITweenableCamera& camera, float alongCurve, float turned) const {
  // This is the usual formula for a Bézier curve, which leads from P0 to P3, and is drawn towards P1 and P2 on the way.
  const float flown = std::clamp(alongCurve, 0.0f, 1.0f);
  const float left = 1 - flown;
  const Engine::Vector3 position = P0 * (left * left * left) + P1 * (3 * left * left * flown) +
                                   P2 * (3 * left * flown * flown) + P3 * (flown * flown * flown);
  camera.CameraPositionChanger()->SetValue(position);

  QuaternionLerp rotation(Engine::Rotation::FromEuler(StartAngles), Engine::Rotation::FromEuler(EndAngles));
  camera.CameraRotationChanger()->SetValue(rotation.Evaluate(turned));
}

}  // namespace Zendrik::Game
