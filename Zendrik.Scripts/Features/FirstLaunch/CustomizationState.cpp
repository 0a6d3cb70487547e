// The game state in which a new player chooses how their character looks. Its scene shows the character. When the state
// is left, the scene is closed.

#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterCustomizationRoot.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

// Opens the scene, gets its character ready out of sight and hands over the root, which belongs to
// the scene. Load returns only a pointer to that root, so it must close the scene itself when it
// gives up.
class CharacterCustomizationLoader : public IStateSceneLoader<CharacterCustomizationRoot> {
 public:
  CharacterCustomizationLoader(SceneManager& scenes, ClientData& clientData)
      : _scenes(scenes), _clientData(clientData) {}

  // Returns null if this is cancelled.
  Awaiter<CharacterCustomizationRoot*> Load(CancellationToken token, LoadProgress progress) override {
    const SceneContainer scene = co_await _scenes.OpenScene(SceneDescriptions::GetCharacterCustomizationDescription(),
                                                            /*activateOnLoad=*/true, progress);
    // The token may be cancelled while the coroutine is suspended, so it is checked after both
    // waits. Returning null without closing the scene would leave it open, as the caller gets
    // nothing to close it with.
    if (token.IsCancelled()) co_return co_await CloseUnneeded(_scenes, scene);

    // The scene is shown when the game enters the CharacterCustomizationState.
    scene.SceneInstance->Find<CharacterCustomizationRoot>()->Deactivate();
    // Done before the root is returned, so that the character is rebuilt by the time the state can
    // show it.
    co_await _clientData.SelfCustomizationBuilder->FullRebuildCharacter();
    if (token.IsCancelled()) co_return co_await CloseUnneeded(_scenes, scene);
    co_return scene.SceneInstance->Find<CharacterCustomizationRoot>();
  }

  Awaiter<> Unload() override {
    // Closes by key, since Load keeps no container, and doesn't wait until the scene is gone.
    _scenes.CloseSceneByIdAndForget(SceneKeys::CharacterCustomization);
    co_return;
  }

 private:
  // Takes the container by value, so the coroutine keeps its own copy while it is suspended.
  static Awaiter<CharacterCustomizationRoot*> CloseUnneeded(SceneManager& scenes, SceneContainer scene) {
    co_await scenes.CloseSceneAsync(scene);
    co_return nullptr;
  }

  SceneManager& _scenes;
  ClientData& _clientData;
};

struct CharacterCustomizationSceneProvider : SceneProvider<CharacterCustomizationLoader, CharacterCustomizationRoot> {
  explicit CharacterCustomizationSceneProvider(CharacterCustomizationLoader& loader) : SceneProvider(loader) {}
};

struct CharacterCustomizationSceneRootController : SceneRootController<CharacterCustomizationSceneProvider> {
  using SceneRootController::SceneRootController;

  void OnActivate(CharacterCustomizationRoot& root) override {
    root.Character->SetWeaponEnabled(/*isEnabled=*/false, /*isInventory=*/false);
    root.CameraSystem->SetPosition(CharacterCameraPositionType::Customization);
  }
};

class CharacterCustomizationState final : public SceneState<CharacterCustomizationSceneProvider> {
 public:
  CharacterCustomizationState(CharacterCustomizationSceneProvider& scene,
                              CharacterCustomizationSceneRootController& root, SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::CharacterCustomization, true) {}

 private:
  // The base class handles the exit first, while the scene is still open, and only then does the
  // closing begin. OnExit isn't a coroutine and can't wait, so Unload is left to run by itself.
  void OnExit(IState& next) override {
    SceneState::OnExit(next);
    Forget(SceneProvider().Unload());
  }
};

namespace {
const Services<CharacterCustomizationLoader, CharacterCustomizationSceneProvider,
               CharacterCustomizationSceneRootController, CharacterCustomizationState>
    services;
}  // namespace

}  // namespace Zendrik::Game
