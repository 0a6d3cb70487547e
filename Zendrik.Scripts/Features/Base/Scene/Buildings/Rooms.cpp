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

// With WallSliceMaterial, a wall can be cut away, so that the player can look into the room. The blocker is the low
// ledge on which the wall stands.
void BuildingWallPartMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  const auto setMaterial = [=](const BuildingWallMaterialAssociation& wall) {
    if (!wall.WallMeshRenderer) return;
    wall.WallMeshRenderer->SharedMaterial = isCurrentFloor ? wall.WallSliceMaterial : wall.WallDefaultMaterial;
  };
  setMaterial({WallMeshRenderer, WallDefaultMaterial, WallSliceMaterial});
  setMaterial({BlockerMeshRenderer, BlockerDefaultMaterial, BlockerSelectedMaterial});
  std::ranges::for_each(AdditionalWalls, setMaterial);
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
  if (RoomRoofObject) RoomRoofObject->Init();  // hides the roof of the room
}

void BuildingRoomControllerMono::RoomCompleteMethod(const BuildingAbstractPartMono& part, bool immediately) {
  const bool isNew = _builtParts.insert(part.InstanceId()).second;
  const bool isComplete = isNew && _builtParts.size() == Parts.size();
  if (isComplete && RoomRoofObject) RoomRoofObject->UpdateView(/*state=*/true, immediately);
}

// On the floor that the player looks at (isCurrentFloor), cuts a part of the walls away, so that they can look into the
// room. When they have just built the last wall, `immediately` is false, and a wave runs through the walls first: one
// wall after the other rises and sinks again. Rooms without a wave only change when the player comes here again.
void BuildingRoomControllerMono::UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls) {
  if (immediately) {
    if (_wave) _wave->IsCurrentFloor = isCurrentFloor;  // so that the present wave doesn't undo the change at its end
    for (const auto& wall : Walls) wall->UpdateWallMaterials(isCurrentFloor);
  } else if (HasWallsAnimation()) {
    StartWave(isCurrentFloor, std::move(calls));  // at its end, EndWave changes the walls
  }
}

// Celebrates that the player has finished the walls of a building: a wave runs through them, in which one wall after
// the other rises and sinks again. `Update` shows it.
void BuildingRoomControllerMono::StartWave(bool isCurrentFloor, WallAnimationCalls calls) {
  // The newest wall is the last one of the last room, and may still be appearing. Let it go on three times as fast, and
  // begin the wave afterwards. The other rooms wait too, so that all waves run at the same time.
  constexpr float speed = 3;
  Game::BuildingPartState& lastWall = Walls.back()->BuildingPartState;
  const bool isLastRoom = calls.IsLastWallSection;
  if (isLastRoom) lastWall.PlayAppearAnimation(speed);
  const float secondsToWait = lastWall.GetAnimationTime() / speed;  // as long as a wall takes to appear

  // During the wave, the low ledges below the walls (the blockers) flash.
  const Ref<Engine::Material>& blocker = Walls.back()->BlockerDefaultMaterial;
  _wave = {.Calls = std::move(calls),
           .IsCurrentFloor = isCurrentFloor,  // if true, EndWave cuts walls away, so that the player can look in
           .StartColor = blocker ? blocker->GetColor(ShaderConstants::DummyColor) : Color(),
           .WaitLeft = secondsToWait};
}

// When a building's walls are finished, they move like a wave after a short wait.
void BuildingRoomControllerMono::Update() {
  if (!_wave) return;
  const bool hasBegun = !_wave->WaitLeft;
  if (hasBegun) {
    ContinueWave();
  } else {
    WaitForWave();
  }
}

void BuildingRoomControllerMono::WaitForWave() {
  *_wave->WaitLeft -= Engine::Time::Delta();
  if (*_wave->WaitLeft > 0) return;
  _wave->WaitLeft.reset();  // the wave has begun
  if (_wave->Calls.OnBegin) _wave->Calls.OnBegin();
}

// In the wave, one wall after the other rises and sinks again.
void BuildingRoomControllerMono::ContinueWave() {
  _wave->Elapsed += Engine::Time::Delta();
  ShowWave(_wave->Elapsed);
  const bool isRunning = _wave->Elapsed <= WaveDuration();
  if (isRunning) return;

  // Call back last, because the callback may start another wave.
  const std::function<void()> onComplete = std::move(_wave->Calls.OnComplete);
  EndWave();
  if (onComplete) onComplete();
}

// Each wall begins to move when the wall before it has made a third of its movement. So 4 walls need twice as long as a
// single wall.
float BuildingRoomControllerMono::WaveDuration() const {
  const std::ptrdiff_t furtherWalls = std::ssize(Walls) - 1;
  const auto thirds = static_cast<float>(WallAnimationParameters->WallColorEffectFlowCount + furtherWalls);
  return WallAnimationParameters->PositionAnimationDuration * thirds / 3;
}

void BuildingRoomControllerMono::OnDisabled() {
  if (_wave && !IsDestroyed()) EndWave();
}

// `seconds` is the time since the wave began.
void BuildingRoomControllerMono::ShowWave(float seconds) const {
  // Usually, three walls move at the same time (WallColorEffectFlowCount). So when the first wall has made its whole
  // movement, the second wall has made 2/3 of it, and the third wall 1/3.
  const float delayOfNextWall = 1 / static_cast<float>(WallAnimationParameters->WallColorEffectFlowCount);
  float share = seconds / WallAnimationParameters->PositionAnimationDuration;  // how much the first wall has made
  for (const auto& wall : Walls) {
    ShowWallInWave(*wall, share);
    share -= delayOfNextWall;
  }
}

// `share` says how much of the wall's movement is over, from 0 to 1. The low ledge below the wall (the blocker)
// flashes.
void BuildingRoomControllerMono::ShowWallInWave(const BuildingWallPartMono& wall, float share) const {
  const Game::WallAnimationParameters& settings = *WallAnimationParameters;
  const float height = settings.PositionAnimationCurve.At(share) * settings.MaxHeight;
  wall.MeshTransform->SetLocalPosition({0, height, 0});
  wall.MeshTransform->SetLocalRotation({});

  if (!wall.BlockerMeshRenderer) return;
  const float flash = std::clamp(settings.ColorAnimationCurve.At(share), 0.0f, 1.0f);
  const Color color = DataBinding::Mix(_wave->StartColor, settings.WallEffectColor, flash);
  wall.BlockerMeshRenderer->OwnMaterial().SetColor(ShaderConstants::DummyColor, color);
}

void BuildingRoomControllerMono::EndWave() {
  ShowWave(/*seconds=*/INFINITY);  // long after the end, so all walls stand in their places
  const bool isCurrentFloor = _wave->IsCurrentFloor;
  _wave.reset();
  UpdateWallsMaterial(/*immediately=*/true, isCurrentFloor);  // may cut a part of the walls away
}

// While the player looks into this room (isSelected), hides the objects that would be in the way.
void BuildingRoomControllerMono::UpdateRoomSelection(bool isSelected) const {
  // Each wall stands on a low ledge (the blocker). All ledges on the floor that the player looks at get the same
  // material, whether this room is selected or not.
  for (const auto* const walls : {&Walls, &AdditionalWalls}) {
    for (const auto& wall : *walls) wall->SetCurrentBlockerMaterial();
  }

  for (const auto& object : ObjectsHideOnRoomSelected) object->SetActive(!isSelected);
}

}  // namespace Zendrik::Game
