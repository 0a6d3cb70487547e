#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/RaidChests.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"
#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"

namespace Zendrik::Game {

// The area around a building in which the player can drag the camera.
struct BuilderSphereBoundsMono : Engine::Component {
  float Radius = 15;

  static constexpr Members<&BuilderSphereBoundsMono::Radius> DeclareFields;
};

// How the camera flies around a finished building.
struct BuildingPartsGroupsCameraFinalBehaviourInfo {
  Ref<Engine::SplineContainer> FullHouseFocusSpline;
  float SplineMovingDurationInSec = 0;
  Curve SplineMovingRule = Curve::Ease();

  bool IsSplineMovementNeeded() const { return static_cast<bool>(FullHouseFocusSpline); }

  using Self = BuildingPartsGroupsCameraFinalBehaviourInfo;
  static constexpr Members<&Self::FullHouseFocusSpline, &Self::SplineMovingDurationInSec, &Self::SplineMovingRule>
      DeclareFields;
};

// One building of a base: a house, or one storey of a house, with its own roof and everything that stands in it. The
// player builds it by pressing cards on the screen. Card 0 builds the floor and the walls, which are called the box.
// The other cards build the things in the house, such as a bed.
class BuildingPartsGroupsMono : public Engine::Component {
 public:
  int BuildingFloorNumber = 0;
  std::vector<Ref<BuildingPartsMono>> BuildingPartsGroups;  // the parts of each card
  std::vector<Ref<BuildingRoomControllerMono>> BuildingRooms;
  Ref<BuildingRoofMono> CompleteActionObject;  // the roof, which appears when floor and walls are finished
  bool IsTopmostFloor = false;                 // whether no other storey stands on this one; then the roof always stays
  Ref<BuildingRoofMono> Beams;                 // what changes as soon as the first part is built: the building site
  Ref<BuilderSphereBoundsMono> BuildingBounds;
  Ref<BuildingRoomControllerMono> ChestRoom;  // the room that raiders come into
  Ref<RaidChestSystemMono> ChestSystem;

  // When the floor and the walls are finished, the camera looks at GeneralFocusPoint. Then the walls around
  // GeneralSlicePoint are cut away, so that the player can look into the house. GeneralSliceBorder marks how far from
  // this point walls are cut away.
  Ref<Engine::Object> GeneralFocusPoint, GeneralSlicePoint, GeneralSliceBorder;
  // When the whole building is finished, the camera moves to FinalAngle and looks at FinalFocusPoint. Then it flies
  // along the spline or, after WaitForCompleteTime seconds, moves on to FullHouseFocusPoint.
  Ref<Engine::Object> FinalAngle, FinalFocusPoint, FullHouseFocusPoint;
  float WaitForCompleteTime = 1.85f;
  BuildingPartsGroupsCameraFinalBehaviourInfo SplineCameraData;
  // If this is true, the finished building is shown from the floor CompleteActionFloor.
  bool IsAnotherFloorNeedForCompleeteAction = false;
  int CompleteActionFloor = 0;

  Framework::Event<Engine::Object&, const Vector3&> UpdateSlicePointTransformEvent;
  Framework::Event<Engine::Object&> UpdateFocusPointTransformEvent;
  Framework::Event<> PlayFinalRoomSoundEvent;

  bool IsBuildingBoxComplete() const { return _isFinalizeBuildingBoxView; }  // floor and walls are finished
  // Returns the part that an upgrade of this card adds, or null if there is none. Part 0 comes with the first upgrade.
  BuildingAbstractPartMono* Part(int cardIndex, int partIndex) const;
  // Returns the room in which a part stands, or null if there is none. Also sets the room's RoomFocusObject, at which
  // the camera has to look to show this part.
  BuildingRoomControllerMono* GetFocusAndSlicePointsByPartIndex(int cardIndex, int partIndex) const;
  BuilderSphereBounds GetBuildingBounds() const;

  void Init();
  // Gives all parts their initial state: what isn't built yet is hidden.
  void SetPartsState() const;
  // Shows a new part with an animation. If `immediately` is true, shows this part and all earlier parts of the card at
  // once. When the floor and the walls are complete, the roof appears, too. If the player has seen it before (isKnown),
  // it is there at once.
  void UpdateView(int cardIndex, int partIndex, bool immediately, bool isKnown);
  // Shows or hides the roof, and cuts the walls or makes them whole, depending on the floor that the player looks at.
  void UpdateViewAfterFloorChanged(int floor, bool immediately) const;

  static void DeclareFields(Framework::Fields<BuildingPartsGroupsMono> fields);

 private:
  BuildingPartList AllParts() const;
  void FinishBox(bool immediately, bool isKnown);
  void FinishWalls(bool immediately);
  WallAnimationCalls CallsOfWave(const Ref<BuildingRoomControllerMono>& room);
  void ShowWholeBuilding();
  void OnCompleteWallAnimation();

  bool _isFinalizeBuildingBoxView = false;  // whether floor and walls are finished
  int _wallAnimationsAmount = 0;            // the number of rooms whose walls are still moving
};

}  // namespace Zendrik::Game
