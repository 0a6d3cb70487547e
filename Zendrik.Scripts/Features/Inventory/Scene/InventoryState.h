#pragma once

#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterCustomizationRoot.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace DataBinding {
class TweenAnimation;
}

// The inventory as a state of the game. Its scene is loaded each time that the player enters it, and removed when they
// leave.
namespace Zendrik::Game {

class ChangeEffectCharacterParts;
struct ClientData;
struct InventoryExplosionControllerMono;
struct InventoryUIViewComponent;
struct NewSetScreenUIComponent;
class SceneManager;

// Contains the inventory's screen, and can turn the character.
class InventorySceneRoot : public CharacterCustomizationRoot {
 public:
  Engine::Ref<InventoryUIViewComponent> InventoryScreen;
  Engine::Ref<NewSetScreenUIComponent> NewSetScreen;
  Engine::Ref<ChangeEffectCharacterParts> CharacterEffects;
  Engine::Ref<DataBinding::TweenAnimation> ArrowsAnimation;
  Engine::Ref<InventoryExplosionControllerMono> StompExplosion;
  Engine::Ref<Engine::Object> CharacterDrag;  // while it is active, the player can turn the character with a finger
  float OutfitChangeDelay = 0.25f;   // when the character stomps, they wear the new set after this many seconds
  float DurationPerDegree = 0.002f;  // how many seconds the character needs to turn by a degree
  SequenceScenario Animations, CardsAnimation;

  // Begins to turn the character to the camera. If they are still turning somewhere else, they turn to the camera
  // instead.
  void RotateToFace() { TurnTo(0); }
  // The player can then see what is on the character's back.
  void RotateToBack() { TurnTo(180); }
  bool IsRotating() const { return _turnLeft > 0; }

  void Activate(const SceneStage& stage) override;
  void Update() override;

  static void DeclareFields(Framework::Fields<InventorySceneRoot> fields);

 private:
  void TurnTo(float degrees);

  float _turnFrom = 0, _turnTo = 0;  // degrees
  float _turnSeconds = 0, _turnLeft = 0;
};

// Loads the scene, with the character as the player has dressed them.
class InventorySceneLoader : public IStateSceneLoader<InventorySceneRoot> {
 public:
  InventorySceneLoader(SceneManager& scenes, ClientData& clientData) : _scenes(scenes), _clientData(clientData) {}

  Awaiter<InventorySceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

 private:
  SceneManager& _scenes;
  ClientData& _clientData;
};

struct InventorySceneProvider : SceneProvider<InventorySceneLoader, InventorySceneRoot> {
  explicit InventorySceneProvider(InventorySceneLoader& loader) : SceneProvider(loader) {}
};

}  // namespace Zendrik::Game
