#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"

#include <algorithm>
#include <cmath>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Features/Inventory/NewSet/NewSetScreen.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterEffects.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryUIView.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

void InventorySceneRoot::DeclareFields(Framework::Fields<InventorySceneRoot> fields) {
  using Self = InventorySceneRoot;
  Framework::MembersAfter<CharacterCustomizationRoot, &Self::InventoryScreen, &Self::NewSetScreen,
                          &Self::CharacterEffects, &Self::ArrowsAnimation, &Self::StompExplosion, &Self::CharacterDrag,
                          &Self::OutfitChangeDelay, &Self::DurationPerDegree>()(fields);
}

void InventorySceneRoot::Activate(const SceneStage& stage) {
  CharacterCustomizationRoot::Activate(stage);
  Character->SetWeaponEnabled(/*isEnabled=*/true, /*isInventory=*/true);  // the character shows the weapon
}

// At 0 degrees, the character looks at the camera, and at 180 away from it. Update does the rest.
void InventorySceneRoot::TurnTo(float degrees) {
  // The present angle may be negative. Count it from 0 to 360, as `degrees` is counted: -90 becomes 270. The character
  // always turns through the angles in between, so the way from 270 to 0 leads over 180.
  const float angle = Character->PlayerCharacterTransform->Rotation().ToEuler().Y;
  _turnFrom = std::fmod(angle + 360, 360.0f);
  _turnTo = degrees;
  _turnSeconds = DurationPerDegree * std::abs(_turnFrom - _turnTo);
  _turnLeft = _turnSeconds;
}

void InventorySceneRoot::Update() {
  if (!IsRotating()) return;
  _turnLeft = std::max(_turnLeft - Engine::Time::Delta(), 0.0f);
  const float share = Ease(Engine::Easing::Smooth, 1 - _turnLeft / _turnSeconds);
  const float degrees = std::lerp(_turnFrom, _turnTo, share);
  Character->PlayerCharacterTransform->SetRotation(Engine::Rotation::FromEuler({0, degrees, 0}));
}

// If the token is cancelled meanwhile, removes the scene again, and returns null.
Awaiter<InventorySceneRoot*> InventorySceneLoader::Load(CancellationToken token, LoadProgress progress) {
  const SceneContainer scene =
      co_await _scenes.OpenScene(SceneDescriptions::GetInventoryDescription(), /*activateOnLoad=*/true, progress);
  if (!token.IsCancelled()) {
    scene.SceneInstance->Find<InventorySceneRoot>()->Deactivate();  // it stays hidden until the player enters it
    co_await _clientData.InventoryCustomizationBuilder->FullRebuildCharacter();
  }
  if (!token.IsCancelled()) co_return scene.SceneInstance->Find<InventorySceneRoot>();

  co_await _scenes.CloseSceneAsync(scene);
  co_return nullptr;
}

Awaiter<> InventorySceneLoader::Unload() {
  _scenes.CloseSceneByIdAndForget(SceneKeys::Inventory);
  co_return;
}

struct InventorySceneRootController : SceneRootController<InventorySceneProvider> {
  using SceneRootController::SceneRootController;
};

class InventoryState final : public SceneState<InventorySceneProvider> {
 public:
  InventoryState(InventorySceneProvider& scene, InventorySceneRootController& root,
                 ReversSelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Inventory) {}
};

namespace {
const Register<InventorySceneRoot> classes;
const Services<InventorySceneLoader, InventorySceneProvider, InventorySceneRootController, InventoryState> services;
}  // namespace

}  // namespace Zendrik::Game
