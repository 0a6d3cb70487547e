#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"

#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {

const Engine::Register<BuilderMono> classes;

void BuilderFloorsInformation::SwitchTransformsVisibility(int currentFloor) const {
  const bool isCurrent = FloorNumber == currentFloor;
  const bool carriesCurrent = FloorNumber >= 0 && FloorNumber < currentFloor;  // floors below 0 are cellars
  for (const auto& object : FloorObjects) object->SetActive(isCurrent || carriesCurrent);
}

void BuilderFloors::Init(CameraSystemControllerMono& camera, int lowestFloor, int highestFloor) {
  _camera = camera;
  _lowestFloor = lowestFloor;
  _highestFloor = highestFloor;
  // The camera looks at one of these points and, after the next change of floors, at the other. It wouldn't move if it
  // got the same point again.
  _elevations[0] = camera.Owner().AddChild("ElevationSupportTransform1");
  _elevations[1] = camera.Owner().AddChild("ElevationSupportTransform2");
}

float BuilderFloors::CurrentFloorHeight() const {
  return _currentFloor.Value() == NoFloor ? 0 : static_cast<float>(_currentFloor.Value()) * FloorHeight;
}

// Returns the floor to which the button for other floors leads. Cellars have numbers below 0.
int BuilderFloors::GetNextAvailableFloor() const {
  const int current = _currentFloor.Value();
  const int lowest = *_availableFloors.begin();
  const int highest = *_availableFloors.rbegin();

  const bool hasUpperFloors = highest > 0;
  if (hasUpperFloors) {
    const bool isAtTop = current >= highest;
    return isAtTop ? lowest : *_availableFloors.upper_bound(current);
  }

  // Without upper floors, the button leads to the lowest cellar, and from there back to the ground floor.
  const bool isAtBottom = current <= lowest;
  return isAtBottom ? highest : lowest;
}

void BuilderFloors::TryAddAvailableFloor(int floor) {
  const bool exists = floor >= _lowestFloor && floor <= _highestFloor;
  if (!exists) return;
  const bool isNew = _availableFloors.insert(floor).second;
  if (isNew) _availableFloorsAmount.SetValue(static_cast<int>(_availableFloors.size()));
}

void BuilderFloors::UpdateFloorsRange(int floor) {
  TryAddAvailableFloor(floor);
  _currentFloor.SetValue(floor);
}

// Makes this the current floor, and puts a point there at which the camera can look.
void BuilderFloors::UpdateElevationTo(int floor) {
  UpdateFloorsRange(floor);

  // The camera only begins to move if it gets another point than the last time. So two points take turns.
  std::swap(_elevations[0], _elevations[1]);
  const Vector3 focus = _camera->FocusPosition();
  _elevations[0]->SetPosition({focus.X, CurrentFloorHeight(), focus.Z});
}

BuildingPartsGroupsMono* BuilderMono::Building(int index) const {
  return index >= 0 && index < std::ssize(Buildings) ? Buildings[index].Get() : nullptr;
}

void BuilderMono::Init(CameraSystemControllerMono& camera) {
  const int lowestFloor = BuilderFloorsInformationArray.at(0).FloorNumber;
  const int highestFloor = BuilderFloorsInformationArray.back().FloorNumber;
  BuilderFloors.Init(camera, lowestFloor, highestFloor);
  _wallSlicerAnchor = camera.WallSlicerAnchor;  // marks the point around which walls are cut away, to show a room
  for (const auto& building : Buildings) {
    ListenTo(*building, camera);
    building->Init();
    AddDragArea(*building);
  }
}

// These events are raised when the walls of the building are finished.
void BuilderMono::ListenTo(BuildingPartsGroupsMono& building, CameraSystemControllerMono& camera) {
  using Framework::On;
  _subscriptions.push_back(building.UpdateSlicePointTransformEvent.Listen(On<&BuilderMono::SetCameraSlicePoint>(this)));
  _subscriptions.push_back(
      building.UpdateFocusPointTransformEvent.Listen(On<&CameraSystemControllerMono::SetCameraFocusPoint>(&camera)));
}

// Buildings that stand on top of each other have the same area, which is added only once.
void BuilderMono::AddDragArea(const BuildingPartsGroupsMono& building) {
  const BuilderSphereBounds area = building.GetBuildingBounds();
  const bool isNew = std::ranges::count(BuildingsBounds, area) == 0;
  if (isNew) BuildingsBounds.push_back(area);
}

// All bases share the setting that cuts walls away, and another base may have used it before.
void BuilderMono::OnEnabled() {
  if (_wallSlicerAnchor) ResetPointSlice();  // null before Init
}

void BuilderMono::SetPartsState() const {
  for (const auto& building : Buildings) building->SetPartsState();
}

// Shows the part that the player has built by upgrading a card. When they enter the base, `immediately` is true, and
// all parts up to this one are there at once.
void BuilderMono::CardUpgraded(int buildingIndex, int cardIndex, int partIndex, bool immediately,
                               bool invokePartAnimationCallback, bool afterWeaponUpgrade) {
  BuildingPartsGroupsMono* const building = Building(buildingIndex);
  BuildingAbstractPartMono* const part = building ? building->Part(cardIndex, partIndex) : nullptr;
  if (!part) return;
  LastUpdatedBuildingGroupIndex = buildingIndex;  // UpdateCameraFocus compares the next building with this one

  // A player who is back from the workshop has just seen this house (isKnown), so it isn't celebrated again by a sound.
  building->UpdateView(cardIndex, partIndex, immediately, /*isKnown=*/afterWeaponUpgrade);

  // An upgrade also raises the player's power. To show this, a trophy flies from the new part to the top of the screen.
  if (invokePartAnimationCallback) OnPartAnimation.Raise(*part);
}

// Celebrates a finished building.
void BuilderMono::Completed(int buildingIndex, bool immediately) {
  const BuildingPartsGroupsMono* const building = Building(buildingIndex);
  if (!building) return;
  OnBuildingCompleted.Raise(buildingIndex, immediately);  // people of the story walk to their places

  if (building->IsAnotherFloorNeedForCompleeteAction) GoToFloor(building->CompleteActionFloor, immediately);

  const BuildingPartsGroupsMono* const next = Building(buildingIndex + 1);
  const BuildingPartsGroupsMono& nextOrThis = next ? *next : *building;
  BuilderFloors.TryAddAvailableFloor(nextOrThis.BuildingFloorNumber);  // the player can go to this floor now

  DeselectRoom();  // the player looks at the whole building now, instead of a single room

  // The player has built the house by pressing cards on the screen. To celebrate it, show once more how the parts of
  // its last card appear. These are whole parts, and not pieces of a larger one (isObjectPart).
  const BuildingPartsMono& lastCard = *building->BuildingPartsGroups.back();
  for (const auto& part : lastCard.BuildingParts) part->StartPartAnimation(immediately, /*isObjectPart=*/false);
}

// This doesn't change CurrentBuilderFloor: GoToFloor does so right after this call.
void BuilderMono::UpdateFloorsView(int floor, bool immediately) const {
  const int previous = BuilderFloors.CurrentBuilderFloor().Value();
  if (floor == previous) return;

  for (const BuilderFloorsInformation& each : BuilderFloorsInformationArray) each.SwitchTransformsVisibility(floor);

  // Hides the roofs in the player's way, and shows the others, without animations if the player is just entering.
  const bool isEntering = previous == Game::BuilderFloors::NoFloor;
  for (const auto& building : Buildings) building->UpdateViewAfterFloorChanged(floor, immediately || isEntering);
}

void BuilderMono::GoToFloor(int floor, bool immediately) {
  UpdateFloorsView(floor, immediately);
  BuilderFloors.UpdateElevationTo(floor);
}

void BuilderMono::SetAllFloorsAvailable() {
  const int lowest = BuilderFloorsInformationArray.front().FloorNumber;
  const int highest = BuilderFloorsInformationArray.back().FloorNumber;
  for (int floor = lowest; floor <= highest; ++floor) BuilderFloors.TryAddAvailableFloor(floor);
}

// Lets the player look into the room of a card. On the screen, card 0 builds the house itself, and each other card
// builds one thing in a room, such as a bed.
void BuilderMono::BuilderUpdateCurrentVisual(int buildingIndex, int cardIndex, BuildingRoomControllerMono& room) {
  const BuildingPartsGroupsMono& building = *Buildings.at(buildingIndex);
  GoToFloor(building.BuildingFloorNumber, /*immediately=*/false);

  // Cut the walls away around the room. While the player is still building them, they stay whole.
  const Vector3 noCut{};
  SetCameraSlicePoint(*room.RoomSliceObject, building.IsBuildingBoxComplete() ? room.SliceDistances() : noCut);

  // The house itself is built first. So there is nothing in it yet that could be in the way, and `Completed` has shown
  // again what was hidden in the last house.
  if (cardIndex == 0) return;

  DeselectRoom();                                 // shows again what was hidden for the last card
  room.UpdateRoomSelection(/*isSelected=*/true);  // hides objects that would be in the way
  _selectedRoom = room;
}

// Shows again what BuilderUpdateCurrentVisual has hidden.
void BuilderMono::DeselectRoom() {
  if (!_selectedRoom) return;
  const Ref<BuildingRoomControllerMono> room = std::exchange(_selectedRoom, nullptr);
  room->UpdateRoomSelection(/*isSelected=*/false);
}

// The walls are cut away around the point, so that the player can look into a room.
void BuilderMono::SetCameraSlicePoint(Engine::Object& point, const Vector3& distances) {
  const Vector3 position = point.Position();
  const Engine::Rotation rotation = point.Rotation();

  // Remember the place of the cut, because ResetPointSlice makes the walls whole again at the same place.
  _wallSlicerAnchor->SetPosition(position);
  _wallSlicerAnchor->SetRotation(rotation);

  // The walls are cut away by their materials, which read from the global properties where to do this.
  const auto onGround = [](const Vector3& vector) { return Engine::Vector4{vector.X, vector.Z, 0, 0}; };
  Engine::MaterialProperties& global = Engine::MaterialProperties::Global();
  global.SetVector(ShaderConstants::PositionXZ, onGround(position));
  global.SetVector(ShaderConstants::VectorX, onGround(rotation * Vector3{1, 0, 0}));
  global.SetVector(ShaderConstants::VectorZ, onGround(rotation * Vector3{0, 0, 1}));

  // The materials expect 0.5 if nothing has to be cut away, and a smaller number for a larger cut.
  constexpr float nothingIsCut = 0.5f;
  global.SetFloat(ShaderConstants::DistanceX, nothingIsCut - distances.X);
  global.SetFloat(ShaderConstants::DistanceZ, nothingIsCut - distances.Z);
}

}  // namespace Zendrik::Game
