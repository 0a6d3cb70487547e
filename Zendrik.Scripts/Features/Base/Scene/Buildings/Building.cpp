#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Building.h"

#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"

namespace Zendrik::Game {

const Engine::Register<BuilderSphereBoundsMono, BuildingPartsGroupsMono> classes;

void BuildingPartsGroupsMono::DeclareFields(Framework::Fields<BuildingPartsGroupsMono> fields) {
  using Self = BuildingPartsGroupsMono;
  Members<&Self::BuildingFloorNumber, &Self::BuildingPartsGroups, &Self::BuildingRooms, &Self::CompleteActionObject,
          &Self::IsTopmostFloor, &Self::Beams, &Self::BuildingBounds, &Self::ChestRoom, &Self::ChestSystem,
          &Self::GeneralFocusPoint, &Self::GeneralSlicePoint, &Self::GeneralSliceBorder, &Self::FinalAngle,
          &Self::FinalFocusPoint, &Self::FullHouseFocusPoint, &Self::WaitForCompleteTime, &Self::SplineCameraData,
          &Self::IsAnotherFloorNeedForCompleeteAction, &Self::CompleteActionFloor>()(fields);
}

BuildingPartList BuildingPartsGroupsMono::AllParts() const {
  BuildingPartList parts;
  for (const auto& card : BuildingPartsGroups) std::ranges::copy(card->BuildingParts, std::back_inserter(parts));
  return parts;
}

BuildingAbstractPartMono* BuildingPartsGroupsMono::Part(int cardIndex, int partIndex) const {
  const bool hasCard = cardIndex >= 0 && cardIndex < std::ssize(BuildingPartsGroups);
  if (!hasCard) return nullptr;
  const BuildingPartList& parts = BuildingPartsGroups[cardIndex]->BuildingParts;
  const bool hasPart = partIndex >= 0 && partIndex < std::ssize(parts);
  return hasPart ? parts[partIndex].Get() : nullptr;
}

// Returns the room of a part. The room holds both points that the name speaks of: where the camera has to look to show
// the part (RoomFocusObject), and where walls are cut away, so that the player can look in.
BuildingRoomControllerMono* BuildingPartsGroupsMono::GetFocusAndSlicePointsByPartIndex(int cardIndex,
                                                                                       int partIndex) const {
  const Ref<BuildingAbstractPartMono> part = Part(cardIndex, partIndex);
  if (!part) return nullptr;
  for (const auto& room : BuildingRooms) {
    const bool isInRoom = std::ranges::count(room->Parts, part) > 0;
    if (!isInRoom) continue;

    // In some rooms, each part has a point of its own for the camera. The room then gets the point of this part.
    if (room->SeparateFocusPoints && part->FocusPoint) room->RoomFocusObject = part->FocusPoint;
    return room.Get();
  }
  return nullptr;
}

// Returns the area around the building in which the player can drag the camera.
BuilderSphereBounds BuildingPartsGroupsMono::GetBuildingBounds() const {
  constexpr float defaultRadius = 25;  // if BuildingBounds isn't set
  if (!BuildingBounds) Engine::Logger::LogWarning("Building bounds are not set up for: " + Name());
  const Vector3 center = (BuildingBounds ? BuildingBounds->Owner() : Owner()).Position();
  return {BuildingFloorNumber, {center.X, center.Z}, BuildingBounds ? BuildingBounds->Radius : defaultRadius};
}

void BuildingPartsGroupsMono::Init() {
  for (const auto& part : AllParts()) part->Init();
  for (const auto& room : BuildingRooms) {
    // A room that lists no parts, such as the only room of a house, gets all parts of the building. If several rooms
    // list the same part, it belongs to the first of them.
    if (room->Parts.empty()) room->Parts = AllParts();
    for (const auto& part : room->Parts) {
      if (!part->MyRoom) part->MyRoom = room;
    }
    room->InitWalls();
  }
  const BuildingRoofMono& roof = *CompleteActionObject;
  roof.Init();  // hides the roof until the walls are finished
  if (Beams) Beams->Init();
}

void BuildingPartsGroupsMono::SetPartsState() const {
  for (const auto& part : AllParts()) part->SetPartState(false);
}

// Shows the part that an upgrade of this card has added. If this was the last part of the walls, the roof appears too.
// If the player has seen the house like this before (`isKnown`), the roof is there at once.
void BuildingPartsGroupsMono::UpdateView(int cardIndex, int partIndex, bool immediately, bool isKnown) {
  if (!Part(cardIndex, partIndex)) return;
  if (Beams) Beams->UpdateView(/*state=*/true, /*immediately=*/false);  // changes the building site
  BuildingPartsGroups[cardIndex]->UpdatePartView(partIndex, immediately);

  // Card 0 builds the floor and the walls, which are called the building's box. Without rooms, there are no walls.
  const bool isLastPart = !Part(cardIndex, partIndex + 1);
  const bool isBoxFinished = cardIndex == 0 && isLastPart && !BuildingRooms.empty();
  if (isBoxFinished) FinishBox(immediately, isKnown);
}

// The floor and the walls (the box) are finished, so the roof appears (CompleteActionObject). If the player has seen
// the building like this before (`isKnown`), the roof is there at once.
void BuildingPartsGroupsMono::FinishBox(bool immediately, bool isKnown) {
  _isFinalizeBuildingBoxView = true;  // IsBuildingBoxComplete returns this
  FinishWalls(immediately);
  CompleteActionObject->UpdateView(/*state=*/true, immediately || isKnown);
  if (!isKnown) PlayFinalRoomSoundEvent.Raise();
}

// Celebrates the finished walls. In most rooms, a wave runs through them: one wall after the other rises and sinks
// again. If `immediately` is true, there are no waves, and the walls look finished at once.
void BuildingPartsGroupsMono::FinishWalls(bool immediately) {
  // At the end of each wave, OnCompleteWallAnimation counts this number down. Without waves, nobody reads it.
  const auto hasWave = [](const auto& room) { return room->HasWallsAnimation(); };
  _wallAnimationsAmount = static_cast<int>(std::ranges::count_if(BuildingRooms, hasWave));

  // By these calls, the camera follows the waves. Where there is no wave, they aren't made.
  for (const auto& room : BuildingRooms) {
    room->UpdateWallsMaterial(immediately, /*isCurrentFloor=*/true, CallsOfWave(room));
  }
}

// Says what has to happen when the wave through the walls of this room begins and ends.
WallAnimationCalls BuildingPartsGroupsMono::CallsOfWave(const Ref<BuildingRoomControllerMono>& room) {
  // The newest wall stands in the last room, and may still be appearing. IsLastWallSection marks this room, so that
  // StartWave lets the wall appear faster, before the wave begins.
  WallAnimationCalls calls{.OnComplete = [this] { OnCompleteWallAnimation(); },  // counts down to the last wave
                           .IsLastWallSection = room == BuildingRooms.back()};

  // When the first wave begins, the camera moves back, so that the player sees all waves.
  const bool isFirstRoom = room == BuildingRooms.front();
  if (isFirstRoom) calls.OnBegin = [this] { ShowWholeBuilding(); };
  return calls;
}

void BuildingPartsGroupsMono::ShowWholeBuilding() {
  UpdateFocusPointTransformEvent.Raise(*GeneralFocusPoint);
}

// After the last room, a part of the walls is cut away, so that the player can look into the building.
void BuildingPartsGroupsMono::OnCompleteWallAnimation() {
  --_wallAnimationsAmount;  // the number of rooms whose walls are still moving
  if (_wallAnimationsAmount > 0) return;
  UpdateSlicePointTransformEvent.Raise(*GeneralSlicePoint, GeneralSliceBorder->Local().Position);
}

// Each building is one storey with a roof of its own, and another storey may stand on it. The roofs of lower storeys
// would be in the way, and are hidden. That of the player's storey gives way by itself (BuildingRoofToShadowPartMono).
void BuildingPartsGroupsMono::UpdateViewAfterFloorChanged(int floor, bool immediately) const {
  if (!_isFinalizeBuildingBoxView) return;  // there is no roof before floor and walls are finished

  const bool isBelow = BuildingFloorNumber < floor;
  const bool isRoofInTheWay = isBelow && !IsTopmostFloor;  // a house with fewer storeys than others keeps its roof
  const BuildingRoofMono& roof = *CompleteActionObject;
  roof.UpdateView(/*state=*/!isRoofInTheWay, immediately);

  // With isCurrentFloor, the walls are cut away, so that the player can look in. Otherwise, they are whole. For storeys
  // above the player's, this doesn't matter, because they are hidden.
  for (const auto& room : BuildingRooms) {
    room->UpdateWallsMaterial(/*immediately=*/true, /*isCurrentFloor=*/!isRoofInTheWay);
  }
}

}  // namespace Zendrik::Game
