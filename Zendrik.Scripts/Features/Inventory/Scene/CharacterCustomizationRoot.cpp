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
  Character->PlayerCharacterTransform->SetRotation({});
}

void RotateCharacterByDrag::OnDrag(Engine::PointerEvent& event) {
  Turned->SetRotation(Turned->Rotation() * Engine::Rotation::FromEuler({0, -0.5f * event.Delta.X, 0}));
}

}  // namespace Zendrik::Game
