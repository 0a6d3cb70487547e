#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"

#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {

const Engine::Register<BuilderMono> classes;

void BuilderFloorsInformation::SwitchTransformsVisibility(int currentFloor) const {
  const bool isSeen = FloorNumber == currentFloor || (FloorNumber >= 0 && FloorNumber < currentFloor);
  for (const auto& object : FloorObjects) object->SetActive(isSeen);
}

void BuilderFloors::Init(CameraSystemControllerMono& camera, int lowestFloor, int highestFloor) {
  _camera = camera;
  _lowestFloor = lowestFloor;
  _highestFloor = highestFloor;
  _elevations[0] = camera.Owner().AddChild("ElevationSupportTransform1");
  _elevations[1] = camera.Owner().AddChild("ElevationSupportTransform2");
}

float BuilderFloors::CurrentFloorHeight() const {
  return _currentFloor.Value() == NoFloor ? 0 : static_cast<float>(_currentFloor.Value()) * FloorHeight;
}

int BuilderFloors::GetNextAvailableFloor() const {
  const int current = _currentFloor.Value(), lowest = *_availableFloors.begin(), highest = *_availableFloors.rbegin();
  if (highest > 0) return current < highest ? *_availableFloors.upper_bound(current) : lowest;
  return lowest < current ? lowest : highest;
}

void BuilderFloors::TryAddAvailableFloor(int floor) {
  if (floor < _lowestFloor || floor > _highestFloor || !_availableFloors.insert(floor).second) return;
  _availableFloorsAmount.SetValue(static_cast<int>(_availableFloors.size()));
}

void BuilderFloors::UpdateFloorsRange(int floor) {
  TryAddAvailableFloor(floor);
  _currentFloor.SetValue(floor);
}

void BuilderFloors::UpdateElevationTo(int floor) {
  UpdateFloorsRange(floor);
  std::swap(_elevations[0], _elevations[1]);
  const Vector3 focus = _camera->FocusPosition();
  _elevations[0]->SetPosition({focus.X, CurrentFloorHeight(), focus.Z});
}

BuildingPartsGroupsMono* BuilderMono::Building(int index) const {
  return index >= 0 && index < std::ssize(Buildings) ? Buildings[index].Get() : nullptr;
}

void BuilderMono::Init(CameraSystemControllerMono& camera) {
  using Framework::On;
  BuilderFloors.Init(camera, BuilderFloorsInformationArray.at(0).FloorNumber,
                     BuilderFloorsInformationArray.back().FloorNumber);
  _wallSlicerAnchor = camera.WallSlicerAnchor;
  for (const auto& building : Buildings) {
    _subscriptions.push_back(
        building->UpdateSlicePointTransformEvent.Listen(On<&BuilderMono::SetCameraSlicePoint>(this)));
    _subscriptions.push_back(
        building->UpdateFocusPointTransformEvent.Listen(On<&CameraSystemControllerMono::SetCameraFocusPoint>(&camera)));
    building->Init();
    const BuilderSphereBounds bounds = building->GetBuildingBounds();
    if (std::ranges::count(BuildingsBounds, bounds) == 0) BuildingsBounds.push_back(bounds);
  }
}

// The cut is one for all scenes, and another base may have left it anywhere.
void BuilderMono::OnEnabled() {
  if (_wallSlicerAnchor) ResetPointSlice();
}

void BuilderMono::SetPartsState() const {
  for (const auto& building : Buildings) building->SetPartsState();
}

void BuilderMono::CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately,
                               bool invokePartAnimationCallback, bool afterWeaponUpgrade) {
  BuildingPartsGroupsMono* const building = Building(buildingIndex);
  BuildingAbstractPartMono* const part = building ? building->Part(cardIndex, partIndex) : nullptr;
  if (!part) return;
  LastUpdatedBuildingGroupIndex = buildingIndex;
  building->UpdateView(cardIndex, partIndex, immediately, afterWeaponUpgrade);
  if (invokePartAnimationCallback) OnPartAnimation.Raise(*part);
}

void BuilderMono::Completed(int buildingIndex, bool immediately) {
  const BuildingPartsGroupsMono* const building = Building(buildingIndex);
  if (!building) return;
  OnBuildingCompleted.Raise(buildingIndex, immediately);
  if (building->IsAnotherFloorNeedForCompleeteAction) GoToFloor(building->CompleteActionFloor, immediately);
  const BuildingPartsGroupsMono* const next = Building(buildingIndex + 1);
  BuilderFloors.TryAddAvailableFloor((next ? next : building)->BuildingFloorNumber);
  DeselectRoom();
  for (const auto& part : building->BuildingPartsGroups.back()->BuildingParts) {
    part->StartPartAnimation(immediately, false);
  }
}

void BuilderMono::UpdateFloorsView(int floor, bool immediately) const {
  const int previous = BuilderFloors.CurrentBuilderFloor().Value();
  if (floor == previous) return;
  // Nobody has seen the base without its roofs yet.
  const bool isEntered = previous == Game::BuilderFloors::NoFloor;
  for (const BuilderFloorsInformation& each : BuilderFloorsInformationArray) each.SwitchTransformsVisibility(floor);
  for (const auto& building : Buildings) building->UpdateViewAfterFloorChanged(floor, immediately || isEntered);
}

void BuilderMono::GoToFloor(int floor, bool immediately) {
  UpdateFloorsView(floor, immediately);
  BuilderFloors.UpdateElevationTo(floor);
}

void BuilderMono::SetAllFloorsAvailable() {
  const auto& floors = BuilderFloorsInformationArray;
  for (int floor = floors.front().FloorNumber; floor <= floors.back().FloorNumber; ++floor) {
    BuilderFloors.TryAddAvailableFloor(floor);
  }
}

void BuilderMono::BuilderUpdateCurrentVisual(int buildingIndex, int cardIndex, BuildingRoomControllerMono& room) {
  const BuildingPartsGroupsMono& building = *Buildings.at(buildingIndex);
  GoToFloor(building.BuildingFloorNumber, false);
  SetCameraSlicePoint(*room.RoomSliceObject, building.IsBuildingBoxComplete() ? room.SliceDistances() : Vector3());
  if (cardIndex == 0) return;
  if (_selectedRoom) _selectedRoom->UpdateRoomSelection(false);
  room.UpdateRoomSelection(true);
  _selectedRoom = room;
}

void BuilderMono::DeselectRoom() {
  if (_selectedRoom) std::exchange(_selectedRoom, nullptr)->UpdateRoomSelection(false);
}

void BuilderMono::SetCameraSlicePoint(Engine::Object& point, const Vector3& distances) {
  const Vector3 position = point.Position();
  const Engine::Rotation rotation = point.Rotation();
  _wallSlicerAnchor->SetPosition(position);
  _wallSlicerAnchor->SetRotation(rotation);
  const auto onGround = [](const Vector3& vector) { return Engine::Vector4{vector.X, vector.Z, 0, 0}; };
  Engine::MaterialProperties& global = Engine::MaterialProperties::Global();
  global.SetVector(ShaderConstants::PositionXZ, onGround(position));
  global.SetVector(ShaderConstants::VectorX, onGround(rotation * Vector3{1, 0, 0}));
  global.SetVector(ShaderConstants::VectorZ, onGround(rotation * Vector3{0, 0, 1}));
  global.SetFloat(ShaderConstants::DistanceX, 0.5f - distances.X);
  global.SetFloat(ShaderConstants::DistanceZ, 0.5f - distances.Z);
}

}  // namespace Zendrik::Game
