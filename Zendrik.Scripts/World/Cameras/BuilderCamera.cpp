#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"

#include "Engine/Splines/Spline.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/World/Cameras/BuildingAnimationCurves.h"
#include "Zendrik.Scripts/World/Cameras/IBlockCameraByStoryLineInfo.h"

namespace Zendrik::Game {

const Engine::Register<CameraSystemControllerMono, CameraBuilderParametersScriptable, BuildingAnimationCurvesHolder>
    classes;

Vector3 BuilderSphereBounds::ClosestPoint(const Vector3& point) const {
  if (DistanceTo(point) < Radius) return point;
  const Vector2 edge = Center + Engine::Normalized(Vector2{point.X, point.Z} - Center) * Radius;
  return {edge.X, point.Y, edge.Y};
}

void MovementCameraData::WithCurve(const Curve& camera, const Curve& focus) {
  CurrentCameraTranslationCurve = camera;
  CurrentFocusPointTranslationCurve = focus;
}

void CameraSystemControllerMono::DeclareFields(Framework::Fields<CameraSystemControllerMono> fields) {
  using Self = CameraSystemControllerMono;
  Members<&Self::CameraSystemObjects, &Self::FinalAnimationLenght, &Self::AwaitCameraTranslationPercent,
          &Self::CameraParameters, &Self::WallSlicerAnchor, &Self::BuildingAnimationCurvesHolder,
          &Self::ShakeAnimation>()(fields);
}

void CameraSystemControllerMono::Place(const Vector3& focus, const Vector3& camera, bool looksAtFocus) {
  FocusPointObject().MovingTransform->SetPosition(focus);
  Engine::Object& mover = *CameraObject().MovingTransform;
  mover.SetPosition(camera);
  if (looksAtFocus) mover.SetRotation(Engine::Rotation::Looking(FocusPosition() - camera));
  UpdateCameraPosition();
}

void CameraSystemControllerMono::SpeedUp() {
  throw Framework::NotSupportedError("Speedup not supported for CameraSystemControllerMono");
}

bool CameraSystemControllerMono::IsBlockedByStoryLine() const {
  return _blockStoryLine && _blockStoryLine->IsBlockedByStoryLine();
}

void CameraSystemControllerMono::InitCameraSystem(const IBlockCameraByStoryLineInfo* blockSource) {
  _blockStoryLine = blockSource;
  CameraFromFocusPointOffset = CameraPosition() - FocusPosition();
  MoveCamera(*FocusPointObject().PositionSourceTransform);
  SetCameraFocusImmediately(FocusPosition());
}

MovementCameraData& CameraSystemControllerMono::MoveCamera(Engine::Object& target) {
  Game::MovementCameraData& move = MovementCameraData;
  move.FocusPointTransform = target;
  move.FocusPointPreviousPosition = FocusPosition();
  move.CameraPointPreviousPosition = CameraObject().MovingTransform->Position();
  move.TimeForEvaluateSpeed = 0;
  move.IsInProcess = move.NeedMove = target.Position() != FocusPosition();
  return move;
}

void CameraSystemControllerMono::MoveToWithDefaultTranslationCurve(Engine::Object& target) {
  MoveCamera(target).WithCurve(CameraObject().TranslationCurve, FocusPointObject().TranslationCurve);
}

void CameraSystemControllerMono::SetCameraFocusPoint(Engine::Object& target) {
  if (!IsBlockedByStoryLine() && !IsTarget(target)) MoveToWithDefaultTranslationCurve(target);
}

void CameraSystemControllerMono::SetAnotherBuildingFocusPoint(Engine::Object& target) {
  if (IsBlockedByStoryLine() || IsTarget(target)) return;
  MoveCamera(target).WithCurve(CameraObject().TranslationToNextBuildingCurve,
                               FocusPointObject().TranslationToNextBuildingCurve);
}

void CameraSystemControllerMono::SetStoryFocusPoint(Engine::Object& target) {
  if (IsTarget(target)) return;
  MovementCameraData.DirectiveMove = false;
  MoveToWithDefaultTranslationCurve(target);
}

void CameraSystemControllerMono::SetDirectiveFocusPoint(Engine::Object& target, const Vector3& cameraPosition) {
  if (IsTarget(target)) return;
  Game::MovementCameraData& move = MoveCamera(target);
  move.WithCurve(DirectViewObject().TranslationCurve, DirectViewObject().TranslationToNextBuildingCurve);
  move.CameraPointNewPosition = cameraPosition;
  move.DirectiveMove = true;
  move.IsInProcess = move.NeedMove = false;
}

void CameraSystemControllerMono::MoveFocusBySpline(Engine::SplineContainer& spline, float duration, const Curve& rule) {
  Game::MovementCameraData& move = MovementCameraData;
  move.FocusPointPreviousPosition = FocusPosition();
  move.CameraPointPreviousPosition = CameraPosition();
  move.FocusSplineContainer = spline;
  move.Duration = duration;
  move.SplineMoveRule = rule;
  move.IsInProcess = true;
}

}  // namespace Zendrik::Game
