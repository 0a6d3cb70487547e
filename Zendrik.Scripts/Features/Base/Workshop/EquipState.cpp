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
  _grade = weapon.GradeIndex.Value();
  _observer.emplace(weapon, [this] { UpdateBuildingView(); });
  _loading.Start(*(_preload = RecreateModels()));
}

Awaiter<> WeaponSceneRoot::RecreateModels() {
  const std::string& id = _weapon->Description.Id();
  _look = co_await ViewDescriptionManager::RequireViewDescription<WeaponViewDescription>(id);
  const Engine::Object* const model = co_await _models.LoadAssetAsync(_look->CraftPrefab);
  if (!model || !model->Find<WeaponConstructorPartsGroupMono>()) {
    co_return Engine::Logger::LogError("No WeaponConstructorPartsGroupMono in the model of " + id);
  }
  BuilderObject->SetWeapon(*BuilderObject->Owner().AddChild(model->Clone()).Find<WeaponConstructorPartsGroupMono>());
  ShowPresentGrade();
}

void WeaponSceneRoot::ClearCurrentWeapon() {
  _loading.Stop();
  _preload.reset();
  _observer.reset();
  _weapon = nullptr;
  if (const auto model = BuilderObject ? std::exchange(BuilderObject->CurrentWeaponConstructor, nullptr) : nullptr) {
    Destroy(model->Owner());
  }
  _models.ReleaseAll();
  ViewDescriptionManager::Release(std::exchange(_look, nullptr));
}

Awaiter<> WeaponSceneRoot::ShowCurrentWeapon() {
  while (!IsDestroyed() && _preload && !_preload->IsCompleted() && !_preload->IsAbandoned())
    co_await Engine::NextFrame();
}

// Parts that were still on their way when the player left are in their places now.
void WeaponSceneRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  ShowPresentGrade();
}

void WeaponSceneRoot::ShowPresentGrade() {
  const auto model = BuilderObject->CurrentWeaponConstructor;
  if (!model) return;
  BuilderObject->CardUpgraded(0, 0, _grade - 1, true, false, false);
  if (const auto* const part = model->Part(std::max(_grade - 1, 0))) CameraSystem->JumpTo(*part->CameraAlignment);
}

void WeaponSceneRoot::UpdateBuildingView() {
  // An image from the server stores every grade anew.
  if (std::exchange(_grade, _weapon->GradeIndex.Value()) == _weapon->GradeIndex.Value()) return;
  if (BuilderObject->IsActiveInScene()) {
    CardUpgraded(0, 0, _grade, true, false);
    if (_weapon->IsFinalGrade()) {
      Animations->Enqueue<ActionScenario>([this] { OnPlayFinalSoundEvent.Raise(); });
      BuildingCompleted(0);
    }
  }
  OnGradeChanged.Raise();
}

ScenarioPtr WeaponSceneRoot::FocusToPart(int, int, int partIndex) {
  return std::make_shared<ActionScenario>([=, this] {
    const auto model = BuilderObject->CurrentWeaponConstructor;
    if (model && model->Part(partIndex)) CameraSystem->CardUpgraded(*model->Part(partIndex)->CameraAlignment);
  });
}

ScenarioPtr WeaponSceneRoot::InitCameraBuildingCompleteScenario(int) {
  return std::make_shared<ActionScenario>([this] {
    if (const auto model = BuilderObject->CurrentWeaponConstructor)
      CameraSystem->BuildingCompleted(*model->FinalCameraAngle);
  });
}

ScenarioPtr WeaponSceneRoot::GetBuildingCompletedScenario(int) {
  return std::make_shared<ProcessableObjectScenario>(WeaponPresenter, true);
}

class EquipLoader final : public IStateSceneLoader<WeaponSceneRoot> {
 public:
  EquipLoader(SceneManager& scenes, Shared::IUser& user, WeaponScreenUIPresenter& screen)
      : _scenes(scenes), _user(user), _screen(screen) {}

  Awaiter<WeaponSceneRoot*> Load(CancellationToken token, LoadProgress progress) override {
    const Shared::BuilderDescription& builder = _user.Metadata().Builders.Get(Shared::WeaponBuilderId);
    if (!_look) _look = co_await ViewDescriptionManager::RequireViewDescription<BuilderViewDescription>(builder.Id());
    if (token.IsCancelled()) co_return nullptr;
    _scene = co_await _scenes.OpenScene(LoadSceneDescription(_look->Scene.Key), true, progress);
    if (token.IsCancelled()) {
      co_await _scenes.CloseSceneAsync(_scene);
      co_return nullptr;
    }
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
