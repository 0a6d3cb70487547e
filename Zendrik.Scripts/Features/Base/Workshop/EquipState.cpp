#include "Zendrik.Scripts/Features/Base/Workshop/EquipState.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {

void WeaponSceneRoot::DeclareFields(Framework::Fields<WeaponSceneRoot> fields) {
  MembersAfter<SceneRoot, &WeaponSceneRoot::BuilderObject, &WeaponSceneRoot::CameraSystem>()(fields);
}

const WeaponAudioDescription* WeaponSceneRoot::WeaponAudio() const {
  return _look && _look->AudioDescription ? &_look->AudioDescription->Description : nullptr;
}

void WeaponSceneRoot::PreloadNewWeapon(Shared::BuildingData& weapon) {
  ClearCurrentWeapon();
  _weapon = &weapon;
  _grade = weapon.GradeIndex.Value();  // UpdateBuildingView compares later grades with this one
  _observer.emplace(weapon, [this] { UpdateBuildingView(); });

  _preload = RecreateModels();  // loads the weapon's model; ShowCurrentWeapon waits for this
  _loading.Start(*_preload);    // so that ClearCurrentWeapon can stop the load
}

// Loads the model of the weapon, and lays it on the bench.
Awaiter<> WeaponSceneRoot::RecreateModels() {
  const std::string& id = _weapon->Description.Id();
  _look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<WeaponViewDescription>(id);
  const Engine::Object* const model = co_await _models.LoadAssetAsync(_look->CraftPrefab);
  if (!model || !model->Find<WeaponConstructorPartsGroupMono>()) {
    co_return Engine::Logger::LogError("No WeaponConstructorPartsGroupMono in the model of " + id);
  }
  Engine::Object& onBench = BuilderObject->Owner().AddChild(model->Clone());
  BuilderObject->SetWeapon(*onBench.Find<WeaponConstructorPartsGroupMono>());
  ShowPresentGrade();
}

void WeaponSceneRoot::ClearCurrentWeapon() {
  _loading.Stop();
  _preload.reset();
  _observer.reset();
  _weapon = nullptr;

  const auto model = BuilderObject ? std::exchange(BuilderObject->CurrentWeaponConstructor, nullptr) : nullptr;
  if (model) Destroy(model->Owner());

  _models.ReleaseAll();
  ViewDescriptionManager::Release(std::exchange(_look, nullptr));
}

Awaiter<> WeaponSceneRoot::ShowCurrentWeapon() {
  const auto isLoading = [this] { return _preload && !_preload->IsCompleted() && !_preload->IsAbandoned(); };
  while (!IsDestroyed() && isLoading()) co_await Engine::NextFrame();
}

// Parts that were still flying to their places when the player left are in their places now.
void WeaponSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  ShowPresentGrade();
}

void WeaponSceneRoot::ShowPresentGrade() {
  const auto model = BuilderObject->CurrentWeaponConstructor;
  if (!model) return;

  // Show all parts up to `lastPart`. The first two indexes are 0, because there is only one weapon.
  const int lastPart = _grade - 1;  // -1 if nothing has been made yet
  BuilderObject->CardUpgraded(/*buildingIndex=*/0, /*cardIndex=*/0, lastPart, /*immediately=*/true,
                              /*invokePartAnimationCallback=*/false, /*afterWeaponUpgrade=*/false);
  const auto* const part = model->Part(std::max(lastPart, 0));
  if (part) CameraSystem->JumpTo(*part->CameraAlignment);
}

void WeaponSceneRoot::UpdateBuildingView() {
  // A reward can set the grade that the weapon has already.
  const int grade = _weapon->GradeIndex.Value();
  if (grade == _grade) return;
  _grade = grade;

  // If the player isn't in the workshop, ShowPresentGrade shows the new part when they come back.
  const bool isSeen = BuilderObject->IsActiveInScene();
  if (isSeen) ShowUpgrade();
  OnGradeChanged.Raise();
}

// The camera moves to the part that this grade has brought, and the part flies to its place. CardUpgraded is for bases
// too, and its parameters other than `gradeIndex` only matter there.
void WeaponSceneRoot::ShowUpgrade() {
  CardUpgraded(/*buildingIndex=*/0, /*cardIndex=*/0, /*gradeIndex=*/_grade, /*invokePartAnimationCallback=*/true,
               /*afterWeaponUpgrade=*/false);
  if (!_weapon->IsFinalGrade()) return;
  Animations->Enqueue<ActionScenario>([this] { OnPlayFinalSoundEvent.Raise(); });
  BuildingCompleted(/*buildingIndex=*/0);  // the camera shows the whole weapon, which counts as a building here
}

// The unnamed parameters only matter in a base, where there are several buildings and cards.
ScenarioPtr WeaponSceneRoot::FocusToPart(int, int, int partIndex) {
  return std::make_shared<ActionScenario>([=, this] {
    const auto model = BuilderObject->CurrentWeaponConstructor;
    if (model && model->Part(partIndex)) CameraSystem->CardUpgraded(*model->Part(partIndex)->CameraAlignment);
  });
}

ScenarioPtr WeaponSceneRoot::InitCameraBuildingCompleteScenario(int) {
  return std::make_shared<ActionScenario>([this] {
    const auto model = BuilderObject->CurrentWeaponConstructor;
    if (model) CameraSystem->BuildingCompleted(*model->FinalCameraAngle);
  });
}

// The scenario lasts until the screen has shown that the weapon is finished.
ScenarioPtr WeaponSceneRoot::GetBuildingCompletedScenario(int) {
  return std::make_shared<ProcessableObjectScenario>(WeaponPresenter, /*needWait=*/true);
}

// Loads the scene of the workshop.
class EquipLoader final : public IStateSceneLoader<WeaponSceneRoot> {
 public:
  EquipLoader(SceneManager& scenes, Shared::IUser& user, WeaponScreenUIPresenter& screen)
      : _scenes(scenes), _user(user), _screen(screen) {}

  Awaiter<WeaponSceneRoot*> Load(CancellationToken token, LoadProgress progress) override {
    const Shared::BuilderDescription& builder = _user.Metadata().Builders.Get(Shared::WeaponBuilderId);
    if (!_look) _look = co_await ViewDescriptionManager::GetViewDescription<BuilderViewDescription>(builder.Id());
    if (token.IsCancelled()) co_return nullptr;
    _scene = co_await _scenes.OpenScene(LoadSceneDescription(_look->Scene.Key), /*activateOnLoad=*/true, progress);
    if (token.IsCancelled()) {
      co_await _scenes.CloseSceneAsync(_scene);
      co_return nullptr;
    }

    // The scene stays hidden until the player enters the workshop.
    WeaponSceneRoot* const root = _scene.SceneInstance->Find<WeaponSceneRoot>();
    if (!root) throw Framework::InvalidOperationError("The scene of the workshop has no root.");
    root->Deactivate();
    root->BuilderDescription = &builder;
    root->BuilderViewDescription = _look;
    root->WeaponPresenter = &_screen;
    co_return root;
  }

  Awaiter<> Unload() override {
    if (_scene.SceneInstance) _scenes.CloseSceneAndForget(_scene);
    ViewDescriptionManager::Release(std::exchange(_look, nullptr));
    co_return;
  }

 private:
  SceneManager& _scenes;
  Shared::IUser& _user;
  WeaponScreenUIPresenter& _screen;
  SceneContainer _scene;
  Ref<BuilderViewDescription> _look;
};

EquipSceneProvider::EquipSceneProvider(EquipLoader& loader) : SceneProvider(loader) {}

struct EquipSceneRootController : SceneRootController<EquipSceneProvider> {
  using SceneRootController::SceneRootController;
};

class EquipState final : public SceneState<EquipSceneProvider> {
 public:
  EquipState(EquipSceneProvider& scene, EquipSceneRootController& root, SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Equip) {}
};

const Register<WeaponSceneRoot> classes;
const Services<EquipLoader, EquipSceneProvider, EquipSceneRootController, EquipState> services;

}  // namespace Zendrik::Game
