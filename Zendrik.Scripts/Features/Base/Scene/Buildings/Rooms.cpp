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

// Gives the wall its material. On the floor that the player looks at, this material lets a part of the wall disappear,
// so that the player can look into the room. On other floors, the whole wall is seen.
void BuildingWallPartMono::UpdateWallMaterials(bool isCurrentFloor) {
  if (!CanBeSliced) return;
  if (BuildingPartState.EffectAnimation) BuildingPartState.EffectAnimation->StopAndReset();
  UpdateWallAndBlockerMaterials(isCurrentFloor);
}

// Changes the materials of the wall, of the low ledge on which the wall stands (its blocker), and of its additional
// walls.
void BuildingWallPartMono::UpdateWallAndBlockerMaterials(bool isCurrentFloor) {
  // WallSliceMaterial is the material for the floor that the player looks at, and WallDefaultMaterial the one for all
  // other floors.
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

// Gives the walls of the room their materials. On the floor that the player looks at, these materials let a part of the
// walls disappear, so that the player can look into the room. If `immediately` is false, the walls first rise and sink
// again, one after the other, like a wave.
void BuildingRoomControllerMono::UpdateWallsMaterial(bool immediately, bool isCurrentFloor, WallAnimationCalls calls) {
  if (!immediately) {
    if (HasWallsAnimation()) StartWave(isCurrentFloor, std::move(calls));  // without a wave, the walls don't change
    return;
  }
  if (_wave) _wave->IsCurrentFloor = isCurrentFloor;  // a wave that is running now ends with the same materials
  for (const auto& wall : Walls) wall->UpdateWallMaterials(isCurrentFloor);
}

// Prepares the wave of this room, in which one wall after the other rises and sinks again. `Update` begins the wave
// after a short wait.
void BuildingRoomControllerMono::StartWave(bool isCurrentFloor, WallAnimationCalls calls) {
  // The last wall of the building is new. Let it appear, three times as fast as usual. In every room, the wave waits
  // for the time that a wall needs to appear.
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

// Called in every frame before the wave. Begins the wave when the wait is over.
void BuildingRoomControllerMono::WaitForLastWall() {
  *_wave->WaitLeft -= Engine::Time::Delta();
  if (*_wave->WaitLeft > 0) return;
  _wave->WaitLeft.reset();
  if (_wave->Calls.OnBegin) _wave->Calls.OnBegin();
}

// Returns how many seconds the wave takes. Each wall begins to move when the wall before it has made a third of its
// movement. So 4 walls need twice as long as a single wall.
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
