/*
 * Makes the character face the camera when its scene is entered, and lets the player turn it by
 * dragging sideways.
 */
#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterCustomizationRoot.h"

#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<CharacterCustomizationRoot, RotateCharacterByDrag> classes;
}  // namespace

void CharacterCustomizationRoot::DeclareFields(Framework::Fields<CharacterCustomizationRoot> fields) {
  using Self = CharacterCustomizationRoot;
  Framework::MembersAfter<SceneRoot, &Self::CameraSystem, &Self::Character>()(fields);
}

void CharacterCustomizationRoot::Activate(const SceneStage& stage) {
  SceneRoot::Activate(stage);
  Character->PlayerCharacterTransform->SetRotation({});  // the character looks at the camera
}

void RotateCharacterByDrag::OnDrag(Engine::PointerEvent& event) {
  constexpr float degreesPerUnit = -0.5f;
  // Vertical movement is ignored. A drag of 100 units along X gives 100 * -0.5 = -50 degrees
  // around the vertical axis.
  const auto turn = Engine::Rotation::FromEuler({0, degreesPerUnit * event.Delta.X, 0});
  // The turn is added to the present rotation, so successive drag events add up.
  Turned->SetRotation(Turned->Rotation() * turn);
}

}  // namespace Zendrik::Game
