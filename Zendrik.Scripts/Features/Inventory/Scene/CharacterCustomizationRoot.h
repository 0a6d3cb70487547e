#pragma once

#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/World/Cameras/CharacterCamera.h"

namespace Zendrik::Game {

struct PlayerCharacterCustomizationMono;

// The root of a scene that shows only the player's character. Whenever the scene is entered, the character looks at the
// camera.
class CharacterCustomizationRoot : public SceneRoot {
 public:
  Engine::Ref<CharacterCustomizationCameraMonoSystem> CameraSystem;
  Engine::Ref<PlayerCharacterCustomizationMono> Character;

  void Activate(const SceneStage& stage) override;

  static void DeclareFields(Framework::Fields<CharacterCustomizationRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return CameraSystem.Get(); }
};

struct RotateCharacterByDrag : Engine::Component, Engine::IDragHandler {
  Engine::Ref<Engine::Object> Turned;

  void OnDrag(Engine::PointerEvent& event) override;

  static constexpr Framework::Members<&RotateCharacterByDrag::Turned> DeclareFields{};
};

}  // namespace Zendrik::Game
