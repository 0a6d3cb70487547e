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

int RaidedBuildingIndex(const BuilderViewDescription& look, const Shared::RaidData& raid) {
  for (const auto& [building, grade] : raid.Buildings) {
    const BuildingView* const view = look.BuildingViews.TryGetView(building.Id());
    if (view && building.Group == raid.BuildingGroup.Value()) return view->BuildingIndex;
  }
  return 0;
}

const SoundField& BreakingSound(const RaidAudioDescription& sounds, DoorType door) {
  if (door == DoorType::Wood) return sounds.BreakDoorWoodSound;
  return door == DoorType::Metal ? sounds.BreakDoorMetalSound : sounds.BreakDoorChainLinkSound;
}

}  // namespace

RaidStage::RaidStage(BuilderSceneRoot& base, const Shared::RaidData& raid, CameraObject& camera, AudioManager& audio)
    : _base(base) {
  const RaidBuildingData& raided = base.RaidBuildings.at(RaidedBuildingIndex(*base.BuilderViewDescription, raid));
  BuildingPartsGroupsMono& building = *raided.BuildingGroups;
  base.RaidChests = raided.RaidChests;
  base.PrepareCharacters(camera);
  ShowBuildings(raid, camera);
  base.BuilderObject->SetAllFloorsAvailable();
  base.BuilderObject->GoToFloor(building.BuildingFloorNumber, true);
  base.HideNpcForHeistAndRaid();

  base.CharacterHolder->SetBuildingToRaid(building);
  const BuildingRoomControllerMono& room = *building.ChestRoom;
  Listen(Raider().ShakeEvent, [this] { Shake(); });
  Listen(Raider().BreakDoorEvent, [&audio, door = room.RadingDoor->DoorType] {
    audio.Play(AudioGroupType::Raids, BreakingSound(audio.References.RaidAudioDescription, door));
  });
  base.BuilderObject->SetCameraSlicePoint(*room.RoomSliceObject, room.SliceDistances());
  SetUpCamera(room);
}

RaidCharacterProviderMono& RaidStage::Raider() const {
  return *_base.CharacterHolder->CharacterProvider;
}

void RaidStage::ShowBuildings(const Shared::RaidData& raid, CameraObject& camera) const {
  std::vector<std::pair<std::string, int>> buildings;
  for (const auto& [building, grade] : raid.Buildings) buildings.emplace_back(building.Id(), grade.Value());
  _base.ShowBuildingsOfOther(buildings);
  if (raid.ChestsRaided.Chests.Count() != std::ssize(Chests())) {
    Engine::Logger::LogError(fmt::format("Dont match server building count {0} and chests {1}",
                                         raid.ChestsRaided.Chests.Count(), Chests().size()));
  }
  for (const auto& [number, damage] : raid.ChestsRaided.Chests) {
    if (number.Index() >= std::ssize(Chests())) break;
    BuilderChestInteriorPartMono& chest = *Chests()[number.Index()]->BuilderChestObject;
    if (damage.IsCompletelyBroken()) {
      chest.OpenChest(damage.Exploded.Value(), camera, true);
    } else if (damage.IsDamaged() && damage.Exploded.Value()) {
      chest.ChestExplode();
    }
  }
}

// The player can't drag this camera.
void RaidStage::SetUpCamera(const BuildingRoomControllerMono& room) const {
  using enum BuilderCameraScenarioType;
  CameraSystemControllerMono& system = *_base.CameraSystem;
  auto machine = std::make_unique<BuilderCameraScenarioStateMachine>(system);
  machine->RegisterState<AlwaysUpdateBuilderCameraScenarioState>(system).RegisterCondition(
      MoveToPoint, [](CameraSystemControllerMono& camera) { return camera.MovementCameraData.CanMoveToFocus(); });
  machine->RegisterState<MoveToPointBuilderCameraScenarioState>(system).RegisterCondition(AlwaysUpdate);

  const RaidCharacterHolderMono& holder = *_base.CharacterHolder;
  system.SetCameraFocusImmediately(holder.BuilderRaidingPosition() +
                                   holder.BuilderRaidingDirection() * holder.RaidAnimationInfo.RaidStartShiftByForward);
  system.ZoomInCoefficient = room.RaidZoomInCoefficient;
  MoveCamera(*room.RaidFocusPoint, "InitialRaidMove");
  // By itself the camera would set out two frames after the raider, and fall behind if those take long.
  machine->SwitchState(MoveToPoint);
  _base.CameraStateMachine = std::move(machine);
}

void RaidStage::ChestSelected(RaidChestInformation& chest) {
  BuilderChestInteriorPartMono& object = *chest.BuilderChestObject;
  MoveCamera(*object.ChestTransform, "ChestRaidMove");
  if (chest.IsTrap()) Listen(object.ChestOpened, [this](BuilderChestInteriorPartMono&) { Shake(); });
  _base.CharacterHolder->SetChestForInteraction(chest);
}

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
