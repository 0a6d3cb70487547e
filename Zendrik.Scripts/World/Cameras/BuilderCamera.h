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

// The camera of a base keeps one offset from a focus, and it is the focus that is moved about. A move is asked for
// here, and made by the modes of BuilderCameraStates.h.
namespace Zendrik::Game {

struct BuildingAnimationCurvesHolder;
class IBlockCameraByStoryLineInfo;

enum class CameraSystemObjectTypes { Camera, FocusPoint, DirectView, RaidView };

struct ObjectBehaviourValues {
  CameraSystemObjectTypes ObjectType = CameraSystemObjectTypes::Camera;
  Ref<Engine::Object> MovingTransform;
  Ref<Engine::Object> PositionSourceTransform;  // what is read; it may hang from the moving one
  Curve TranslationCurve, TranslationToNextBuildingCurve;

  using Self = ObjectBehaviourValues;
  static constexpr Members<&Self::ObjectType, &Self::MovingTransform, &Self::PositionSourceTransform,
                           &Self::TranslationCurve, &Self::TranslationToNextBuildingCurve>
      DeclareFields;
};

struct CameraBuilderParametersScriptable : DataAsset {
  float InertiaDump = 0.072f;  // in each frame
  float BoundMultiplier = 12;
  float FinishCameraProcessFinalFocusPercent = 0.9f;
  float TimeChangeFlor = 0.3f;
  float SensivityMult = 0;  // the inertia that a dragged pixel gives

  using Self = CameraBuilderParametersScriptable;
  static constexpr Members<&Self::InertiaDump, &Self::BoundMultiplier, &Self::FinishCameraProcessFinalFocusPercent,
                           &Self::TimeChangeFlor, &Self::SensivityMult>
      DeclareFields;
};

// A circle on the ground that the player can't drag the focus out of.
struct BuilderSphereBounds {
  int Floor = 0;
  Vector2 Center;  // X and Z
  float Radius = 25;

  float DistanceTo(const Vector3& point) const { return Engine::Distance(Center, Vector2{point.X, point.Z}); }
  Vector3 ClosestPoint(const Vector3& point) const;
  bool operator==(const BuilderSphereBounds& other) const { return Center == other.Center && Radius == other.Radius; }
};

// The move that is asked for or under way.
struct MovementCameraData {
  Ref<Engine::Object> FocusPointTransform;
  Vector3 FocusPointPreviousPosition, CameraPointPreviousPosition, CameraPointNewPosition;
  bool NeedMove = false;
  bool DirectiveMove = false;
  bool IsInProcess = false;
  bool IsTouching = false;  // a finger is on the scene
  float TimeForEvaluateSpeed = 0;
  Curve CurrentCameraTranslationCurve, CurrentFocusPointTranslationCurve;

  Ref<Engine::SplineContainer> FocusSplineContainer;
  Curve SplineMoveRule;
  float Duration = 0;

  bool CanMoveToFocus() const { return NeedMove && FocusPointTransform; }
  void WithCurve(const Curve& camera, const Curve& focus);
};

class CameraSystemControllerMono : public Engine::Component, public ICameraPositionContext, public IProcessableObject {
 public:
  std::vector<ObjectBehaviourValues> CameraSystemObjects;  // camera, focus and direct view
  float FinalAnimationLenght = 1.87f;                      // of a directed move
  float AwaitCameraTranslationPercent = 1;                 // of the way, from where a move is no longer waited for
  Ref<CameraBuilderParametersScriptable> CameraParameters;
  Ref<Engine::Object> WallSlicerAnchor;
  Ref<Game::BuildingAnimationCurvesHolder> BuildingAnimationCurvesHolder;
  Ref<DataBinding::TweenAnimation> ShakeAnimation;

  Game::MovementCameraData MovementCameraData;
  Vector3 CameraFromFocusPointOffset;
  float ZoomInCoefficient = 1;

  const ObjectBehaviourValues& CameraObject() const { return CameraSystemObjects.at(0); }
  const ObjectBehaviourValues& FocusPointObject() const { return CameraSystemObjects.at(1); }
  const ObjectBehaviourValues& DirectViewObject() const { return CameraSystemObjects.at(2); }
  Vector3 FocusPosition() const { return FocusPointObject().PositionSourceTransform->Position(); }

  bool IsLoaded() const override { return !CameraSystemObjects.empty() && CameraObject().PositionSourceTransform; }
  Vector3 CameraPosition() const override { return CameraObject().PositionSourceTransform->Position(); }
  Engine::Rotation CameraRotation() const override { return CameraObject().PositionSourceTransform->Rotation(); }
  void UpdateCameraPosition() { CameraPointUpdated.Raise(*this); }
  // Puts both there and tells of it.
  void Place(const Vector3& focus, const Vector3& camera, bool looksAtFocus);

  bool IsCurrentProcess() const override { return MovementCameraData.IsInProcess; }
  void SpeedUp() override;
  bool IsBlockedByStoryLine() const;

  // Takes the offset from where camera and focus are. The source outlives the scene's use.
  void InitCameraSystem(const IBlockCameraByStoryLineInfo* blockSource);
  Game::MovementCameraData& MoveCamera(Engine::Object& target);
  void MoveToWithDefaultTranslationCurve(Engine::Object& target);
  // These two give way to a story. None of the four begins anew for the present target.
  void SetCameraFocusPoint(Engine::Object& target);
  void SetAnotherBuildingFocusPoint(Engine::Object& target);
  void SetStoryFocusPoint(Engine::Object& target);
  void SetDirectiveFocusPoint(Engine::Object& target, const Vector3& cameraPosition);
  void MoveFocusBySpline(Engine::SplineContainer& spline, float duration, const Curve& rule);
  void SetCameraFocusImmediately(const Vector3& focus) { Place(focus, focus + CameraFromFocusPointOffset, true); }
  void SetCameraFocusImmediately(const Engine::Object& focus) { SetCameraFocusImmediately(focus.Position()); }

  static void DeclareFields(Framework::Fields<CameraSystemControllerMono> fields);

 private:
  bool IsTarget(const Engine::Object& object) const { return MovementCameraData.FocusPointTransform == &object; }

  const IBlockCameraByStoryLineInfo* _blockStoryLine = nullptr;
};

}  // namespace Zendrik::Game
