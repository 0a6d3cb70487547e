#pragma once

#include <functional>
#include <optional>
#include <set>

#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// Rooms and their walls. A wall stands on its blocker, a low ledge that stays when the wall is cut away.
namespace Zendrik::Game {

class BuildingRoofMono;

struct BuildingWallMaterialAssociation {
  Ref<Engine::Renderer> WallMeshRenderer;
  Ref<Engine::Material> WallDefaultMaterial, WallSliceMaterial;

  using Self = BuildingWallMaterialAssociation;
  static constexpr Members<&Self::WallMeshRenderer, &Self::WallDefaultMaterial, &Self::WallSliceMaterial> DeclareFields;
};

class BuildingWallPartMono : public BuildingFoundationPartMono {
 public:
  bool CanBeSliced = true;
  Ref<Engine::Object> MeshTransform;  // what the wave moves
  Ref<Engine::Renderer> WallMeshRenderer, BlockerMeshRenderer;
  Ref<Engine::Material> WallDefaultMaterial, WallSliceMaterial, BlockerDefaultMaterial, BlockerSelectedMaterial;
  std::vector<BuildingWallMaterialAssociation> AdditionalWalls;

  // Only on the current floor is it cut.
  void UpdateWallMaterials(bool isCurrentFloor);
  void SetCurrentBlockerMaterial() const;

  static void DeclareFields(Framework::Fields<BuildingWallPartMono> fields);

 protected:
  virtual void UpdateWallAndBlockerMaterials(bool isCurrentFloor);
};

enum class DoorType { Wood, ChainLink, Metal };

struct BuildingDoorPartMono : BuildingWallPartMono {
  Ref<Engine::Object> DoorTransform;  // a raider takes its parent off the wall
  Game::DoorType DoorType = Game::DoorType::Wood;

  using Self = BuildingDoorPartMono;
  static constexpr MembersAfter<BuildingWallPartMono, &Self::DoorTransform, &Self::DoorType> DeclareFields{};
};

// The wave that runs through the walls of a room when the last of them is built.
struct WallAnimationParameters : DataAsset {
  float MaxHeight = 0;
  Curve PositionAnimationCurve, ColorAnimationCurve;
  float PositionAnimationDuration = 1;  // of one wall
  Color WallEffectColor;
  int WallColorEffectFlowCount = 3;  // how many move at once

  using Self = WallAnimationParameters;
  static constexpr Members<&Self::MaxHeight, &Self::PositionAnimationCurve, &Self::PositionAnimationDuration,
                           &Self::WallEffectColor, &Self::ColorAnimationCurve, &Self::WallColorEffectFlowCount>
      DeclareFields;
};

struct WallAnimationCalls {
  std::function<void()> OnComplete = {};
  std::function<void()> OnBegin = {};
  bool IsLastWallSection = false;  // the last wall hurries into place first
};

class BuildingRoomControllerMono : public Engine::Component {
 public:
  std::vector<Ref<BuildingWallPartMono>> Walls;            // in the order of the wave
  std::vector<Ref<BuildingWallPartMono>> AdditionalWalls;  // outside it
  BuildingPartList Parts;                                  // without a list, all of its building
  std::vector<Ref<Engine::Object>> ObjectsHideOnRoomSelected;
  Ref<Game::WallAnimationParameters> WallAnimationParameters;  // no wave without
  Ref<Engine::Object> RoomFocusObject;
  Ref<Engine::Object> RoomSliceObject, RoomSliceBorderObject;  // the middle of the cut, and a corner below it
  bool SeparateFocusPoints = false;
  Ref<BuildingRoofMono> RoomRoofObject;  // comes with the last part

  Ref<BuildingDoorPartMono> RadingDoor;
  Ref<Engine::Object> RaidingDirectionTransform, RaidFocusPoint;
  Ref<Engine::SplineContainer> RaidDoorstepSplineContainer;
  float RaidZoomInCoefficient = 0.7f;

  bool HasWallsAnimation() const { return WallAnimationParameters && !Walls.empty(); }
  Vector3 SliceDistances() const { return RoomSliceBorderObject->Local().Position; }

  void InitWalls() const;
  // A part counts once, however often it is shown.
  void RoomCompleteMethod(const BuildingAbstractPartMono& part, bool immediately);
  // Otherwise than at once it needs a wave, and happens at the end of that.
  void UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls = {});
  void UpdateRoomSelection(bool isSelected) const;

  void Update() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<BuildingRoomControllerMono> fields);

 private:
  struct WallAnimation {
    WallAnimationCalls Calls;
    bool IsCurrentFloor;
    Color StartColor;
    std::optional<float> WaitLeft;
    float Elapsed = 0;
  };
  void ShowWave(float seconds) const;
  void EndWave();

  std::set<std::uint64_t> _builtParts;
  std::optional<WallAnimation> _wave;
};

}  // namespace Zendrik::Game
