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
  SceneRoot::DeclareFields(fields);  // the members of the base class
  Members<&Root::BuilderObject, &Root::CameraSystem, &Root::LightingDataController, &Root::HeistCharacterHolder,
          &Root::CharacterHolder, &Root::GrassRenderingSystemMono, &Root::StorylineNpcHolder,
          &Root::NpcAdditionalHolder, &Root::NpcActionsContainerMono, &Root::StoryCutScenesMono,
          &Root::StoryFocusPointsMono>()(fields);
}

void BuilderSceneRoot::OnCreated() {
  for (const auto& building : BuilderObject->Buildings) {
    RaidBuildings.push_back({.BuildingGroups = building, .RaidChests = building->ChestSystem});
  }
}

void BuilderSceneRoot::InitFeatureChecker(const IBlockCameraByStoryLineInfo* checker) {
  BuilderObject->Init(*CameraSystem);
  CameraSystem->InitCameraSystem(checker);
}

// RegisterCondition says which mode of the camera can come next, and when. If several conditions are met, the first one
// counts. While the camera moves by itself, it keeps its mode until the move has ended.
void BuilderSceneRoot::InitCameraScenario(const InputService& input, CameraObject& cameraObject,
                                          BuilderCameraScenarioType initialState) {
  using enum BuilderCameraScenarioType;
  using Camera = CameraSystemControllerMono;

  // To move the camera, other functions write to its MovementCameraData.
  const auto hasTarget = [](Camera& camera) { return camera.MovementCameraData.CanMoveToFocus(); };
  const auto isDirected = [](Camera& camera) { return camera.MovementCameraData.DirectiveMove; };
  const auto hasSpline = [](Camera& camera) {
    return static_cast<bool>(camera.MovementCameraData.FocusSplineContainer);
  };
  const auto mayBeDragged = [this](Camera& camera) { return !camera.IsBlockedByStoryLine() && IsEnabledInput; };
  const auto mustBeLocked = [=, this](Camera& camera) { return Animations->NeedWait() || !mayBeDragged(camera); };
  const auto isDragged = [=, this](Camera& camera) {
    return mayBeDragged(camera) && !Animations->NeedWait() && camera.MovementCameraData.IsTouching;
  };
  const auto floorHeight = [this] { return BuilderObject->BuilderFloors.CurrentFloorHeight(); };

  Camera& system = *CameraSystem;
  auto machine = std::make_unique<BuilderCameraScenarioStateMachine>(system);

  // FreeMove: the camera follows the player's finger.
  machine
      ->RegisterState<FreeMoveBuilderCameraInertiaScenarioState>(system, input, cameraObject, floorHeight,
                                                                 BuilderObject->BuildingsBounds)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(LockCamera, mustBeLocked);

  machine->RegisterState<MoveToPointBuilderCameraScenarioState>(system)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(LockCamera, std::not_fn(hasTarget));

  machine->RegisterState<LockBuilderCameraScenarioState>(system)
      .RegisterCondition(DirectiveMove, isDirected)
      .RegisterCondition(SplineMove, hasSpline)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(FreeMove, isDragged);

  // DirectiveMove: the camera moves to a certain place, and looks at a point from there.
  machine->RegisterState<DirectiveMoveBuilderCameraState>(system)
      .RegisterCondition(MoveToPoint, hasTarget)
      .RegisterCondition(FreeMove, mayBeDragged)
      .RegisterCondition(LockCamera);

  machine->RegisterState<SplineMoveBuilderCameraScenarioState>(system).RegisterCondition(LockCamera);

  machine->SwitchState(initialState);
  CameraStateMachine = std::move(machine);
}

// BuilderChestFixObject replaces the chest during a repair.
void BuilderSceneRoot::SetInitialChestsState() const {
  for (const RaidBuildingData& building : RaidBuildings) {
    for (const auto& chest : building.RaidChests->ChestsInformations) {
      chest->BuilderChestObject->SetActiveState(true);
      if (chest->BuilderChestFixObject) chest->BuilderChestFixObject->SetActiveState(false);
    }
  }
}

// Prepares the raider (CharacterHolder) and the thief (HeistCharacterHolder), who stay hidden until a raid or a heist
// begins.
void BuilderSceneRoot::PrepareCharacters(CameraObject& camera) const {
  if (CharacterHolder) {
    CharacterHolder->Prepare(camera);
    CharacterHolder->CharacterProvider->CharacterMotionRoot->SetActive(false);  // the raider
    CharacterHolder->Owner().SetActive(false);                                  // what else belongs to a raid
  }
  if (HeistCharacterHolder) {
    HeistCharacterHolder->Prepare();
    HeistCharacterHolder->CharacterProvider->CharacterRoot->SetActive(false);  // the thief
    HeistCharacterHolder->Owner().SetActive(false);                            // what else belongs to a heist
  }
}

void BuilderSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  BuilderObject->SetPartsState();  // hides what isn't built yet
  IsEnabledInput = true;           // the player can drag the camera
  if (NpcAdditionalHolder) NpcAdditionalHolder->LinkNpcToBuilderPart();
}

void BuilderSceneRoot::Deactivate() {
  IsEnabledInput = false;
  SceneRoot::Deactivate();
}

// Part 0 is what the first upgrade of a card adds to the base, part 1 is what the second one adds, and so on.
BuildingRoomControllerMono* BuilderSceneRoot::RoomOf(int buildingIndex, int cardIndex, int partIndex) const {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  return building ? building->GetFocusAndSlicePointsByPartIndex(cardIndex, partIndex) : nullptr;
}

// Moves the camera to a part of a building. The player builds each thing in a building by upgrading its card on the
// screen (cardIndex), and each upgrade adds a part.
void BuilderSceneRoot::UpdateCameraFocus(int buildingIndex, int cardIndex, int partIndex) const {
  BuildingRoomControllerMono* const room = RoomOf(buildingIndex, cardIndex, partIndex);
  if (!room) return;

  // On the way to another building, the camera speeds up and slows down in another way than within a building.
  const bool isSameBuilding = buildingIndex == BuilderObject->LastUpdatedBuildingGroupIndex;
  if (isSameBuilding) {
    CameraSystem->SetCameraFocusPoint(*room->RoomFocusObject);
  } else {
    CameraSystem->SetAnotherBuildingFocusPoint(*room->RoomFocusObject);
  }
  BuilderObject->BuilderUpdateCurrentVisual(buildingIndex, cardIndex, *room);  // opens the view into the room
}

void BuilderSceneRoot::SetCameraFocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  BuildingRoomControllerMono* const room = RoomOf(buildingIndex, cardIndex, partIndex);
  if (!room) return;
  LookAtOnce(*room->RoomFocusObject);
  BuilderObject->BuilderUpdateCurrentVisual(buildingIndex, cardIndex, *room);  // opens the view into the room
}

void BuilderSceneRoot::LookAtOnce(Engine::Object& point) const {
  CameraSystem->SetCameraFocusImmediately(point);

  // If the player left the base while the camera was moving, this move would go on now. End it by a new move, which
  // leads to where the camera is already.
  CameraSystem->MoveCamera(point);
}

void BuilderSceneRoot::SetCameraToRaidedBuilding(const Shared::BuildingDamageData& damage) {
  // The rules count the buildings from 1. Before the first raid, the number is 0, which stands for the first building.
  const int index = std::max(damage.LastDamageBuildingGroup.Value(), 1) - 1;
  const auto* const building = BuilderObject->Building(index);
  if (building) LookAtOnce(*building->ChestRoom->RoomFocusObject);
}

// Returns the steps in which the camera moves to a part. Each step waits for the one before it. needWait only says that
// the player can't leave the base meanwhile.
ScenarioPtr BuilderSceneRoot::FocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([=, this] { UpdateCameraFocus(buildingIndex, cardIndex, partIndex); },
                                    /*needWait=*/true);
  sequence->Enqueue<ProcessableObjectScenario>(CameraSystem.Get(), /*needWait=*/true);  // until the move has ended
  sequence->Enqueue<ActionScenario>([this] { IsEnabledInput = true; });  // lets the player drag the camera
  return sequence;
}

// Moves the camera to a part of a building, as soon as earlier animations are over. The player builds each thing in a
// building by upgrading its card on the screen, and each upgrade adds a part.
void BuilderSceneRoot::EnqueueFocusToPart(int buildingIndex, int cardIndex, int partIndex) {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  if (!building) return;
  Animations->Enqueue<ActionScenario>([this, floor = building->BuildingFloorNumber] {
    BuilderObject->BuilderFloors.TryAddAvailableFloor(floor);
    BuilderObject->GoToFloor(floor, /*immediately=*/true);
  });
  Animations->Enqueue(FocusToPart(buildingIndex, cardIndex, partIndex));
}

// The camera moves to the place from where it shows a finished building.
ScenarioPtr BuilderSceneRoot::InitCameraBuildingCompleteScenario(int buildingIndex) {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>(
      [this, building = Ref(BuilderObject->Building(buildingIndex))] {
        BuilderObject->ResetPointSlice();  // the finished building is shown with all its walls
        const bool hasPlaceForCamera = building && building->FinalFocusPoint && building->FinalAngle;
        if (!hasPlaceForCamera) return;
        CameraSystem->SetDirectiveFocusPoint(*building->FinalFocusPoint, building->FinalAngle->Position());
        IsEnabledInput = false;  // the player can't drag the camera now
      },
      /*needWait=*/true);
  sequence->Enqueue<SkipFrameScenario>();  // the camera begins its move in the next frame
  return sequence;
}

ScenarioPtr BuilderSceneRoot::WaitForCameraToSettle() {
  return std::make_shared<ProcessableObjectScenario>(CameraStateMachine.get(), /*needWait=*/true);
}

// If there is no flight, the scenario ends at once.
ScenarioPtr BuilderSceneRoot::WaitForFlightToEnd() {
  // Don't ask whether the camera moves, because the flight may begin a frame late. FocusSplineContainer is already set
  // when the flight is ordered, and becomes null at its end.
  const auto hasEnded = [this] { return !CameraSystem->MovementCameraData.FocusSplineContainer; };
  return std::make_shared<CustomScenario>(hasEnded, /*needWait=*/true);
}

// Returns a scenario that gives the player time to look at a finished building, before the camera moves on.
ScenarioPtr BuilderSceneRoot::GetBuildingCompletedScenario(int buildingIndex) {
  const BuildingPartsGroupsMono* const building = BuilderObject->Building(buildingIndex);
  const auto sequence = std::make_shared<SequenceScenario>();

  // There is no pause if the camera flies around the building next, because the player sees enough of it during the
  // flight.
  const bool needsPause = building && !building->SplineCameraData.IsSplineMovementNeeded();
  if (needsPause) sequence->Enqueue<WaitTimeScenario>(building->WaitForCompleteTime, /*needWait=*/true);
  sequence->Enqueue(WaitForCameraToSettle());
  return sequence;
}

// Shows a finished building as a whole.
void BuilderSceneRoot::MoveToConstructionFocus(int buildingIndex) {
  const Ref<BuildingPartsGroupsMono> building = BuilderObject->Building(buildingIndex);
  if (!building) return;
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([=, this] { BeginMoveToWhole(*building); }, /*needWait=*/true);
  sequence->Enqueue<SkipFrameScenario>();  // the camera begins its move in the next frame

  // Wait until the camera has flown around the building, or has moved back from it. The camera does only one of the
  // two, and the wait for the other one ends at once.
  sequence->Enqueue(WaitForFlightToEnd());
  sequence->Enqueue(WaitForCameraToSettle());
  sequence->Enqueue<ActionScenario>([this] { IsEnabledInput = true; });  // the player can drag the camera again
  Animations->Enqueue(sequence);
}

void BuilderSceneRoot::BeginMoveToWhole(const BuildingPartsGroupsMono& building) const {
  const auto& [spline, seconds, speedCurve] = building.SplineCameraData;
  if (spline) {
    CameraSystem->MoveFocusBySpline(*spline, seconds, speedCurve);  // flies around the building
  } else {
    CameraSystem->MoveToWithDefaultTranslationCurve(*building.FullHouseFocusPoint);  // moves back from it
  }
}

void BuilderSceneRoot::SetStoryFocusPoint(const FocusPointData& point) const {
  BuilderObject->GoToFloor(point.Floor, /*immediately=*/false);
  CameraSystem->SetStoryFocusPoint(*point.FocusPoint);
}

void BuilderSceneRoot::ChangeBuilderElevation() const {
  BuilderObject->UpdateElevationToNextBuilder();
  CameraSystem->SetCameraFocusPoint(BuilderObject->BuilderFloors.CurrentElevationTransform());
}

// In the rules, a "building" is a house or one thing in it, such as a bed. In the scene, BuildingIndex is the number of
// the house, and CardIndex that of the thing in it.
void BuilderSceneRoot::ShowBuildings(const std::vector<std::pair<std::string, int>>& buildings) const {
  // Hide the buildings for now, so that no animations play when their parts appear.
  BuilderObject->Owner().SetActive(false);
  for (const auto& [id, grade] : buildings) {
    const BuildingView* const view = BuilderViewDescription->BuildingViews.TryGetView(id);
    if (!view) {
      Engine::Logger::LogWarning("Not found BuildingView: " + id);
      continue;
    }

    // Part 0 comes with grade 1, part 1 with grade 2, and so on. At grade 0, part 0 is shown too, so that no place
    // looks empty.
    BuildingPartsGroupsMono* const house = BuilderObject->Building(view->BuildingIndex);
    const int lastPart = std::max(grade - 1, 0);

    // isKnown would only prevent a sound, which is never played in these bases.
    if (house) house->UpdateView(view->CardIndex, lastPart, /*immediately=*/true, /*isKnown=*/false);
  }
  BuilderObject->Owner().SetActive(true);
}

void BuilderSceneRoot::HideNpcForHeistAndRaid() const {
  if (StorylineNpcHolder) StorylineNpcHolder->HideNpcForHeistAndRaid();
  if (NpcAdditionalHolder) NpcAdditionalHolder->HideNpcForHeistAndRaid();
  if (!NpcActionsContainerMono) return;
  for (const NpcActionsData& entry : NpcActionsContainerMono->ActionsData) entry.Controller->Deactivate();
}

// `robber` has a copy of the buildings of the player who is robbed (HeistUser).
void BuilderSceneRoot::ShowRobbedBase(Shared::IUser& robber) const {
  std::vector<std::pair<std::string, int>> buildings;  // each with its grade
  for (const Shared::HeistBuildingData& building : robber.ReadOnly().HeistUser.Buildings) {
    const auto* const description = building.Description.Value();
    if (description) buildings.emplace_back(description->Id(), building.GradeIndex.Value());
  }
  ShowBuildings(buildings);
}

// `user` is the player who robs.
void BuilderSceneRoot::SetHeist(Shared::IUser& user) {
  if (CharacterHolder) CharacterHolder->Owner().SetActive(false);  // the raider, who isn't needed in a heist
  IsEnabledInput = false;                                          // the player can't drag the camera
  ShowRobbedBase(user);

  // Elsewhere, walls are cut away up to some distance from a point, so that the player can look into a room. In a
  // heist, this distance is 0, and all walls are whole.
  HeistCharacterHolderMono& heist = *HeistCharacterHolder;
  const Vector3 noDistance{};
  BuilderObject->SetCameraSlicePoint(*heist.WallSliceRoot, noDistance);

  // Show the thief.
  heist.CharacterProvider->CharacterRoot->SetActive(true);
  heist.Owner().SetActive(true);

  // From the highest floor, all floors above the ground can be seen.
  const int highestFloor = BuilderObject->BuilderFloorsInformationArray.back().FloorNumber;
  BuilderObject->GoToFloor(std::max(highestFloor, 0), /*immediately=*/true);

  heist.PlayHeist();         // the thief walks to the loot
  HideNpcForHeistAndRaid();  // the people who live in the base
}

}  // namespace Zendrik::Game
