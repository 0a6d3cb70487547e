#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/RaidChests.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"
#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"

namespace Zendrik::Game {

struct BuilderSphereBoundsMono : Engine::Component {
  float Radius = 15;

  static constexpr Members<&BuilderSphereBoundsMono::Radius> DeclareFields;
};

// The flight around a building that is finished.
struct BuildingPartsGroupsCameraFinalBehaviourInfo {
  Ref<Engine::SplineContainer> FullHouseFocusSpline;
  float SplineMovingDurationInSec = 0;
  Curve SplineMovingRule = Curve::Ease();

  bool IsSplineMovementNeeded() const { return static_cast<bool>(FullHouseFocusSpline); }

  using Self = BuildingPartsGroupsCameraFinalBehaviourInfo;
  static constexpr Members<&Self::FullHouseFocusSpline, &Self::SplineMovingDurationInSec, &Self::SplineMovingRule>
      DeclareFields;
};

// One building of a base: its box of floor and walls, which is card 0, and what stands in it.
class BuildingPartsGroupsMono : public Engine::Component {
 public:
  int BuildingFloorNumber = 0;
  std::vector<Ref<BuildingPartsMono>> BuildingPartsGroups;  // by card
  std::vector<Ref<BuildingRoomControllerMono>> BuildingRooms;
  Ref<BuildingRoofMono> CompleteActionObject;  // the roof of the box
  bool IsTopmostFloor = false;                 // it stays when a floor above is looked at
  Ref<BuildingRoofMono> Beams;                 // come with the first part
  Ref<BuilderSphereBoundsMono> BuildingBounds;
  Ref<BuildingRoomControllerMono> ChestRoom;
  Ref<RaidChestSystemMono> ChestSystem;

  // When the box is finished
  Ref<Engine::Object> GeneralFocusPoint, GeneralSlicePoint, GeneralSliceBorder;
  // When all is
  Ref<Engine::Object> FinalAngle, FinalFocusPoint, FullHouseFocusPoint;
  float WaitForCompleteTime = 1.85f;
  BuildingPartsGroupsCameraFinalBehaviourInfo SplineCameraData;
  bool IsAnotherFloorNeedForCompleeteAction = false;
  int CompleteActionFloor = 0;

  Framework::Event<Engine::Object&, const Vector3&> UpdateSlicePointTransformEvent;
  Framework::Event<Engine::Object&> UpdateFocusPointTransformEvent;
  Framework::Event<> PlayFinalRoomSoundEvent;

  bool IsBuildingBoxComplete() const { return _isFinalizeBuildingBoxView; }
  // Null where there is none.
  BuildingAbstractPartMono* Part(int cardIndex, int partIndex) const;
  BuildingRoomControllerMono* GetFocusAndSlicePointsByPartIndex(int cardIndex, int partIndex) const;
  BuilderSphereBounds GetBuildingBounds() const;

  void Init();
  void SetPartsState() const;
  void UpdateView(int cardIndex, int partIndex, bool immediately, bool afterWeaponUpgrade);
  void UpdateViewAfterFloorChanged(int floor, bool immediately) const;

  static void DeclareFields(Framework::Fields<BuildingPartsGroupsMono> fields);

 private:
  BuildingPartList AllParts() const;
  void OnCompleteWallAnimation();

  bool _isFinalizeBuildingBoxView = false;
  int _wallAnimationsAmount = 0;  // of rooms
};

}  // namespace Zendrik::Game
