#pragma once

#include <vector>

#include "Engine/Geometry/Curve.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Engine {
struct SplineContainer;
}
namespace DataBinding {
class TweenAnimation;
}

// The camera of a base looks at a point on the ground, the focus point, and usually keeps the same distance and
// direction from it. To show another place, the focus point is moved, and the camera goes with it. Most functions of
// CameraSystemControllerMono only store where the focus point has to go. The modes of the camera
// (BuilderCameraStates.h) then move it there, a little in each frame.
namespace Zendrik::Game {

struct BuildingAnimationCurvesHolder;
class IBlockCameraByStoryLineInfo;

enum class CameraSystemObjectTypes { Camera, FocusPoint, DirectView, RaidView };

// Tells how one part of the camera system moves. There is a record for each of these:
//
//   Camera       the camera
//   FocusPoint   the point at which the camera looks
//   DirectView   the move that shows a finished building
//
// The record for DirectView only has curves: the first one is for the camera, and the second one for the focus point.
// Their time isn't in seconds, but goes from 0 to 1.
struct ObjectBehaviourValues {
  CameraSystemObjectTypes ObjectType = CameraSystemObjectTypes::Camera;
  Ref<Engine::Object> MovingTransform;          // the object that is moved
  Ref<Engine::Object> PositionSourceTransform;  // the object whose position counts; it may be a child of the first one
  // These curves say how much of a move is done, from 0 to 1, after how many seconds. The first curve is for moves
  // within a building, and the second curve is for moves to another building.
  Curve TranslationCurve, TranslationToNextBuildingCurve;

  using Self = ObjectBehaviourValues;
  static constexpr Members<&Self::ObjectType, &Self::MovingTransform, &Self::PositionSourceTransform,
                           &Self::TranslationCurve, &Self::TranslationToNextBuildingCurve>
      DeclareFields;
};

// Tells how the camera of a base reacts to the player's finger. After a drag, the camera slides on by its inertia,
// which goes from 1 to 0.
struct CameraBuilderParametersScriptable : DataAsset {
  float InertiaDump = 0.072f;  // how much inertia is lost in each frame
  float BoundMultiplier = 12;  // how strongly the camera is braked, and how strongly it bounces back at the edge
  // The game waits for the move to a finished building until the camera has made this part of the way.
  float FinishCameraProcessFinalFocusPercent = 0.9f;
  float TimeChangeFlor = 0.3f;  // the seconds of dragging after which the focus has reached the height of another floor
  float SensivityMult = 0;      // how much inertia each pixel gives by which the finger moves

  using Self = CameraBuilderParametersScriptable;
  static constexpr Members<&Self::InertiaDump, &Self::BoundMultiplier, &Self::FinishCameraProcessFinalFocusPercent,
                           &Self::TimeChangeFlor, &Self::SensivityMult>
      DeclareFields;
};

// A circle on the ground. The player can drag the focus, which is the point at which the camera looks, but not out of
// this circle.
struct BuilderSphereBounds {
  int Floor = 0;
  Vector2 Center;  // X and Z
  float Radius = 25;

  float DistanceTo(const Vector3& point) const { return Engine::Distance(Center, Vector2{point.X, point.Z}); }
  // Returns the point itself if it is within the circle.
  Vector3 ClosestPoint(const Vector3& point) const;
  bool operator==(const BuilderSphereBounds& other) const { return Center == other.Center && Radius == other.Radius; }
};

// The move that the camera makes now, or will make next. The camera looks at the focus point, a point on the ground.
// There are three kinds of moves:
//
//   plain           The focus point moves to a target, and the camera goes with it.
//   directed        The camera moves to a position of its own, and looks at the target from there.
//   along a spline  The focus point follows the spline, and the camera goes with it.
struct MovementCameraData {
  Ref<Engine::Object> FocusPointTransform;  // the target; null while the player moves the camera
  // CameraPointNewPosition is where the camera goes in a directed move.
  Vector3 FocusPointPreviousPosition, CameraPointPreviousPosition, CameraPointNewPosition;
  bool NeedMove = false;           // true until a plain move has ended
  bool DirectiveMove = false;      // true if a directed move shall begin
  bool IsInProcess = false;        // true while the game has to wait for the camera
  bool IsTouching = false;         // true while a finger is on the scene
  float TimeForEvaluateSpeed = 0;  // the seconds since the move has begun
  Curve CurrentCameraTranslationCurve, CurrentFocusPointTranslationCurve;

  // The next three fields are only used for a move along a spline.
  Ref<Engine::SplineContainer> FocusSplineContainer;
  Curve SplineMoveRule;  // how far the focus has got, from 0 to 1, after which part of the duration
  float Duration = 0;    // in seconds

  bool CanMoveToFocus() const { return NeedMove && FocusPointTransform; }
  void WithCurve(const Curve& camera, const Curve& focus);
};

// Decides where the camera is in the scene of a base, and where it looks.
class CameraSystemControllerMono : public Engine::Component, public ICameraPositionContext, public IProcessableObject {
 public:
  std::vector<ObjectBehaviourValues> CameraSystemObjects;  // the camera, the focus and the direct view, in this order
  float FinalAnimationLenght = 1.87f;                      // the seconds that a directed move takes
  float AwaitCameraTranslationPercent = 1;  // the part of the way after which the game no longer waits for a plain move
  Ref<CameraBuilderParametersScriptable> CameraParameters;
  Ref<Engine::Object> WallSlicerAnchor;  // marks the point around which walls are cut away, to show a room
  Ref<Game::BuildingAnimationCurvesHolder> BuildingAnimationCurvesHolder;
  Ref<DataBinding::TweenAnimation> ShakeAnimation;

  Game::MovementCameraData MovementCameraData;
  Vector3 CameraFromFocusPointOffset;  // where the camera is, relative to the focus
  float ZoomInCoefficient = 1;         // 0.7 takes the camera to 70 % of its distance from the focus

  const ObjectBehaviourValues& CameraObject() const { return CameraSystemObjects.at(0); }
  const ObjectBehaviourValues& FocusPointObject() const { return CameraSystemObjects.at(1); }
  const ObjectBehaviourValues& DirectViewObject() const { return CameraSystemObjects.at(2); }
  Vector3 FocusPosition() const { return FocusPointObject().PositionSourceTransform->Position(); }

  bool IsLoaded() const override { return !CameraSystemObjects.empty() && CameraObject().PositionSourceTransform; }
  Vector3 CameraPosition() const override { return CameraObject().PositionSourceTransform->Position(); }
  Engine::Rotation CameraRotation() const override { return CameraObject().PositionSourceTransform->Rotation(); }
  void UpdateCameraPosition() { CameraPointUpdated.Raise(*this); }
  // If `looksAtFocus` is false, the camera isn't turned.
  void Place(const Vector3& focus, const Vector3& camera, bool looksAtFocus);

  bool IsCurrentProcess() const override { return MovementCameraData.IsInProcess; }
  void SpeedUp() override;
  bool IsBlockedByStoryLine() const;

  // Must be called before all other functions. From then on, the camera keeps the distance and direction that it has
  // now from the focus point. `blockSource` says whether a lesson is using the camera, and must exist for as long as
  // the scene is used.
  void InitCameraSystem(const IBlockCameraByStoryLineInfo* blockSource);
  // Returns the record of the new move, in which the caller can set the curves.
  Game::MovementCameraData& MoveCamera(Engine::Object& target);
  void MoveToWithDefaultTranslationCurve(Engine::Object& target);

  // These two do nothing while a lesson uses the camera to show something to the player.
  void SetCameraFocusPoint(Engine::Object& target);
  void SetAnotherBuildingFocusPoint(Engine::Object& target);
  // Moves the camera for a lesson, even if another move was about to begin.
  void SetStoryFocusPoint(Engine::Object& target);
  // Begins a directed move: the camera goes to `cameraPosition`, and looks at the target from there.
  void SetDirectiveFocusPoint(Engine::Object& target, const Vector3& cameraPosition);

  void MoveFocusBySpline(Engine::SplineContainer& spline, float duration, const Curve& rule);
  void SetCameraFocusImmediately(const Vector3& focus) { Place(focus, focus + CameraFromFocusPointOffset, true); }
  void SetCameraFocusImmediately(const Engine::Object& focus) { SetCameraFocusImmediately(focus.Position()); }

  static void DeclareFields(Framework::Fields<CameraSystemControllerMono> fields);

 private:
  bool IsTarget(const Engine::Object& object) const { return MovementCameraData.FocusPointTransform == &object; }
  Game::MovementCameraData& NoteMove(Engine::Object& target);

  const IBlockCameraByStoryLineInfo* _blockStoryLine = nullptr;
};

}  // namespace Zendrik::Game
