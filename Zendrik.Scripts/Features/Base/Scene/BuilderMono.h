#pragma once

#include <climits>

#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRootBase.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

namespace Zendrik::Game {

// Floors below 0 are cellars.
struct BuilderFloorsInformation {
  int FloorNumber = 0;
  std::vector<Ref<Engine::Object>> FloorObjects;

  // Above the ground, what is below the current floor stays.
  void SwitchTransformsVisibility(int currentFloor) const;

  using Self = BuilderFloorsInformation;
  static constexpr Members<&Self::FloorNumber, &Self::FloorObjects> DeclareFields;
};

// Which floor is looked at, and to which the player may go.
class BuilderFloors {
 public:
  static constexpr float FloorHeight = 2.48f;
  static constexpr int NoFloor = INT_MIN;

  const Tools::Property<int>& CurrentBuilderFloor() const { return _currentFloor; }
  // 0 until a floor joins the ground floor.
  const Tools::Property<int>& AvailableFloorsAmount() const { return _availableFloorsAmount; }
  float CurrentFloorHeight() const;
  // Where the camera's focus belongs on the floor. It is another object each time, so that the camera sets out anew.
  Engine::Object& CurrentElevationTransform() const { return *_elevations[0]; }
  // Upwards and round, or downwards where there are only cellars.
  int GetNextAvailableFloor() const;

  void Init(CameraSystemControllerMono& camera, int lowestFloor, int highestFloor);
  void TryAddAvailableFloor(int floor);
  void UpdateFloorsRange(int floor);
  void UpdateElevationTo(int floor);

 private:
  Tools::Property<int> _currentFloor{NoFloor}, _availableFloorsAmount;
  int _lowestFloor = 0, _highestFloor = 0;
  std::set<int> _availableFloors{0};
  Ref<CameraSystemControllerMono> _camera;
  Ref<Engine::Object> _elevations[2];
};

// The buildings of a base, and how they are opened to the eye: floors are taken off, and walls cut away.
class BuilderMono : public Engine::Component, public IBuilderObject {
 public:
  std::vector<Ref<BuildingPartsGroupsMono>> Buildings;
  std::vector<BuilderFloorsInformation> BuilderFloorsInformationArray;  // from the lowest up

  Game::BuilderFloors BuilderFloors;
  std::vector<BuilderSphereBounds> BuildingsBounds;
  int LastUpdatedBuildingGroupIndex = -1;
  Framework::Event<int, bool> OnBuildingCompleted;  // its index, and whether at once
  Framework::Event<BuildingAbstractPartMono&> OnPartAnimation;

  // Null where there is none.
  BuildingPartsGroupsMono* Building(int index) const;

  void Init(CameraSystemControllerMono& camera);
  void SetPartsState() const;
  void CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately, bool invokePartAnimationCallback,
                    bool afterWeaponUpgrade) override;
  void Completed(int buildingIndex, bool immediately) override;

  // Does nothing for the current floor, so it comes before the floor is set.
  void UpdateFloorsView(int floor, bool immediately) const;
  // View and elevation.
  void GoToFloor(int floor, bool immediately);
  void SetAllFloorsAvailable();
  void UpdateElevationToNextBuilder() { GoToFloor(BuilderFloors.GetNextAvailableFloor(), true); }

  // For the room of a card that is looked at.
  void BuilderUpdateCurrentVisual(int buildingIndex, int cardIndex, BuildingRoomControllerMono& room);
  void DeselectRoom();

  // The cut reaches that far from the point, along the point's own X and Z.
  void SetCameraSlicePoint(Engine::Object& point, const Vector3& distances);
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
