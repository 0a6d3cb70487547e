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

// This scene shows the player's character beside a popup. While it was being loaded, the player may have drawn a chance
// card, which needs the camera.
bool TrophyRoadPopupSceneLoader::MayShow() const {
  const ISceneRoot* const place = RootOf(*_states.State());  // the scene where the player is, such as the board
  if (!place) return true;                                   // there is no scene that a card could cover

  // While a chance card is open, the active scene is that of the card.
  const Engine::Scene& sceneOfPlace = *place->RootObject().Scene();
  const bool isCardOpen = &sceneOfPlace.InWorld().ActiveScene() != &sceneOfPlace;
  return !isCardOpen;
}

void TrophyRoadPopupSceneRoot::DeclareFields(Framework::Fields<TrophyRoadPopupSceneRoot> fields) {
  using Self = TrophyRoadPopupSceneRoot;
  MembersAfter<SceneRoot, &Self::CameraTransform, &Self::GraphicsRoot, &Self::Character, &Self::AppearAnimation>()(
      fields);
}

void TrophyRoadPopupSceneRoot::Activate(const SceneStage& stage) {
  // The camera shows only this layer now, and not the scene behind this one, which stays loaded.
  const std::string& visibleLayer = CameraSettings->LayerMaskCamera.at(0);
  DataBinding::SetLayerRecursive(*GraphicsRoot, Engine::LayerNumber(visibleLayer));
  SceneRoot::Activate(stage);  // applies the CameraSettings
  if (Engine::Camera* const camera = Engine::Camera::Main()) {
    camera->Owner().SetPosition(CameraTransform->Position());
    camera->Owner().SetRotation(CameraTransform->Rotation());
  }

  // These layers are parts of the screen, and have nothing to do with the camera's. RestoreHud shows their HUD again.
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

// Until the scene is loaded, the player sees a blurred picture of the board, for example.
Awaiter<> TrophyRoadPopupEntryService::Enter() {
  // The place where the player is, such as the board, becomes the blurred background. Only Exit sets this to null
  // again. So if Exit is called during one of the waits below, IsActive tells.
  _background = _states.State();

  // Chance cards use the same settings.
  if (!BlurSettingsData) {
    BlurSettingsData = co_await ViewDescriptionManager::GetViewDescription<BlurSettingsViewDescription>(
        BlurSettingsIds::CHANCE_CARD_BLUR_SETTINGS_ID);
  }
  if (!IsActive()) co_return;

  const bool isBlurred = co_await DemandBlur();  // false if Exit was called meanwhile
  if (isBlurred) co_await _scene.Load();
  const bool isSceneShown = IsActive() && Root();  // Root is null if the scene couldn't be opened
  if (isSceneShown) HideScreensBehindCharacter();  // otherwise, they would cover the character
}

void TrophyRoadPopupEntryService::HideScreensBehindCharacter() {
  const ISceneRoot* const background = RootOf(*_background);
  if (!background) return;
  background->RootObject().ForTree([this](Engine::Object& object) {
    auto* const canvas = object.Find<Engine::Canvas>();
    const bool isShown = canvas && canvas->IsEnabled();
    if (!isShown) return;
    const bool isScreen = canvas->Mode != Engine::RenderMode::WorldSpace;  // otherwise, it is a label within the world
    if (!isScreen) return;
    canvas->SetEnabled(false);
    _hiddenScreens.emplace_back(canvas);
  });
}

// Closes the scene in which the character wears a new set of clothes, and undoes everything else that Enter has done.
void TrophyRoadPopupEntryService::Exit() {
  // This is where the player is, such as the board. From now on, IsActive returns false.
  const IState* const background = std::exchange(_background, nullptr);
  if (!background) return;  // Enter wasn't called

  for (const Ref<Engine::Canvas>& canvas : std::exchange(_hiddenScreens, {})) {
    if (canvas) canvas->SetEnabled(true);
  }

  if (Root()) {
    Root()->Deactivate();
    ReturnCamera(*background);
  }
  Forget(_scene.Unload());
  WithdrawBlur();
}

// Lets the camera show the scene behind the popup again, such as the board.
void TrophyRoadPopupEntryService::ReturnCamera(const IState& background) {
  // The camera shows the active scene. If the player has drawn a chance card meanwhile, this is the card's scene
  // instead of the popup's own one, and the camera stays there.
  const Engine::Scene* const ownScene = Root()->Owner().Scene();
  Engine::World& world = ownScene->InWorld();
  const bool hasCamera = &world.ActiveScene() == ownScene;
  if (!hasCamera) return;

  ISceneRoot* const sceneBehind = RootOf(background);
  if (!sceneBehind) return;  // it isn't loaded any more
  sceneBehind->Activate(_stage);
  world.SetActiveScene(*sceneBehind->RootObject().Scene());
}

}  // namespace Zendrik::Game
