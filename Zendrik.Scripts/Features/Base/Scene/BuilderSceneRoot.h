#pragma once

#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"
#include "Zendrik.Scripts/Features/Rewards/WaitRewardProcess.h"
#include "Zendrik.Scripts/World/Cameras/BuilderCameraStates.h"

namespace Zendrik::Shared {
struct BuildingDamageData;
class IUser;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class BuilderLightingDataControllerMono;
class BuilderNpcMono;
struct FocusPointData;
class GrassRenderingSystemMono;
class HeistCharacterHolderMono;
struct NpcActionsContainerMono;
struct NpcContainersHolderMono;
class RaidCharacterHolderMono;
struct StoryCutScenesMono;
struct StoryFocusPointsMono;

struct RaidBuildingData {
  Ref<BuildingPartsGroupsMono> BuildingGroups;
  Ref<RaidChestSystemMono> RaidChests;
};

// The component at the top of a base's scene. The base can be the player's own, or one that they raid or rob.
class BuilderSceneRoot : public BuilderSceneRootBase {
 public:
  Ref<BuilderMono> BuilderObject;
  Ref<CameraSystemControllerMono> CameraSystem;
  Ref<BuilderLightingDataControllerMono> LightingDataController;
  // Not every base has all of the parts that follow. Whatever a base lacks is null.
  Ref<HeistCharacterHolderMono> HeistCharacterHolder;
  Ref<RaidCharacterHolderMono> CharacterHolder;
  Ref<Game::GrassRenderingSystemMono> GrassRenderingSystemMono;
  Ref<BuilderNpcMono> StorylineNpcHolder;
  Ref<NpcContainersHolderMono> NpcAdditionalHolder;
  Ref<Game::NpcActionsContainerMono> NpcActionsContainerMono;
  Ref<Game::StoryCutScenesMono> StoryCutScenesMono;
  Ref<Game::StoryFocusPointsMono> StoryFocusPointsMono;

  std::vector<RaidBuildingData> RaidBuildings;  // one for each building, in the order of BuilderMono::Buildings
  Ref<RaidChestSystemMono> RaidChests;          // the chests of the building that is raided or repaired now
  Game::WaitRewardProcess WaitRewardProcess;
  bool IsEnabledInput = false;  // whether the player can drag the camera

  // Prepares the buildings and the camera. `checker` tells whether a story keeps the player from dragging the camera.
  void InitFeatureChecker(const IBlockCameraByStoryLineInfo* checker);
  // Sets up what the camera can do: follow the finger, move to a point, or fly around a finished building.
  void InitCameraScenario(const InputService& input, CameraObject& camera,
                          BuilderCameraScenarioType initialState = BuilderCameraScenarioType::FreeMove);
  // Shows the chests as if nobody had ever raided them.
  void SetInitialChestsState() const;
  // Prepares the player's character for raids and for heists, as a raider and as a thief. Hides both for now.
  void PrepareCharacters(CameraObject& camera) const;
  void Activate(const SceneStage& stage) override;
  void Deactivate() override;

  // If there is no building, card or part with the given indices, these functions do nothing.
  ScenarioPtr FocusToPart(int buildingIndex, int cardIndex, int partIndex) override;
  ScenarioPtr InitCameraBuildingCompleteScenario(int buildingIndex) override;
  ScenarioPtr GetBuildingCompletedScenario(int buildingIndex) override;
  // Goes to the floor of a part and moves the camera to the part, as soon as earlier animations are over.
  void EnqueueFocusToPart(int buildingIndex, int cardIndex, int partIndex);
  // Shows a finished building as a whole, as soon as earlier animations are over. The camera moves back, or flies
  // around the building.
  void MoveToConstructionFocus(int buildingIndex);
  // The next two functions move the camera at once.
  void SetCameraFocusToPart(int buildingIndex, int cardIndex, int partIndex);
  void SetCameraToRaidedBuilding(const Shared::BuildingDamageData& damage);

  void SetStoryFocusPoint(const FocusPointData& point) const;
  // Called when the player presses the button for other floors: goes to the next floor that they can visit.
  void ChangeBuilderElevation() const;

  // Shows buildings at once, without animations: those of another player's base, or of a finished one. Each pair is the
  // id of a building and its grade, which is the number of its upgrades.
  void ShowBuildings(const std::vector<std::pair<std::string, int>>& buildings) const;
  void HideNpcForHeistAndRaid() const;
  // Begins a heist: shows the base of the player who is robbed, and sends the thief in. `user` is the player who robs.
  void SetHeist(Shared::IUser& user);

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderSceneRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }
  IBuilderObject& BuiltObject() const override { return *BuilderObject; }
  BuildingRoomControllerMono* RoomOf(int buildingIndex, int cardIndex, int partIndex) const;
  void UpdateCameraFocus(int buildingIndex, int cardIndex, int partIndex) const;
  void LookAtOnce(Engine::Object& point) const;
  void BeginMoveToWhole(const BuildingPartsGroupsMono& building) const;
  void ShowRobbedBase(Shared::IUser& robber) const;
  ScenarioPtr WaitForCameraToSettle();
  ScenarioPtr WaitForFlightToEnd();
};

}  // namespace Zendrik::Game
