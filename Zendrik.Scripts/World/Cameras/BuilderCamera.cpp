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
  const Vector2 outwards = Engine::Normalized(Vector2{point.X, point.Z} - Center);
  const Vector2 edge = Center + outwards * Radius;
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

  // This object only marks where the camera has to be. UpdateCameraPosition then takes the camera there.
  Engine::Object& mark = *CameraObject().MovingTransform;
  mark.SetPosition(camera);
  // The focus point may be a child of the object that was moved above, and then it isn't exactly at `focus`.
  if (looksAtFocus) mark.SetRotation(Engine::Rotation::Looking(FocusPosition() - camera));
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
  MoveCamera(*FocusPointObject().PositionSourceTransform);  // the focus is there already, so nothing moves
  SetCameraFocusImmediately(FocusPosition());
}

// MoveToPointBuilderCameraScenarioState makes this move, a little in each frame, and sets the two flags to false again.
MovementCameraData& CameraSystemControllerMono::MoveCamera(Engine::Object& target) {
  Game::MovementCameraData& move = NoteMove(target);

  const bool isElsewhere = target.Position() != FocusPosition();
  move.NeedMove = isElsewhere;     // true until the camera is there
  move.IsInProcess = isElsewhere;  // true while the game waits for the camera, which may end a little earlier
  return move;
}

// Notes from where the camera and its focus point, at which it looks, will move to `target`.
MovementCameraData& CameraSystemControllerMono::NoteMove(Engine::Object& target) {
  Game::MovementCameraData& move = MovementCameraData;
  move.FocusPointTransform = target;
  move.FocusPointPreviousPosition = FocusPosition();
  move.CameraPointPreviousPosition = CameraObject().MovingTransform->Position();
  move.TimeForEvaluateSpeed = 0;  // the seconds since the move has begun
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

// Asks for a directed move: the camera goes to `cameraPosition`, and looks at the target from there. In a plain move,
// it would keep its usual distance and direction from the target. DirectiveMoveBuilderCameraState then makes the move.
void CameraSystemControllerMono::SetDirectiveFocusPoint(Engine::Object& target, const Vector3& cameraPosition) {
  if (IsTarget(target)) return;                       // the camera shows it already, or is on the way
  Game::MovementCameraData& move = NoteMove(target);  // the camera has one record for moves of all kinds
  move.CameraPointNewPosition = cameraPosition;
  move.DirectiveMove = true;

  const Curve& cameraCurve = DirectViewObject().TranslationCurve;
  const Curve& focusCurve = DirectViewObject().TranslationToNextBuildingCurve;
  move.WithCurve(cameraCurve, focusCurve);

  // If a plain move is still under way, it ends here, and the game no longer waits for it.
  move.NeedMove = false;
  move.IsInProcess = false;
}

// SplineMoveBuilderCameraScenarioState makes this move, a little in each frame.
void CameraSystemControllerMono::MoveFocusBySpline(Engine::SplineContainer& spline, float duration, const Curve& rule) {
  Game::MovementCameraData& move = MovementCameraData;
  move.FocusPointPreviousPosition = FocusPosition();
  move.CameraPointPreviousPosition = CameraPosition();
  move.FocusSplineContainer = spline;
  move.Duration = duration;
  move.SplineMoveRule = rule;  // how far the focus point has got, from 0 to 1, after each part of the duration
  move.IsInProcess = true;     // the game waits for the camera, until the flight has ended
}

}  // namespace Zendrik::Game
