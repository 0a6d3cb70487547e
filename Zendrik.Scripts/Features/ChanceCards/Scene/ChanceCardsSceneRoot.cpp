/*
 * Hands the camera and the screen over to the chance cards, and gives the buttons back afterwards.
 * Activate takes the camera from the board, hides the buttons and then shows the cards. Deactivate
 * undoes only the last two, so the board has to take its camera back itself. Separately, a service
 * that starts with the scene loads the picture for the backs of the cards and hands it to the
 * scene root.
 */
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardsSceneRoot.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Graphics/UiExtension.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"

namespace Zendrik::Game {

void ChanceCardsSceneRoot::SetCardBack(Engine::Sprite* sprite) const {
  // The search runs once per call, so a card added later keeps the back it came with.
  for (auto* card : Owner().FindAllInChildren<ChanceCard3DViewComponent>(Engine::Search::All)) {
    card->BackPicture->SetSprite(sprite);
  }
}

void ChanceCardsSceneRoot::Activate(const SceneStage& stage) {
  // The board's camera system has moved the camera until now.
  if (stage.CameraObject) {
    // Detached first, so that the board's system doesn't move the camera away from the position
    // set below.
    stage.CameraObject->AttachSystem(nullptr);
    stage.CameraObject->SetSettings(*CameraSettings);
  }

  Engine::Camera* const camera = Engine::Camera::Main();
  if (camera) {
    camera->Owner().SetPosition(CameraTransform->Position());
    camera->Owner().SetRotation(CameraTransform->Rotation());
  }

  // Kept in a field so that RestoreHud shows the buttons on the same object that hid them, even if
  // the current screen has changed by then.
  _layersWithoutHud = ScreenContext::Current().Layers();
  _layersWithoutHud->SetHudShown(false);  // hides the board's buttons until RestoreHud

  // While a chance card is open, the camera only sees the objects on this layer.
  DataBinding::SetLayerRecursive(*GraphicsRoot, Engine::LayerNumber(Layer));
  GraphicsRoot->SetActive(true);
}

void ChanceCardsSceneRoot::Deactivate() {
  RestoreHud();
  GraphicsRoot->SetActive(false);
}

void ChanceCardsSceneRoot::RestoreHud() {
  // Emptying the field makes a second call harmless: OnDestroyed comes here too, after Deactivate
  // or without it when the scene is unloaded early.
  const auto layers = std::exchange(_layersWithoutHud, nullptr);
  if (layers) layers->SetHudShown(true);
}

class ChanceCardBackMaterialController : public IAsyncStartable {
 public:
  explicit ChanceCardBackMaterialController(CardChanceSceneProvider& scene) : _scene(scene) {}

  Awaiter<> StartAsync(CancellationToken token) override {
    using Look = ChanceCardSharedViewDescription;
    const Ref<Look> shared = co_await ViewDescriptionManager::GetViewDescription<Look>(Look::ID);
    const SpriteReference picture = shared->CardBack;
    // The reference to the picture has been copied by now, so the description is no longer needed.
    ViewDescriptionManager::Release(shared);
    Engine::Sprite* const back = co_await _sprites.LoadAssetAsync(picture);

    // This service starts while its scene is still being loaded.
    while (!_scene.Root()) co_await Engine::NextFrame(token);
    _scene.Root()->SetCardBack(back);
  }

 private:
  CardChanceSceneProvider& _scene;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

namespace {

const Register<ChanceCardsSceneRoot> classes;
const Services<CardChanceSceneLoader, CardChanceSceneProvider, ChanceCardBackMaterialController> services;

}  // namespace
}  // namespace Zendrik::Game
