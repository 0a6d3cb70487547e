#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponCamera.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponConstructor.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

// The workshop, in which the player makes weapons. It is a game state of its own. Its scene is loaded at the start of
// the session, and stays loaded.
namespace Zendrik::Game {

struct WeaponViewDescription;

// The component at the top of the workshop's scene. It loads the model of the weapon that the player is making, and
// shows each new part.
class WeaponSceneRoot : public BuilderSceneRootBase, public IWeaponShowcase {
 public:
  Ref<WeaponConstructorMono> BuilderObject;
  Ref<CameraSystemControllerWeaponMono> CameraSystem;

  // The screen of the workshop. When a weapon is finished, the scene waits until the screen has shown this.
  IProcessableObject* WeaponPresenter = nullptr;
  Framework::Event<> OnGradeChanged, OnPlayFinalSoundEvent;

  // The weapon on the bench, or null if there is none. If its model couldn't be loaded, the player can still make the
  // weapon, but doesn't see it.
  Shared::BuildingData* CurrentWeapon() const { return _weapon; }
  const WeaponAudioDescription* WeaponAudio() const;  // null as long as the sounds aren't loaded

  // Begins to load a weapon, which replaces the weapon on the workshop's bench.
  void PreloadNewWeapon(Shared::BuildingData& weapon);
  void ClearCurrentWeapon();
  // Waits until the weapon is loaded, or its load has failed.
  Awaiter<> ShowCurrentWeapon() override;

  void Activate(const SceneStage& stage) override;
  void Dispose() override { ClearCurrentWeapon(); }
  void OnDestroyed() override { ClearCurrentWeapon(); }
  static void DeclareFields(Framework::Fields<WeaponSceneRoot> fields);

 private:
  ScenarioPtr FocusToPart(int, int, int partIndex) override;
  ScenarioPtr InitCameraBuildingCompleteScenario(int) override;
  ScenarioPtr GetBuildingCompletedScenario(int) override;
  IBuilderObject& BuiltObject() const override { return *BuilderObject; }
  ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }

  Awaiter<> RecreateModels();
  void ShowPresentGrade();
  void UpdateBuildingView();
  void ShowUpgrade();

  Shared::BuildingData* _weapon = nullptr;
  int _grade = 0;
  std::optional<Shared::SharedDataObserver> _observer;
  Ref<WeaponViewDescription> _look;
  AssetManagement::AssetLoader<Engine::Object> _models;
  std::optional<Awaiter<>> _preload;  // completes when the weapon is loaded; empty if there is no weapon
  Framework::Tasks _loading;
};

class EquipLoader;
// Holds the scene of the workshop.
struct EquipSceneProvider : SceneProvider<IStateSceneLoader<WeaponSceneRoot>, WeaponSceneRoot> {
  explicit EquipSceneProvider(EquipLoader& loader);
};

}  // namespace Zendrik::Game
