#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Base/Intruders/HeistCharacter.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderLighting.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"

namespace Zendrik::Game {

const Engine::Register<BuilderSceneRoot> classes;

void BuilderSceneRoot::DeclareFields(Framework::Fields<BuilderSceneRoot> fields) {
  using Root = BuilderSceneRoot;
  MembersAfter<SceneRoot, &Root::BuilderObject, &Root::CameraSystem, &Root::LightingDataController,
               &Root::HeistCharacterHolder, &Root::CharacterHolder, &Root::GrassRenderingSystemMono,
               &Root::StorylineNpcHolder, &Root::NpcAdditionalHolder, &Root::NpcActionsContainerMono,
               &Root::StoryCutScenesMono, &Root::StoryFocusPointsMono>()(fields);
}

void BuilderSceneRoot::OnCreated() {
  for (const auto& building : BuilderObject->Buildings) RaidBuildings.push_back({building, building->ChestSystem});
}

void BuilderSceneRoot::InitFeatureChecker(const IBlockCameraByStoryLineInfo* checker) {
  BuilderObject->Init(*CameraSystem);
  CameraSystem->InitCameraSystem(checker);
}

void BuilderSceneRoot::InitCameraScenario(const InputService& input, CameraObject& cameraObject,
                                          BuilderCameraScenarioType initialState) {
  using enum BuilderCameraScenarioType;
  using Camera = CameraSystemControllerMono;
  const auto hasTarget = [](Camera& camera) { return camera.MovementCameraData.CanMoveToFocus(); };
  const auto isDirected = [](Camera& camera) { return camera.MovementCameraData.DirectiveMove; };
  const auto hasSpline = [](Camera& camera) {
    return static_cast<bool>(camera.MovementCameraData.FocusSplineContainer);
  };
  const auto isFree = [this](Camera& camera) { return !camera.IsBlockedByStoryLine() && IsEnabledInput; };
  const auto floorHeight = [this] { return BuilderObject->BuilderFloors.CurrentFloorHeight(); };

  Camera& system = *CameraSystem;
  auto machine = std::make_unique<BuilderCameraScenarioStateMachine>(system);
  machine
      ->RegisterState<FreeMoveBuilderCameraInertiaScenarioState>(system, input, cameraObject, floorHeight,
                                                                 BuilderObject->BuildingsBounds)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(LockCamera, [=, this](Camera& camera) { return Animations->NeedWait() || !isFree(camera); });
  machine->RegisterState<MoveToPointBuilderCameraScenarioState>(system)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(LockCamera, std::not_fn(hasTarget));
  machine->RegisterState<LockBuilderCameraScenarioState>(system)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(SplineMove, hasSpline)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(FreeMove, [=, this](Camera& camera) {
        return isFree(camera) && !Animations->NeedWait() && camera.MovementCameraData.IsTouching;
      });
  machine->RegisterState<DirectiveMoveBuilderCameraState>(system)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(FreeMove, isFree)
      .RegisterCondition(LockCamera);
  machine->RegisterState<SplineMoveBuilderCameraScenarioState>(system).RegisterCondition(LockCamera);
  machine->SwitchState(initialState);
  CameraStateMachine = std::move(machine);
}

void BuilderSceneRoot::SetInitialChestsState() const {
  for (const RaidBuildingData& building : RaidBuildings) {
    for (const auto& chest : building.RaidChests->ChestsInformations) {
      chest->BuilderChestObject->SetActiveState(true);
      if (chest->BuilderChestFixObject) chest->BuilderChestFixObject->SetActiveState(false);
    }
  }
}

void BuilderSceneRoot::PrepareCharacters(CameraObject& camera) const {
  if (CharacterHolder) {
    CharacterHolder->Prepare(camera);
    CharacterHolder->CharacterProvider->CharacterMotionRoot->SetActive(false);
    CharacterHolder->Owner().SetActive(false);
  }
  if (HeistCharacterHolder) {
    HeistCharacterHolder->Prepare();
    HeistCharacterHolder->CharacterProvider->CharacterRoot->SetActive(false);
    HeistCharacterHolder->Owner().SetActive(false);
  }
}

void BuilderSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  BuilderObject->SetPartsState();
  IsEnabledInput = true;
  if (NpcAdditionalHolder) NpcAdditionalHolder->LinkNpcToBuilderPart();
}

void BuilderSceneRoot::Deactivate() {
  IsEnabledInput = false;
  SceneRoot::Deactivate();
}

BuildingRoomControllerMono* BuilderSceneRoot::RoomOf(int buildingIndex, int cardIndex, int partIndex) const {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  return building ? building->GetFocusAndSlicePointsByPartIndex(cardIndex, partIndex) : nullptr;
}

void BuilderSceneRoot::UpdateCameraFocus(int buildingIndex, int cardIndex, int partIndex) const {
  BuildingRoomControllerMono* const room = RoomOf(buildingIndex, cardIndex, partIndex);
  if (!room) return;
  if (buildingIndex == BuilderObject->LastUpdatedBuildingGroupIndex) {
    CameraSystem->SetCameraFocusPoint(*room->RoomFocusObject);
  } else {
    CameraSystem->SetAnotherBuildingFocusPoint(*room->RoomFocusObject);
  }
  BuilderObject->BuilderUpdateCurrentVisual(buildingIndex, cardIndex, *room);
}

void BuilderSceneRoot::SetCameraFocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  BuildingRoomControllerMono* const room = RoomOf(buildingIndex, cardIndex, partIndex);
  if (!room) return;
  CameraSystem->SetCameraFocusImmediately(*room->RoomFocusObject);
  CameraSystem->MoveCamera(*room->RoomFocusObject);  // in place of one that the last visit left under way
  BuilderObject->BuilderUpdateCurrentVisual(buildingIndex, cardIndex, *room);
}

void BuilderSceneRoot::SetCameraToRaidedBuilding(const Shared::BuildingDamageData& damage) {
  const auto* const building = BuilderObject->Building(std::max(damage.LastDamageBuildingGroup.Value(), 1) - 1);
  if (!building) return;
  CameraSystem->SetCameraFocusImmediately(*building->ChestRoom->RoomFocusObject);
  CameraSystem->MoveCamera(*building->ChestRoom->RoomFocusObject);
}

ScenarioPtr BuilderSceneRoot::FocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([=, this] { UpdateCameraFocus(buildingIndex, cardIndex, partIndex); }, true);
  sequence->Enqueue<ProcessableObjectScenario>(CameraSystem.Get(), true);
  sequence->Enqueue<ActionScenario>([this] { IsEnabledInput = true; });
  return sequence;
}

void BuilderSceneRoot::EnqueueFocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  if (!building) return;
  Animations->Enqueue<ActionScenario>([this, floor = building->BuildingFloorNumber] {
    BuilderObject->BuilderFloors.TryAddAvailableFloor(floor);
    BuilderObject->GoToFloor(floor, true);
  });
  Animations->Enqueue(FocusToPart(buildingIndex, cardIndex, partIndex));
}

ScenarioPtr BuilderSceneRoot::InitCameraBuildingCompleteScenario(int buildingIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>(
      [this, building = Ref(BuilderObject->Building(buildingIndex))] {
        BuilderObject->ResetPointSlice();
        if (!building || !building->FinalFocusPoint || !building->FinalAngle) return;
        CameraSystem->SetDirectiveFocusPoint(*building->FinalFocusPoint, building->FinalAngle->Position());
        IsEnabledInput = false;
      },
      true);
  sequence->Enqueue<SkipFrameScenario>();
  return sequence;
}

ScenarioPtr BuilderSceneRoot::WaitForCameraToSettle() {
  return std::make_shared<ProcessableObjectScenario>(CameraStateMachine.get(), true);
}

ScenarioPtr BuilderSceneRoot::GetBuildingCompletedScenario(int buildingIndex) {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  const auto sequence = std::make_shared<SequenceScenario>();
  if (building && !building->SplineCameraData.IsSplineMovementNeeded()) {
    sequence->Enqueue<WaitTimeScenario>(building->WaitForCompleteTime, true);
  }
  sequence->Enqueue(WaitForCameraToSettle());
  return sequence;
}

void BuilderSceneRoot::MoveToConstructionFocus(int buildingIndex) {
  const Ref<BuildingPartsGroupsMono> building = BuilderObject->Building(buildingIndex);
  if (!building) return;
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>(
      [=, this] {
        const auto& [spline, seconds, rule] = building->SplineCameraData;
        if (spline) return CameraSystem->MoveFocusBySpline(*spline, seconds, rule);
        CameraSystem->MoveToWithDefaultTranslationCurve(*building->FullHouseFocusPoint);
      },
      true);
  sequence->Enqueue<SkipFrameScenario>();
  // A free camera takes a frame longer to get onto its spline.
  sequence->Enqueue<CustomScenario>([this] { return !CameraSystem->MovementCameraData.FocusSplineContainer; }, true);
  sequence->Enqueue(WaitForCameraToSettle());
  // After the last building there is no next one whose focus would do this.
  sequence->Enqueue<ActionScenario>([this] { IsEnabledInput = true; });
  Animations->Enqueue(sequence);
}

void BuilderSceneRoot::SetStoryFocusPoint(const FocusPointData& point) const {
  BuilderObject->GoToFloor(point.Floor, false);
  CameraSystem->SetStoryFocusPoint(*point.FocusPoint);
}

void BuilderSceneRoot::ChangeBuilderElevation() const {
  BuilderObject->UpdateElevationToNextBuilder();
  CameraSystem->SetCameraFocusPoint(BuilderObject->BuilderFloors.CurrentElevationTransform());
}

void BuilderSceneRoot::ShowBuildingsOfOther(const std::vector<std::pair<std::string, int>>& buildings) const {
  // Unseen, nothing is celebrated: whatever appears then is there at once.
  BuilderObject->Owner().SetActive(false);
  for (const auto& [id, grade] : buildings) {
    const BuildingView* const view = BuilderViewDescription->BuildingViews.TryGetView(id);
    if (!view) {
      Engine::Logger::LogWarning("Not found BuildingView: " + id);
    } else if (BuildingPartsGroupsMono* const building = BuilderObject->Building(view->BuildingIndex)) {
      building->UpdateView(view->CardIndex, std::max(grade, 1) - 1, true, false);
    }
  }
  BuilderObject->Owner().SetActive(true);
}

void BuilderSceneRoot::HideNpcForHeistAndRaid() const {
  if (StorylineNpcHolder) StorylineNpcHolder->HideNpcForHeistAndRaid();
  if (NpcAdditionalHolder) NpcAdditionalHolder->HideNpcForHeistAndRaid();
  if (!NpcActionsContainerMono) return;
  for (const NpcActionsData& entry : NpcActionsContainerMono->ActionsData) entry.Controller->Deactivate();
}

void BuilderSceneRoot::SetHeist(Shared::IUser& user) {
  if (CharacterHolder) CharacterHolder->Owner().SetActive(false);
  IsEnabledInput = false;
  std::vector<std::pair<std::string, int>> buildings;
  for (const Shared::HeistBuildingData& building : user.ReadOnly().HeistUser.Buildings) {
    if (const auto* const description = building.Description.Value())
      buildings.emplace_back(description->Id(), building.GradeIndex.Value());
  }
  ShowBuildingsOfOther(buildings);
  BuilderObject->SetCameraSlicePoint(*HeistCharacterHolder->WallSliceRoot, {});
  HeistCharacterHolder->CharacterProvider->CharacterRoot->SetActive(true);
  HeistCharacterHolder->Owner().SetActive(true);
  BuilderObject->GoToFloor(std::max(BuilderObject->BuilderFloorsInformationArray.back().FloorNumber, 0), true);
  HeistCharacterHolder->PlayHeist();
  HideNpcForHeistAndRaid();
}

}  // namespace Zendrik::Game
