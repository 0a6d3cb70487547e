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
  if (cardIndex < 0 || cardIndex >= std::ssize(BuildingPartsGroups)) return nullptr;
  const BuildingPartList& parts = BuildingPartsGroups[cardIndex]->BuildingParts;
  return partIndex >= 0 && partIndex < std::ssize(parts) ? parts[partIndex].Get() : nullptr;
}

BuildingRoomControllerMono* BuildingPartsGroupsMono::GetFocusAndSlicePointsByPartIndex(int cardIndex,
                                                                                       int partIndex) const {
  const Ref<BuildingAbstractPartMono> part = Part(cardIndex, partIndex);
  for (const auto& room : BuildingRooms) {
    if (!part || std::ranges::count(room->Parts, part) == 0) continue;
    if (room->SeparateFocusPoints && part->FocusPoint) room->RoomFocusObject = part->FocusPoint;
    return room.Get();
  }
  return nullptr;
}

BuilderSphereBounds BuildingPartsGroupsMono::GetBuildingBounds() const {
  if (!BuildingBounds) Engine::Logger::LogWarning("Building bounds are not set up for: " + Name());
  const Vector3 center = (BuildingBounds ? BuildingBounds->Owner() : Owner()).Position();
  return {BuildingFloorNumber, {center.X, center.Z}, BuildingBounds ? BuildingBounds->Radius : 25};
}

void BuildingPartsGroupsMono::Init() {
  for (const auto& part : AllParts()) part->Init();
  for (const auto& room : BuildingRooms) {
    if (room->Parts.empty()) room->Parts = AllParts();
    for (const auto& part : room->Parts) {
      if (!part->MyRoom) part->MyRoom = room;
    }
    room->InitWalls();
  }
  CompleteActionObject->Init();
  if (Beams) Beams->Init();
}

void BuildingPartsGroupsMono::SetPartsState() const {
  for (const auto& part : AllParts()) part->SetPartState(false);
}

void BuildingPartsGroupsMono::UpdateView(int cardIndex, int partIndex, bool immediately, bool afterWeaponUpgrade) {
  if (!Part(cardIndex, partIndex)) return;
  if (Beams) Beams->UpdateView(true, false);
  BuildingPartsGroups[cardIndex]->UpdatePartView(partIndex, immediately);
  if (cardIndex != 0 || Part(0, partIndex + 1) || BuildingRooms.empty()) return;

  _isFinalizeBuildingBoxView = true;
  _wallAnimationsAmount = 0;
  for (const auto& room : BuildingRooms) {
    _wallAnimationsAmount += room->HasWallsAnimation();
    WallAnimationCalls calls{.OnComplete = [this] { OnCompleteWallAnimation(); },
                             .IsLastWallSection = room == BuildingRooms.back()};
    if (room == BuildingRooms.front())
      calls.OnBegin = [this] { UpdateFocusPointTransformEvent.Raise(*GeneralFocusPoint); };
    room->UpdateWallsMaterial(immediately, true, std::move(calls));
  }
  // After a weapon the scene may have been loaded anew, so the roof is put on all the same, but in silence.
  CompleteActionObject->UpdateView(true, immediately || afterWeaponUpgrade);
  if (!afterWeaponUpgrade) PlayFinalRoomSoundEvent.Raise();
}

void BuildingPartsGroupsMono::OnCompleteWallAnimation() {
  if (--_wallAnimationsAmount > 0) return;
  UpdateSlicePointTransformEvent.Raise(*GeneralSlicePoint, GeneralSliceBorder->Local().Position);
}

void BuildingPartsGroupsMono::UpdateViewAfterFloorChanged(int floor, bool immediately) const {
  if (!_isFinalizeBuildingBoxView) return;
  const bool isShown = BuildingFloorNumber >= floor || IsTopmostFloor;
  CompleteActionObject->UpdateView(isShown, immediately);
  for (const auto& room : BuildingRooms) room->UpdateWallsMaterial(true, isShown);
}

}  // namespace Zendrik::Game
