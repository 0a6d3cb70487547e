#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadPopupScene.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Graphics/UiExtension.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/Blur/BlurSettings.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TrophyRoadPopupSceneRoot> classes;
const Services<TrophyRoadPopupSceneLoader, TrophyRoadPopupSceneProvider, TrophyRoadPopupEntryService> services;

ISceneRoot* RootOf(const IState& state) {
  const ISceneProvider* const provider = state.AnySceneProvider();
  return provider && state.IsActive() ? provider->AnyRoot() : nullptr;
}

}  // namespace

bool TrophyRoadPopupSceneLoader::MayShow() const {
  const ISceneRoot* const behind = RootOf(*_states.State());
  if (!behind) return true;
  const Engine::Scene* const scene = behind->RootObject().Scene();
  return &scene->InWorld().ActiveScene() == scene;
}

void TrophyRoadPopupSceneRoot::DeclareFields(Framework::Fields<TrophyRoadPopupSceneRoot> fields) {
  using Self = TrophyRoadPopupSceneRoot;
  MembersAfter<SceneRoot, &Self::CameraTransform, &Self::GraphicsRoot, &Self::Character, &Self::AppearAnimation>()(
      fields);
}

void TrophyRoadPopupSceneRoot::Activate(const SceneStage& stage) {
  // The state's scene is still there, on other layers.
  DataBinding::SetLayerRecursive(*GraphicsRoot, Engine::LayerNumber(CameraSettings->LayerMaskCamera.at(0)));
  SceneRoot::Activate(stage);
  if (Engine::Camera* const camera = Engine::Camera::Main()) {
    camera->Owner().SetPosition(CameraTransform->Position());
    camera->Owner().SetRotation(CameraTransform->Rotation());
  }
  _layersWithoutHud = ScreenContext::Current().Layers();
  _layersWithoutHud->SetHudShown(false);
}

void TrophyRoadPopupSceneRoot::Deactivate() {
  RestoreHud();
  SceneRoot::Deactivate();
}

void TrophyRoadPopupSceneRoot::RestoreHud() {
  if (const auto layers = std::exchange(_layersWithoutHud, nullptr)) layers->SetHudShown(true);
}

Awaiter<> TrophyRoadPopupEntryService::Enter() {
  _background = _states.State();
  if (!BlurSettingsData) {
    BlurSettingsData = co_await ViewDescriptionManager::GetViewDescription<BlurSettingsViewDescription>(
        BlurSettingsIds::CHANCE_CARD_BLUR_SETTINGS_ID);
  }
  if (IsActive() && co_await DemandBlur()) co_await _scene.Load();
  if (IsActive() && Root()) HideScreensOfScene();
}

// The inventory has its screen in its scene, apart from the layers.
void TrophyRoadPopupEntryService::HideScreensOfScene() {
  const ISceneRoot* const behind = RootOf(*_background);
  if (!behind) return;
  behind->RootObject().ForTree([this](Engine::Object& object) {
    auto* const canvas = object.Find<Engine::Canvas>();
    if (!canvas || !canvas->IsEnabled() || canvas->Mode == Engine::RenderMode::WorldSpace) return;
    canvas->SetEnabled(false);
    _hiddenScreens.emplace_back(canvas);
  });
}

void TrophyRoadPopupEntryService::Exit() {
  const IState* const background = std::exchange(_background, nullptr);
  if (!background) return;
  for (const Ref<Engine::Canvas>& canvas : std::exchange(_hiddenScreens, {})) {
    if (canvas) canvas->SetEnabled(true);
  }
  if (TrophyRoadPopupSceneRoot* const root = Root()) {
    root->Deactivate();
    Engine::World& world = root->Owner().Scene()->InWorld();
    ISceneRoot* const behind = RootOf(*background);
    // A chance card that was dealt meanwhile has the camera by now.
    if (behind && &world.ActiveScene() == root->Owner().Scene()) {
      behind->Activate(_stage);
      world.SetActiveScene(*behind->RootObject().Scene());
    }
  }
  Forget(_scene.Unload());
  WithdrawBlur();
}

}  // namespace Zendrik::Game
