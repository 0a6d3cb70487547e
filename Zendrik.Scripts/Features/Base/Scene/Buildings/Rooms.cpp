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

// Lets the wall be cut away if the player looks at its floor, and makes it whole otherwise.
void BuildingWallPartMono::UpdateWallMaterials(bool isCurrentFloor) {
  if (!CanBeSliced) return;
  if (BuildingPartState.EffectAnimation) BuildingPartState.EffectAnimation->StopAndReset();
  UpdateWallAndBlockerMaterials(isCurrentFloor);
}

// Gives the wall and what belongs to it their materials. On the floor that the player looks at, the material lets the
// wall be cut away. Then only its blocker stays, the low ledge on which the wall stands.
void BuildingWallPartMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  // The wall, its blocker and each of its additional walls have a renderer and two materials: one for other floors, and
  // one for the floor that the player looks at.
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

// Lets the JSON files in Content/ set these members by their names.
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

// Called whenever a part of the room is shown. When all parts have been shown once, the room gets its roof.
void BuildingRoomControllerMono::RoomCompleteMethod(const BuildingAbstractPartMono& part, bool immediately) {
  const bool isNew = _builtParts.insert(part.InstanceId()).second;
  const bool isComplete = isNew && _builtParts.size() == Parts.size();
  if (isComplete && RoomRoofObject) RoomRoofObject->UpdateView(/*state=*/true, immediately);
}

// Lets the walls be cut away if the player looks at their floor, and makes them whole otherwise. If `immediately` is
// false, this happens at the end of a wave, in which one wall after the other rises and sinks again.
void BuildingRoomControllerMono::UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls) {
  if (!immediately) {
    if (HasWallsAnimation()) StartWave(isCurrentFloor, std::move(calls));  // without a wave, the walls don't change
    return;
  }
  if (_wave) _wave->IsCurrentFloor = isCurrentFloor;  // a wave that is running now ends with the same materials
  for (const auto& wall : Walls) wall->UpdateWallMaterials(isCurrentFloor);
}

// Prepares a wave through the walls of this room. `Update` shows the wave when the room's last wall has appeared.
void BuildingRoomControllerMono::StartWave(bool isCurrentFloor, WallAnimationCalls calls) {
  // In the building's last room, the player has just built the last wall. Let this wall appear, three times as fast as
  // usual. In the other rooms, the last wall is there already, but the wave waits all the same.
  constexpr float speed = 3;
  Game::BuildingPartState& lastWall = Walls.back()->BuildingPartState;
  const bool isLastRoom = calls.IsLastWallSection;
  if (isLastRoom) lastWall.PlayAppearAnimation(speed);
  const float secondsToWait = lastWall.GetAnimationTime() / speed;

  // During the wave, the low ledges below the walls (the blockers) flash. Remember the colour that they have now.
  const Ref<Engine::Material>& blocker = Walls.back()->BlockerDefaultMaterial;
  _wave = {.Calls = std::move(calls),
           .IsCurrentFloor = isCurrentFloor,
           .StartColor = blocker ? blocker->GetColor(ShaderConstants::DummyColor) : Color(),
           .WaitLeft = secondsToWait};
}

// Called in every frame: continues the wave through the walls, if there is one.
void BuildingRoomControllerMono::Update() {
  if (!_wave) return;
  if (_wave->WaitLeft) return WaitForLastWall();  // the wave hasn't begun yet

  _wave->Elapsed += Engine::Time::Delta();
  ShowWave(_wave->Elapsed);
  const bool isRunning = _wave->Elapsed <= WaveDuration();
  if (isRunning) return;

  // Call back last, because the callback may start another wave.
  const std::function<void()> onComplete = std::move(_wave->Calls.OnComplete);
  EndWave();
  if (onComplete) onComplete();
}

// Called in every frame until the room's last wall has appeared. Then the wave begins.
void BuildingRoomControllerMono::WaitForLastWall() {
  *_wave->WaitLeft -= Engine::Time::Delta();
  if (*_wave->WaitLeft > 0) return;
  _wave->WaitLeft.reset();
  if (_wave->Calls.OnBegin) _wave->Calls.OnBegin();
}

// Returns how many seconds the wave takes. Each wall begins when the one before it has made a third of its movement. So
// the first wall takes 3 thirds of the time of one wall, and each further wall adds one: 4 walls take 3 + 3 = 6 thirds.
float BuildingRoomControllerMono::WaveDuration() const {
  const std::ptrdiff_t furtherWalls = std::ssize(Walls) - 1;
  const auto thirds = static_cast<float>(WallAnimationParameters->WallColorEffectFlowCount + furtherWalls);
  return WallAnimationParameters->PositionAnimationDuration * thirds / 3;
}

// Called when the base is hidden. A wave that is running ends at once.
void BuildingRoomControllerMono::OnDisabled() {
  if (_wave && !IsDestroyed()) EndWave();
}

// Shows one moment of the wave through the walls, that many seconds after its beginning: how high each wall has risen,
// and how its ledge (the blocker) flashes.
void BuildingRoomControllerMono::ShowWave(float seconds) const {
  const Game::WallAnimationParameters& settings = *WallAnimationParameters;

  // Three walls (WallColorEffectFlowCount) move at the same time. So each wall is a third of its movement behind the
  // wall before it.
  const float delayOfNextWall = 1 / static_cast<float>(settings.WallColorEffectFlowCount);
  float share = seconds / settings.PositionAnimationDuration;  // how much of its movement the wall has made
  for (const auto& wall : Walls) {
    wall->MeshTransform->SetLocalPosition({0, settings.PositionAnimationCurve.At(share) * settings.MaxHeight, 0});
    wall->MeshTransform->SetLocalRotation({});
    if (wall->BlockerMeshRenderer) {
      const float flash = std::clamp(settings.ColorAnimationCurve.At(share), 0.0f, 1.0f);
      const Color color = DataBinding::Mix(_wave->StartColor, settings.WallEffectColor, flash);
      wall->BlockerMeshRenderer->OwnMaterial().SetColor(ShaderConstants::DummyColor, color);
    }
    share -= delayOfNextWall;
  }
}

// Puts the walls where they are after the wave, and gives them the materials that had to wait for its end.
void BuildingRoomControllerMono::EndWave() {
  ShowWave(/*seconds=*/INFINITY);  // long after the end, so all walls stand in their places
  const bool isCurrentFloor = _wave->IsCurrentFloor;
  _wave.reset();
  UpdateWallsMaterial(/*immediately=*/true, isCurrentFloor);
}

// Called when the player begins or stops looking at this room. While the player looks at it, objects that would be in
// the way are hidden.
void BuildingRoomControllerMono::UpdateRoomSelection(bool isSelected) const {
  for (const auto* const walls : {&Walls, &AdditionalWalls}) {
    for (const auto& wall : *walls) wall->SetCurrentBlockerMaterial();
  }
  for (const auto& object : ObjectsHideOnRoomSelected) object->SetActive(!isSelected);
}

}  // namespace Zendrik::Game
