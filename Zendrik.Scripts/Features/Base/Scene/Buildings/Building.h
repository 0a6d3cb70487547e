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

// How the camera flies around a finished building. If there is no spline, the camera doesn't fly around this building.
struct BuildingPartsGroupsCameraFinalBehaviourInfo {
  Ref<Engine::SplineContainer> FullHouseFocusSpline;
  float SplineMovingDurationInSec = 0;
  Curve SplineMovingRule = Curve::Ease();

  bool IsSplineMovementNeeded() const { return static_cast<bool>(FullHouseFocusSpline); }

  using Self = BuildingPartsGroupsCameraFinalBehaviourInfo;
  static constexpr Members<&Self::FullHouseFocusSpline, &Self::SplineMovingDurationInSec, &Self::SplineMovingRule>
      DeclareFields;
};

// One building of a base, with a group of parts for each card. Card 0 builds the house itself, which is called the
// building's box: floor and walls. The other cards build what stands in it.
class BuildingPartsGroupsMono : public Engine::Component {
 public:
  int BuildingFloorNumber = 0;
  std::vector<Ref<BuildingPartsMono>> BuildingPartsGroups;  // the parts of each card
  std::vector<Ref<BuildingRoomControllerMono>> BuildingRooms;
  Ref<BuildingRoofMono> CompleteActionObject;  // the roof, which appears when the box is finished
  bool IsTopmostFloor = false;                 // if true, the roof stays when the player looks at a higher floor
  Ref<BuildingRoofMono> Beams;                 // what changes as soon as the first part is built, such as scaffolding
  Ref<BuilderSphereBoundsMono> BuildingBounds;
  Ref<BuildingRoomControllerMono> ChestRoom;  // the room that raiders come into
  Ref<RaidChestSystemMono> ChestSystem;

  // When the box is finished, the camera looks at GeneralFocusPoint. Then the walls are cut away around
  // GeneralSlicePoint, as far as GeneralSliceBorder.
  Ref<Engine::Object> GeneralFocusPoint, GeneralSlicePoint, GeneralSliceBorder;
  // When the whole building is finished, the camera moves to FinalAngle and looks at FinalFocusPoint. After
  // WaitForCompleteTime seconds, it moves on to FullHouseFocusPoint or flies along the spline.
  Ref<Engine::Object> FinalAngle, FinalFocusPoint, FullHouseFocusPoint;
  float WaitForCompleteTime = 1.85f;
  BuildingPartsGroupsCameraFinalBehaviourInfo SplineCameraData;
  // If this is true, the finished building is shown from the floor CompleteActionFloor.
  bool IsAnotherFloorNeedForCompleeteAction = false;
  int CompleteActionFloor = 0;

  // These events ask for a change of what the player sees and hears: cut the walls at another point, make the camera
  // look at another point, and play the sound of a finished box.
  Framework::Event<Engine::Object&, const Vector3&> UpdateSlicePointTransformEvent;
  Framework::Event<Engine::Object&> UpdateFocusPointTransformEvent;
  Framework::Event<> PlayFinalRoomSoundEvent;

  // Returns whether the building's floor and walls are finished.
  bool IsBuildingBoxComplete() const { return _isFinalizeBuildingBoxView; }
  // Returns a part of a card, or null if there is none.
  BuildingAbstractPartMono* Part(int cardIndex, int partIndex) const;
  // Returns the room in which a part stands, or null if there is none. The room's RoomFocusObject is then what the
  // camera has to look at for this part.
  BuildingRoomControllerMono* GetFocusAndSlicePointsByPartIndex(int cardIndex, int partIndex) const;
  BuilderSphereBounds GetBuildingBounds() const;

  void Init();
  // Gives all parts their initial state: what isn't built yet is hidden.
  void SetPartsState() const;
  // Shows a new part. If `immediately` is true, shows this part and all earlier parts of the card at once. The last
  // part of card 0 also finishes the box. Pass afterWeaponUpgrade if the player comes back from the workshop.
  void UpdateView(int cardIndex, int partIndex, bool immediately, bool afterWeaponUpgrade);
  // Shows or hides the roof, and cuts the walls or makes them whole, depending on the floor that the player looks at.
  void UpdateViewAfterFloorChanged(int floor, bool immediately) const;

  static void DeclareFields(Framework::Fields<BuildingPartsGroupsMono> fields);

 private:
  BuildingPartList AllParts() const;
  void FinishBox(bool immediately, bool afterWeaponUpgrade);
  void FinishWalls(bool immediately);
  void OnCompleteWallAnimation();

  bool _isFinalizeBuildingBoxView = false;  // whether the box is finished
  int _wallAnimationsAmount = 0;            // the number of rooms whose walls are still moving
};

}  // namespace Zendrik::Game
