#pragma once

#include <functional>
#include <optional>
#include <set>

#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// Rooms and their walls. Each wall stands on a low ledge, the blocker. When the camera looks into the room, the wall is
// cut away, and only its blocker stays.
namespace Zendrik::Game {

class BuildingRoofMono;

// The materials of a wall: one for the whole wall, and one that lets the wall be cut away.
struct BuildingWallMaterialAssociation {
  Ref<Engine::Renderer> WallMeshRenderer;
  Ref<Engine::Material> WallDefaultMaterial, WallSliceMaterial;

  using Self = BuildingWallMaterialAssociation;
  static constexpr Members<&Self::WallMeshRenderer, &Self::WallDefaultMaterial, &Self::WallSliceMaterial> DeclareFields;
};

class BuildingWallPartMono : public BuildingFoundationPartMono {
 public:
  bool CanBeSliced = true;            // whether the wall can be cut away
  Ref<Engine::Object> MeshTransform;  // moves up and down in the wave; see WallAnimationParameters
  Ref<Engine::Renderer> WallMeshRenderer, BlockerMeshRenderer;
  Ref<Engine::Material> WallDefaultMaterial, WallSliceMaterial, BlockerDefaultMaterial, BlockerSelectedMaterial;
  std::vector<BuildingWallMaterialAssociation> AdditionalWalls;

  // If the player looks at the floor on which this wall stands (isCurrentFloor), the wall can be cut away, so that they
  // can look into the room. Otherwise, the wall is whole.
  void UpdateWallMaterials(bool isCurrentFloor);
  // Gives the low ledge below the wall (the blocker) the material for the floor that the player looks at.
  void SetCurrentBlockerMaterial() const;

  static void DeclareFields(Framework::Fields<BuildingWallPartMono> fields);

 protected:
  virtual void UpdateWallAndBlockerMaterials(bool isCurrentFloor);
};

enum class DoorType { Wood, ChainLink, Metal };

struct BuildingDoorPartMono : BuildingWallPartMono {
  Ref<Engine::Object> DoorTransform;  // its parent is moved when a raider kicks in the door
  Game::DoorType DoorType = Game::DoorType::Wood;

  using Self = BuildingDoorPartMono;
  static constexpr MembersAfter<BuildingWallPartMono, &Self::DoorTransform, &Self::DoorType> DeclareFields{};
};

// When a building's floor and walls are finished, a wave runs through the walls of each room: one wall after the other
// rises and sinks again, and flashes in a colour. These are the settings of this wave.
struct WallAnimationParameters : DataAsset {
  float MaxHeight = 0;
  Curve PositionAnimationCurve, ColorAnimationCurve;
  float PositionAnimationDuration = 1;  // how many seconds one wall moves
  Color WallEffectColor;
  // How many walls move at the same time. With 3, each wall begins when the one before it has made a third of its
  // movement.
  int WallColorEffectFlowCount = 3;

  using Self = WallAnimationParameters;
  static constexpr Members<&Self::MaxHeight, &Self::PositionAnimationCurve, &Self::PositionAnimationDuration,
                           &Self::WallEffectColor, &Self::ColorAnimationCurve, &Self::WallColorEffectFlowCount>
      DeclareFields;
};

struct WallAnimationCalls {
  std::function<void()> OnComplete = {};
  std::function<void()> OnBegin = {};
  bool IsLastWallSection = false;  // whether this is the building's last room, whose last wall may still be appearing
};

class BuildingRoomControllerMono : public Engine::Component {
 public:
  std::vector<Ref<BuildingWallPartMono>> Walls;            // in the order in which they move in the wave
  std::vector<Ref<BuildingWallPartMono>> AdditionalWalls;  // walls that don't move in the wave
  BuildingPartList Parts;                                  // if this is empty, Init fills in all parts of the building
  std::vector<Ref<Engine::Object>> ObjectsHideOnRoomSelected;
  Ref<Game::WallAnimationParameters> WallAnimationParameters;  // if this is null, the walls don't move like a wave
  Ref<Engine::Object> RoomFocusObject;                         // what the camera looks at
  // To let the player look into the room, the walls are cut away around RoomSliceObject. RoomSliceBorderObject marks
  // how far.
  Ref<Engine::Object> RoomSliceObject, RoomSliceBorderObject;
  bool SeparateFocusPoints = false;      // if true, the camera looks at the FocusPoint of each part instead
  Ref<BuildingRoofMono> RoomRoofObject;  // appears when all parts of the room are built, such as bunting

  // How raiders come in.
  Ref<BuildingDoorPartMono> RadingDoor;
  Ref<Engine::Object> RaidingDirectionTransform, RaidFocusPoint;
  Ref<Engine::SplineContainer> RaidDoorstepSplineContainer;
  float RaidZoomInCoefficient = 0.7f;

  bool HasWallsAnimation() const { return WallAnimationParameters && !Walls.empty(); }
  // How far the walls are cut away around RoomSliceObject.
  Vector3 SliceDistances() const { return RoomSliceBorderObject->Local().Position; }

  void InitWalls() const;
  // Called when a part of the room is shown. When all parts have been shown, RoomRoofObject appears.
  void RoomCompleteMethod(const BuildingAbstractPartMono& part, bool immediately);
  // If the player looks at the floor of this room (isCurrentFloor), cuts a part of the walls away. Otherwise, makes the
  // walls whole. If `immediately` is false, this happens after the walls have moved like a wave, and only in rooms
  // where they do so.
  void UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls = {});
  // Hides what would be in the way when the player looks at this room.
  void UpdateRoomSelection(bool isSelected) const;

  void Update() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<BuildingRoomControllerMono> fields);

 private:
  // The wave begins when WaitLeft seconds have passed.
  struct WallAnimation {
    WallAnimationCalls Calls;
    bool IsCurrentFloor;
    Color StartColor;
    std::optional<float> WaitLeft;
    float Elapsed = 0;
  };
  void StartWave(bool isCurrentFloor, WallAnimationCalls calls);
  void WaitForWave();
  void ContinueWave();
  float WaveDuration() const;
  void ShowWave(float seconds) const;
  void ShowWallInWave(const BuildingWallPartMono& wall, float share) const;
  void EndWave();

  std::set<std::uint64_t> _builtParts;  // the ids of the parts that have been shown
  std::optional<WallAnimation> _wave;
};

}  // namespace Zendrik::Game
