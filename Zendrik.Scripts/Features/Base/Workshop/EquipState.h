#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponCamera.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponConstructor.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

// The workshop as a state of the game. Its scene is loaded with the session, and stays.
namespace Zendrik::Game {

struct WeaponViewDescription;

class WeaponSceneRoot : public BuilderSceneRootBase, public IWeaponShowcase {
 public:
  Ref<WeaponConstructorMono> BuilderObject;
  Ref<CameraSystemControllerWeaponMono> CameraSystem;

  // Is waited for when a weapon is finished.
  IProcessableObject* WeaponPresenter = nullptr;
  Framework::Event<> OnGradeChanged, OnPlayFinalSoundEvent;

  // From the start of its load; null for none. One whose model can't be had is still made, unseen.
  Shared::BuildingData* CurrentWeapon() const { return _weapon; }
  // Null until it is loaded.
  const WeaponAudioDescription* WeaponAudio() const;

  void PreloadNewWeapon(Shared::BuildingData& weapon);
  void ClearCurrentWeapon();
  // Waits for a load that is under way, however that ends.
  Awaiter<> ShowCurrentWeapon() override;

  void Activate(const SceneStage& stage) override;
  void Dispose() override { ClearCurrentWeapon(); }
  void OnDestroyed() override { ClearCurrentWeapon(); }
  static void DeclareFields(Framework::Fields<WeaponSceneRoot> fields);

 private:
  ScenarioPtr FocusToPart(int, int, int partIndex) override;
  ScenarioPtr InitCameraBuildingCompleteScenario(int) override;
  ScenarioPtr GetBuildingCompletedScenario(int) override;
  IBuilderObject& AnyBuilderObject() const override { return *BuilderObject; }
  ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }

  Awaiter<> RecreateModels();
  void ShowPresentGrade();
  void UpdateBuildingView();

  Shared::BuildingData* _weapon = nullptr;
  int _grade = 0;
  std::optional<Shared::SharedDataObserver> _observer;
  Ref<WeaponViewDescription> _look;
  AssetManagement::AssetLoader<Engine::Object> _models;
  std::optional<Awaiter<>> _preload;
  Framework::Tasks _loading;
};

class EquipLoader;
struct EquipSceneProvider : SceneProvider<IStateSceneLoader<WeaponSceneRoot>, WeaponSceneRoot> {
  explicit EquipSceneProvider(EquipLoader& loader);
};

}  // namespace Zendrik::Game
