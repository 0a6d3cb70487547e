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

// The top of a base's scene: the player's own, or one that they raid or rob. Its loader sets the two descriptions, then
// calls InitFeatureChecker, InitCameraScenario, SetInitialChestsState and Deactivate.
class BuilderSceneRoot : public BuilderSceneRootBase {
 public:
  Ref<BuilderMono> BuilderObject;
  Ref<CameraSystemControllerMono> CameraSystem;
  Ref<BuilderLightingDataControllerMono> LightingDataController;
  // A base may lack any of these.
  Ref<HeistCharacterHolderMono> HeistCharacterHolder;
  Ref<RaidCharacterHolderMono> CharacterHolder;
  Ref<Game::GrassRenderingSystemMono> GrassRenderingSystemMono;
  Ref<BuilderNpcMono> StorylineNpcHolder;
  Ref<NpcContainersHolderMono> NpcAdditionalHolder;
  Ref<Game::NpcActionsContainerMono> NpcActionsContainerMono;
  Ref<Game::StoryCutScenesMono> StoryCutScenesMono;
  Ref<Game::StoryFocusPointsMono> StoryFocusPointsMono;

  std::vector<RaidBuildingData> RaidBuildings;  // by building
  Ref<RaidChestSystemMono> RaidChests;          // of the one that is raided or repaired
  Game::WaitRewardProcess WaitRewardProcess;
  bool IsEnabledInput = false;  // the player may drag the camera

  void InitFeatureChecker(const IBlockCameraByStoryLineInfo* checker);
  void InitCameraScenario(const InputService& input, CameraObject& camera,
                          BuilderCameraScenarioType initialState = BuilderCameraScenarioType::FreeMove);
  void SetInitialChestsState() const;
  // Chooses the raider and the thief by the player's gender, and hides both.
  void PrepareCharacters(CameraObject& camera) const;
  void Activate(const SceneStage& stage) override;
  void Deactivate() override;

  // Indices that lead to nothing are passed over by all of these.
  ScenarioPtr FocusToPart(int buildingIndex, int cardIndex, int partIndex) override;
  ScenarioPtr InitCameraBuildingCompleteScenario(int buildingIndex) override;
  ScenarioPtr GetBuildingCompletedScenario(int buildingIndex) override;
  // These two add to the animations. The first also opens the building's floor.
  void EnqueueFocusToPart(int buildingIndex, int cardIndex, int partIndex);
  void MoveToConstructionFocus(int buildingIndex);
  // At once.
  void SetCameraFocusToPart(int buildingIndex, int cardIndex, int partIndex);
  void SetCameraToRaidedBuilding(const Shared::BuildingDamageData& damage);

  void SetStoryFocusPoint(const FocusPointData& point) const;
  // To the next floor that is open.
  void ChangeBuilderElevation() const;

  // In another player's base or a finished one: shows what stands there, by ids and grades, as if it had always stood
  // there. Each building has its first part at least.
  void ShowBuildingsOfOther(const std::vector<std::pair<std::string, int>>& buildings) const;
  void HideNpcForHeistAndRaid() const;
  // Shows the base of the player's heist target, and sends the thief in.
  void SetHeist(Shared::IUser& user);

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<BuilderSceneRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }
  IBuilderObject& AnyBuilderObject() const override { return *BuilderObject; }
  BuildingRoomControllerMono* RoomOf(int buildingIndex, int cardIndex, int partIndex) const;
  void UpdateCameraFocus(int buildingIndex, int cardIndex, int partIndex) const;
  ScenarioPtr WaitForCameraToSettle();
};

}  // namespace Zendrik::Game
