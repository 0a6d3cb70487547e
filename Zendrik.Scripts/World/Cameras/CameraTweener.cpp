#include "Zendrik.Scripts/World/Cameras/CameraTweener.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

const Engine::Register<BezierCurveCameraTweener> classes;

Framework::Awaiter<> BezierCurveCameraTweener::PlayAsync(ITweenableCamera& camera, Framework::CancellationToken token) {
  const Vector3Changer position = camera.CameraPositionChanger();
  ApplyStartState(camera);
  const double start = Engine::Time::Now();
  while (Engine::Time::Now() < start + Duration) {
    ApplyState(camera, static_cast<float>(Engine::Time::Now() - start) / Duration);
    co_await Engine::NextFrame(token);
    if (IsDestroyed() || !position->Enable()) co_return;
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

void BezierCurveCameraTweener::Place(ITweenableCamera& camera, float alongCurve, float turned) const {
  using Engine::Rotation;
  const float s = std::clamp(alongCurve, 0.0f, 1.0f), r = 1 - s;
  camera.CameraPositionChanger()->SetValue(P0 * (r * r * r) + P1 * (3 * r * r * s) + P2 * (3 * r * s * s) +
                                           P3 * (s * s * s));
  camera.CameraRotationChanger()->SetValue(
      QuaternionLerp(Rotation::FromEuler(StartAngles), Rotation::FromEuler(EndAngles)).Evaluate(turned));
}

}  // namespace Zendrik::Game
