#pragma once

#include <climits>

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

namespace Zendrik::Game {

// One floor of a base, and what is seen of it. Floor 0 is the ground floor, and floors below 0 are cellars.
struct BuilderFloorsInformation {
  int FloorNumber = 0;
  std::vector<Ref<Engine::Object>> FloorObjects;

  // Shows the floor that the player looks at, and the floors between it and the ground, because they carry it.
  void SwitchTransformsVisibility(int currentFloor) const;

  using Self = BuilderFloorsInformation;
  static constexpr Members<&Self::FloorNumber, &Self::FloorObjects> DeclareFields;
};

// Knows which floor the player looks at, and which floors the player can go to.
class BuilderFloors {
 public:
  static constexpr float FloorHeight = 2.48f;
  static constexpr int NoFloor = INT_MIN;  // the current floor while the base isn't shown

  const Tools::Property<int>& CurrentBuilderFloor() const { return _currentFloor; }
  // The number of floors that the player can go to, or 0 as long as they only have the ground floor.
  const Tools::Property<int>& AvailableFloorsAmount() const { return _availableFloorsAmount; }
  float CurrentFloorHeight() const;
  // The point on the current floor that the camera has to look at.
  Engine::Object& CurrentElevationTransform() const { return *_elevations[0]; }
  // Returns the floor that the player gets to by the button for other floors.
  int GetNextAvailableFloor() const;

  void Init(CameraSystemControllerMono& camera, int lowestFloor, int highestFloor);
  // Lets the player go to this floor, if the base has it.
  void TryAddAvailableFloor(int floor);
  // Makes this the current floor.
  void UpdateFloorsRange(int floor);
  // Makes this the current floor, and puts the point there that the camera has to look at (CurrentElevationTransform).
  void UpdateElevationTo(int floor);

 private:
  Tools::Property<int> _currentFloor{NoFloor}, _availableFloorsAmount;
  int _lowestFloor = 0, _highestFloor = 0;
  std::set<int> _availableFloors{0};
  Ref<CameraSystemControllerMono> _camera;
  Ref<Engine::Object> _elevations[2];  // points for the camera, which take turns; the first one is in use
};

// The buildings of a base. The player always looks at one floor: the floors above it are hidden. When the camera looks
// at a room, the walls in front of this room are cut away.
class BuilderMono : public Engine::Component, public IBuilderObject {
 public:
  std::vector<Ref<BuildingPartsGroupsMono>> Buildings;
  std::vector<BuilderFloorsInformation> BuilderFloorsInformationArray;  // from the lowest floor to the highest

  Game::BuilderFloors BuilderFloors;
  std::vector<BuilderSphereBounds> BuildingsBounds;  // the areas in which the player can drag the camera
  int LastUpdatedBuildingGroupIndex = -1;            // the building that was upgraded last, or -1
  // Raised when a building is finished. Passes the building's index, and whether the people who belong to it are in
  // their places at once (true) or walk there (false).
  Framework::Event<int, bool> OnBuildingCompleted;
  Framework::Event<BuildingAbstractPartMono&> OnPartAnimation;  // raised when an upgrade has shown a new part

  BuildingPartsGroupsMono* Building(int index) const;  // null if there is none

  void Init(CameraSystemControllerMono& camera);
  // Gives all parts their initial state: what isn't built yet is hidden.
  void SetPartsState() const;
  void CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately, bool invokePartAnimationCallback,
                    bool afterWeaponUpgrade) override;
  void Completed(int buildingIndex, bool immediately) override;

  // Shows this floor, but doesn't make it the current floor, as GoToFloor does.
  void UpdateFloorsView(int floor, bool immediately) const;
  void GoToFloor(int floor, bool immediately);
  void SetAllFloorsAvailable();
  void UpdateElevationToNextBuilder() { GoToFloor(BuilderFloors.GetNextAvailableFloor(), true); }

  // Lets the player look into this room: goes to its floor, and cuts away the walls in front of it. The room belongs to
  // the card with the index `cardIndex`.
  void BuilderUpdateCurrentVisual(int buildingIndex, int cardIndex, BuildingRoomControllerMono& room);
  void DeselectRoom();

  // Cuts away all walls around a point. `distances` says how far, along the point's own X and Z axes.
  void SetCameraSlicePoint(Engine::Object& point, const Vector3& distances);
  // Makes all walls whole again.
  void ResetPointSlice() { SetCameraSlicePoint(*_wallSlicerAnchor, {}); }

  void OnEnabled() override;
  void OnDisabled() override { BuilderFloors.UpdateFloorsRange(Game::BuilderFloors::NoFloor); }
  static constexpr Members<&BuilderMono::Buildings, &BuilderMono::BuilderFloorsInformationArray> DeclareFields;

 private:
  void ListenTo(BuildingPartsGroupsMono& building, CameraSystemControllerMono& camera);
  void AddDragArea(const BuildingPartsGroupsMono& building);

  Ref<Engine::Object> _wallSlicerAnchor;  // the point around which the walls are cut away now
  Ref<BuildingRoomControllerMono> _selectedRoom;
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
