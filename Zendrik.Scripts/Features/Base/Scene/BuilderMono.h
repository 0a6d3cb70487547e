#pragma once

#include <climits>

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

namespace Zendrik::Game {

// One floor of a base, and what is seen of it. Floor 0 is the ground floor, and floors below 0 are cellars.
struct BuilderFloorsInformation {
  int FloorNumber = 0;
  std::vector<Ref<Engine::Object>> FloorObjects;

  // Shows or hides the floor, depending on the floor that the player looks at. The floors between the ground and the
  // player's floor are shown too, because the player's floor stands on them.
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
  // The number of floors that the player can go to. It stays 0 while there is only the ground floor.
  const Tools::Property<int>& AvailableFloorsAmount() const { return _availableFloorsAmount; }
  float CurrentFloorHeight() const;
  // The point on the current floor that the camera has to look at. It is a different object after each change of the
  // floor, because the camera doesn't begin a new move to an object that it looks at already.
  Engine::Object& CurrentElevationTransform() const { return *_elevations[0]; }
  // Returns the floor that the button for floors leads to: the next one above, and after the highest one the lowest. If
  // a base has only cellars, the button leads down instead, and after the lowest one back to the ground floor.
  int GetNextAvailableFloor() const;

  void Init(CameraSystemControllerMono& camera, int lowestFloor, int highestFloor);
  // Lets the player go to this floor, if the base has it.
  void TryAddAvailableFloor(int floor);
  // Makes this the current floor.
  void UpdateFloorsRange(int floor);
  // Makes this the current floor, and puts CurrentElevationTransform there.
  void UpdateElevationTo(int floor);

 private:
  Tools::Property<int> _currentFloor{NoFloor}, _availableFloorsAmount;
  int _lowestFloor = 0, _highestFloor = 0;
  std::set<int> _availableFloors{0};
  Ref<CameraSystemControllerMono> _camera;
  Ref<Engine::Object> _elevations[2];
};

// The buildings of a base. So that the player can look into them, higher floors are hidden, and the walls before the
// room that the camera looks at are cut away.
class BuilderMono : public Engine::Component, public IBuilderObject {
 public:
  std::vector<Ref<BuildingPartsGroupsMono>> Buildings;
  std::vector<BuilderFloorsInformation> BuilderFloorsInformationArray;  // from the lowest floor to the highest

  Game::BuilderFloors BuilderFloors;
  std::vector<BuilderSphereBounds> BuildingsBounds;  // the areas in which the player can drag the camera
  int LastUpdatedBuildingGroupIndex = -1;            // the building that was upgraded last, or -1
  Framework::Event<int, bool> OnBuildingCompleted;   // passes the building's index, and whether to show this at once
  Framework::Event<BuildingAbstractPartMono&> OnPartAnimation;  // raised when an upgrade has shown a new part

  // Returns the building with this index, or null if there is none.
  BuildingPartsGroupsMono* Building(int index) const;

  void Init(CameraSystemControllerMono& camera);
  // Gives all parts their initial state: what isn't built yet is hidden.
  void SetPartsState() const;
  void CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately, bool invokePartAnimationCallback,
                    bool afterWeaponUpgrade) override;
  void Completed(int buildingIndex, bool immediately) override;

  // Shows what the player can see from this floor, and hides everything else. Does nothing if this is the current floor
  // already, so call this before BuilderFloors is changed.
  void UpdateFloorsView(int floor, bool immediately) const;
  // Shows this floor, and makes it the current one.
  void GoToFloor(int floor, bool immediately);
  void SetAllFloorsAvailable();
  // Called when the player presses the button for other floors. Goes to the next floor that they can visit.
  void UpdateElevationToNextBuilder() { GoToFloor(BuilderFloors.GetNextAvailableFloor(), true); }

  // Lets the player look into this room: goes to its floor, and cuts away the walls in front of it. The room belongs to
  // the card with the index `cardIndex`.
  void BuilderUpdateCurrentVisual(int buildingIndex, int cardIndex, BuildingRoomControllerMono& room);
  void DeselectRoom();

  // Cuts away the walls around a point. `distances` says how far from the point walls are cut away, along the point's
  // own X and Z axes.
  void SetCameraSlicePoint(Engine::Object& point, const Vector3& distances);
  // Makes all walls whole again.
  void ResetPointSlice() { SetCameraSlicePoint(*_wallSlicerAnchor, {}); }

  void OnEnabled() override;
  void OnDisabled() override { BuilderFloors.UpdateFloorsRange(Game::BuilderFloors::NoFloor); }
  static constexpr Members<&BuilderMono::Buildings, &BuilderMono::BuilderFloorsInformationArray> DeclareFields;

 private:
  Ref<Engine::Object> _wallSlicerAnchor;
  Ref<BuildingRoomControllerMono> _selectedRoom;
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
