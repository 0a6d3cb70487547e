#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardsSceneRoot.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Graphics/UiExtension.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"

namespace Zendrik::Game {

void ChanceCardsSceneRoot::SetCardBack(Engine::Sprite* sprite) const {
  for (auto* card : Owner().FindAllInChildren<ChanceCard3DViewComponent>(Engine::Search::All)) {
    card->BackPicture->SetSprite(sprite);
  }
}

// Puts the camera in front of the cards, hides the buttons of the board, and shows the cards.
void ChanceCardsSceneRoot::Activate(const SceneStage& stage) {
  // The board's camera system has moved the camera until now. Detach the camera from it.
  if (stage.CameraObject) {
    stage.CameraObject->AttachSystem(nullptr);
    stage.CameraObject->SetSettings(*CameraSettings);
  }

  // Then put the camera in front of the cards.
  Engine::Camera* const camera = Engine::Camera::Main();
  if (camera) {
    camera->Owner().SetPosition(CameraTransform->Position());
    camera->Owner().SetRotation(CameraTransform->Rotation());
  }

  // Hide the buttons of the board. RestoreHud shows them again.
  _layersWithoutHud = ScreenContext::Current().Layers();
  _layersWithoutHud->SetHudShown(false);

  // While a chance card is open, the camera only sees the objects on this layer.
  DataBinding::SetLayerRecursive(*GraphicsRoot, Engine::LayerNumber(Layer));
  GraphicsRoot->SetActive(true);
}

void ChanceCardsSceneRoot::Deactivate() {
  RestoreHud();
  GraphicsRoot->SetActive(false);
}

// Shows the buttons of the board again, if this scene has hidden them.
void ChanceCardsSceneRoot::RestoreHud() {
  const auto layers = std::exchange(_layersWithoutHud, nullptr);
  if (layers) layers->SetHudShown(true);
}

// Loads the picture for the backs of all cards, and shows it on them.
class ChanceCardBackMaterialController : public IAsyncStartable {
 public:
  explicit ChanceCardBackMaterialController(CardChanceSceneProvider& scene) : _scene(scene) {}

  // Loads the picture for the backs of the cards, and puts it on them.
  Awaiter<> StartAsync(CancellationToken token) override {
    using Look = ChanceCardSharedViewDescription;
    const Ref<Look> shared = co_await ViewDescriptionManager::RequireViewDescription<Look>(Look::ID);
    const SpriteReference picture = shared->CardBack;
    ViewDescriptionManager::Release(shared);
    Engine::Sprite* const back = co_await _sprites.LoadAssetAsync(picture);

    // This service starts while its scene is still being loaded, so wait for the scene.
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
