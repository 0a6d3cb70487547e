#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"
#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {

const Engine::Register<BuildingWallPartMono, BuildingDoorPartMono, WallAnimationParameters, BuildingRoomControllerMono>
    classes;

void BuildingWallPartMono::DeclareFields(Framework::Fields<BuildingWallPartMono> fields) {
  using Self = BuildingWallPartMono;
  MembersAfter<BuildingAbstractPartMono, &Self::CanBeSliced, &Self::MeshTransform, &Self::WallMeshRenderer,
               &Self::WallDefaultMaterial, &Self::WallSliceMaterial, &Self::AdditionalWalls, &Self::BlockerMeshRenderer,
               &Self::BlockerDefaultMaterial, &Self::BlockerSelectedMaterial>()(fields);
}

void BuildingWallPartMono::UpdateWallMaterials(bool isCurrentFloor) {
  if (!CanBeSliced) return;
  if (BuildingPartState.EffectAnimation) BuildingPartState.EffectAnimation->StopAndReset();
  UpdateWallAndBlockerMaterials(isCurrentFloor);
}

void BuildingWallPartMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  const auto dress = [=](const BuildingWallMaterialAssociation& wall) {
    if (!wall.WallMeshRenderer) return;
    wall.WallMeshRenderer->SharedMaterial = isCurrentFloor ? wall.WallSliceMaterial : wall.WallDefaultMaterial;
  };
  dress({WallMeshRenderer, WallDefaultMaterial, WallSliceMaterial});
  dress({BlockerMeshRenderer, BlockerDefaultMaterial, BlockerSelectedMaterial});
  std::ranges::for_each(AdditionalWalls, dress);
}

void BuildingWallPartMono::SetCurrentBlockerMaterial() const {
  if (CanBeSliced && BlockerMeshRenderer) BlockerMeshRenderer->SharedMaterial = BlockerSelectedMaterial;
}

void BuildingRoomControllerMono::DeclareFields(Framework::Fields<BuildingRoomControllerMono> fields) {
  using Self = BuildingRoomControllerMono;
  Members<&Self::Walls, &Self::AdditionalWalls, &Self::Parts, &Self::ObjectsHideOnRoomSelected,
          &Self::WallAnimationParameters, &Self::RoomFocusObject, &Self::RoomSliceObject, &Self::RoomSliceBorderObject,
          &Self::SeparateFocusPoints, &Self::RoomRoofObject, &Self::RadingDoor, &Self::RaidingDirectionTransform,
          &Self::RaidDoorstepSplineContainer, &Self::RaidFocusPoint, &Self::RaidZoomInCoefficient>()(fields);
}

void BuildingRoomControllerMono::InitWalls() const {
  if (RoomRoofObject) RoomRoofObject->Init();
}

void BuildingRoomControllerMono::RoomCompleteMethod(const BuildingAbstractPartMono& part, bool immediately) {
  const bool isNew = _builtParts.insert(part.InstanceId()).second;
  if (isNew && _builtParts.size() == Parts.size() && RoomRoofObject) RoomRoofObject->UpdateView(true, immediately);
}

void BuildingRoomControllerMono::UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls) {
  if (immediately) {
    if (_wave) _wave->IsCurrentFloor = isCurrentFloor;
    for (const auto& wall : Walls) wall->UpdateWallMaterials(isCurrentFloor);
  } else if (HasWallsAnimation()) {
    BuildingWallPartMono& last = *Walls.back();
    if (calls.IsLastWallSection) last.BuildingPartState.PlayAppearAnimation(3);
    const Ref<Engine::Material>& blocker = last.BlockerDefaultMaterial;
    _wave = {std::move(calls), isCurrentFloor, blocker ? blocker->GetColor(ShaderConstants::DummyColor) : Color(),
             last.BuildingPartState.GetAnimationTime() / 3};
  }
}

void BuildingRoomControllerMono::Update() {
  if (!_wave) return;
  if (_wave->WaitLeft) {
    if ((*_wave->WaitLeft -= Engine::Time::Delta()) > 0) return;
    _wave->WaitLeft.reset();
    if (_wave->Calls.OnBegin) _wave->Calls.OnBegin();
    return;
  }
  ShowWave(_wave->Elapsed += Engine::Time::Delta());
  const auto steps = static_cast<float>(WallAnimationParameters->WallColorEffectFlowCount + std::ssize(Walls) - 1);
  if (_wave->Elapsed <= WallAnimationParameters->PositionAnimationDuration * steps / 3) return;
  const std::function<void()> onComplete = std::move(_wave->Calls.OnComplete);
  EndWave();
  if (onComplete) onComplete();
}

void BuildingRoomControllerMono::OnDisabled() {
  if (_wave && !IsDestroyed()) EndWave();
}

void BuildingRoomControllerMono::ShowWave(float seconds) const {
  const Game::WallAnimationParameters& wave = *WallAnimationParameters;
  float share = seconds / wave.PositionAnimationDuration;
  for (const auto& wall : Walls) {
    wall->MeshTransform->SetLocalPosition({0, wave.PositionAnimationCurve.At(share) * wave.MaxHeight, 0});
    wall->MeshTransform->SetLocalRotation({});
    if (wall->BlockerMeshRenderer) {
      const float flash = std::clamp(wave.ColorAnimationCurve.At(share), 0.0f, 1.0f);
      wall->BlockerMeshRenderer->OwnMaterial().SetColor(
          ShaderConstants::DummyColor, DataBinding::Mix(_wave->StartColor, wave.WallEffectColor, flash));
    }
    share -= 1 / static_cast<float>(wave.WallColorEffectFlowCount);
  }
}

void BuildingRoomControllerMono::EndWave() {
  ShowWave(INFINITY);
  UpdateWallsMaterial(true, std::exchange(_wave, std::nullopt)->IsCurrentFloor);
}

void BuildingRoomControllerMono::UpdateRoomSelection(bool isSelected) const {
  for (const auto* const walls : {&Walls, &AdditionalWalls}) {
    for (const auto& wall : *walls) wall->SetCurrentBlockerMaterial();
  }
  for (const auto& object : ObjectsHideOnRoomSelected) object->SetActive(!isSelected);
}

}  // namespace Zendrik::Game
