#include "Zendrik.Scripts/Features/Raids/RaidStage.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"
#include "Zendrik.Scripts/World/Cameras/BuilderCameraStates.h"
#include "Zendrik.Scripts/World/Cameras/BuildingAnimationCurves.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {
namespace {

// A base has several houses, and the server has chosen one of them for the raid. Returns the index of this house in
// BuilderSceneRoot's RaidBuildings. Returns 0 if the scene lacks it.
int RaidedBuildingIndex(const BuilderViewDescription& look, const Shared::RaidData& raid) {
  for (const auto& [part, grade] : raid.Buildings) {
    // What the rules call a building is only a part of a house, such as a bed. All parts of a house have the same
    // `Group`. So the first part with the right `Group` tells which house it is.
    const bool isInRaidedHouse = part.Group == raid.BuildingGroup.Value();
    const BuildingView* const view = look.BuildingViews.TryGetView(part.Id());
    if (isInRaidedHouse && view) return view->BuildingIndex;
  }
  return 0;
}

const SoundField& BreakingSound(const RaidAudioDescription& sounds, DoorType door) {
  if (door == DoorType::Wood) return sounds.BreakDoorWoodSound;
  if (door == DoorType::Metal) return sounds.BreakDoorMetalSound;
  return sounds.BreakDoorChainLinkSound;
}

}  // namespace

RaidStage::RaidStage(BuilderSceneRoot& base, const Shared::RaidData& raid, CameraObject& camera, AudioManager& audio)
    : _base(base) {
  const RaidBuildingData& raided = base.RaidBuildings.at(RaidedBuildingIndex(*base.BuilderViewDescription, raid));
  BuildingPartsGroupsMono& building = *raided.BuildingGroups;
  const BuildingRoomControllerMono& room = *building.ChestRoom;

  base.RaidChests = raided.RaidChests;  // only the chests of this building can be picked
  ShowBuildings(raid);
  ShowDamagedChests(raid, camera);
  base.BuilderObject->SetAllFloorsAvailable();  // the raid may take place on any floor
  base.BuilderObject->GoToFloor(building.BuildingFloorNumber, /*immediately=*/true);
  base.HideNpcForHeistAndRaid();
  LetRaiderBreakIn(building, camera, audio);

  // Hide the walls between the camera and the room with the chests.
  base.BuilderObject->SetCameraSlicePoint(*room.RoomSliceObject, room.SliceDistances());
  MoveCameraInside(room);
  BeginCameraMoves();
}

void RaidStage::LetRaiderBreakIn(BuildingPartsGroupsMono& building, CameraObject& camera, AudioManager& audio) {
  _base.PrepareCharacters(camera);
  _base.CharacterHolder->SetBuildingToRaid(building);  // starts the animation that raises these events
  Listen(Raider().ShakeEvent, [this] { Shake(); });
  Listen(Raider().BreakDoorEvent, [&audio, door = building.ChestRoom->RadingDoor->DoorType] {
    audio.Play(AudioGroupType::Raids, BreakingSound(audio.References.RaidAudioDescription, door));
  });
}

RaidCharacterProviderMono& RaidStage::Raider() const {
  return *_base.CharacterHolder->CharacterProvider;
}

void RaidStage::ShowBuildings(const Shared::RaidData& raid) const {
  std::vector<std::pair<std::string, int>> grades;
  for (const auto& [building, grade] : raid.Buildings) grades.emplace_back(building.Id(), grade.Value());
  _base.ShowBuildings(grades);
}

// A chest breaks after several raids. If it is damaged, and a trap has exploded in it, it is black with soot.
void RaidStage::ShowDamagedChests(const Shared::RaidData& raid, CameraObject& camera) const {
  if (raid.ChestsRaided.Chests.Count() != std::ssize(Chests())) {
    Engine::Logger::LogError(fmt::format("Dont match server building count {0} and chests {1}",
                                         raid.ChestsRaided.Chests.Count(), Chests().size()));
  }

  for (const auto& [description, damage] : raid.ChestsRaided.Chests) {
    const int index = description.Index();
    const bool isInScene = index < std::ssize(Chests());
    if (!isInScene) break;  // the scene has fewer chests than the rules

    BuilderChestInteriorPartMono& chest = *Chests()[index]->BuilderChestObject;
    const bool hasExploded = damage.Exploded.Value();
    if (damage.IsCompletelyBroken()) {
      chest.OpenChest(hasExploded, camera, /*immediately=*/true);
    } else if (damage.IsDamaged() && hasExploded) {
      chest.ChestExplode();
    }
  }
}

// Lets the camera look at the door, and then move from there into the room.
void RaidStage::MoveCameraInside(const BuildingRoomControllerMono& room) const {
  CameraSystemControllerMono& system = *_base.CameraSystem;
  const RaidCharacterHolderMono& holder = *_base.CharacterHolder;
  const Vector3 door = holder.BuilderRaidingPosition();
  const float distanceFromDoor = holder.RaidAnimationInfo.RaidStartShiftByForward;
  system.SetCameraFocusImmediately(door + holder.BuilderRaidingDirection() * distanceFromDoor);
  system.ZoomInCoefficient = room.RaidZoomInCoefficient;
  MoveCamera(*room.RaidFocusPoint, "InitialRaidMove");  // begins when BeginCameraMoves is called
}

// From now on, the camera makes each move that MoveCamera asks for, and rests in between. Unlike in their own base, the
// player can't drag the camera with a finger.
void RaidStage::BeginCameraMoves() const {
  using enum BuilderCameraScenarioType;
  CameraSystemControllerMono& system = *_base.CameraSystem;
  auto machine = std::make_unique<BuilderCameraScenarioStateMachine>(system);

  // The camera rests in the state AlwaysUpdate. When there is a move to make, the state MoveToPoint follows, and after
  // the move, the camera rests again.
  const auto hasMove = [](CameraSystemControllerMono& camera) { return camera.MovementCameraData.CanMoveToFocus(); };
  machine->RegisterState<AlwaysUpdateBuilderCameraScenarioState>(system).RegisterCondition(MoveToPoint, hasMove);
  machine->RegisterState<MoveToPointBuilderCameraScenarioState>(system).RegisterCondition(AlwaysUpdate);

  // The state machine itself would begin the first move two frames later, and the camera would fall behind the raider.
  machine->SwitchState(MoveToPoint);
  _base.CameraStateMachine = std::move(machine);
}

void RaidStage::ChestSelected(RaidChestInformation& chest) {
  BuilderChestInteriorPartMono& object = *chest.BuilderChestObject;
  MoveCamera(*object.ChestTransform, "ChestRaidMove");
  if (chest.IsTrap()) Listen(object.ChestOpened, [this](BuilderChestInteriorPartMono&) { Shake(); });
  _base.CharacterHolder->SetChestForInteraction(chest);  // sends the raider there
}

// The curve with this name controls the camera's speed on the way.
void RaidStage::MoveCamera(Engine::Object& target, std::string_view curveName) const {
  MovementCameraData& move = _base.CameraSystem->MoveCamera(target);
  for (const auto& [name, curve] : _base.CameraSystem->BuildingAnimationCurvesHolder->AnimationCurves) {
    if (name == curveName) move.WithCurve(curve, curve);
  }
}

void RaidStage::Shake() const {
  _base.CameraSystem->ShakeAnimation->Play();
}

}  // namespace Zendrik::Game
