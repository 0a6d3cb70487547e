/*
 * Turns what a CharacterCustomization announces into changes of meshes, textures and colours on
 * the bodies in the scene. At its creation, the observer picks a facade by Subject and registers
 * with its CharacterBodyPartBuilder, which at once reports the present look, except for the
 * clothes. Each later call is passed to one of the bodies in Genders, which looks up the renderer
 * of the part and changes it. Clothes go to the body of the gender named in the call, but colours
 * and the visibility of hair and beard go to the body of CurrentGender, so the gender has to be
 * set before them.
 */
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CharacterContainerMono, CharacterCustomizationMono, CharacterCustomizationObserverMono> classes;

}  // namespace

// The value of `part` is the index into CharacterParts. Gives null both for an index past the end
// and for an empty entry, so callers must check the result.
Engine::FigureRenderer* CharacterCustomizationMono::Find(BodyPartType part) const {
  const auto& parts = CharacterContainer->CharacterParts;
  const auto index = static_cast<std::size_t>(part);
  return index < parts.size() ? parts[index].Get() : nullptr;
}

void CharacterCustomizationMono::BodyPartChanged(BodyPartType part,
                                                 const CharacterBodyPartResourcesAsset* asset) const {
  Engine::FigureRenderer* const renderer = Find(part);
  if (!renderer) return;  // this body doesn't have such a part
  renderer->SharedMesh = asset ? asset->PartMesh : nullptr;
  // Without a mesh nothing is drawn, and the old textures can stay. Past this line `asset` can't
  // be null, because the mesh came from it.
  if (!renderer->SharedMesh) return;
  renderer->SetEnabled(true);  // a haircut, for example, may have been hidden by a hat
  renderer->OwnMaterial().SetTexture(ShaderConstants::BaseMap, asset->TextureDiffuse.Get());
  renderer->OwnMaterial().SetTexture(ShaderConstants::MaskMap, asset->TextureMask.Get());
}

// Leaves the mesh and the textures alone, so a part that is enabled again looks as it did before.
void CharacterCustomizationMono::Enable(BodyPartType part, bool isEnabled) const {
  if (Engine::FigureRenderer* const renderer = Find(part)) renderer->SetEnabled(isEnabled);
}

void CharacterCustomizationMono::Paint(std::initializer_list<BodyPartType> parts, int property,
                                       const Color& color) const {
  for (const BodyPartType part : parts) {
    if (Engine::FigureRenderer* const renderer = Find(part)) renderer->OwnMaterial().SetColor(property, color);
  }
}

void CharacterCustomizationMono::HairColorChanged(const Color& color) const {
  using enum BodyPartType;
  Paint({Haircut, Head, Mask, Beard}, ShaderConstants::HaircutColor, color);
}

// The face belongs to the torso.
void CharacterCustomizationMono::SkinColorChanged(const Color& color) const {
  using enum BodyPartType;
  Paint({Torso, Legs, Feet}, ShaderConstants::SkinColor, color);
}

void CharacterCustomizationObserverMono::OnCreated() {
  const GameManager* const game = GameManager::Instance();
  if (game && game->ClientData) Init(*game->ClientData);
}

// `facade` calls this component whenever the clothes, the colours or the weapon change.
void CharacterCustomizationObserverMono::Init(const ClientData& clientData) {
  CharacterCustomizeBuilderFacade* const facade = GetBuilderFacade(clientData);
  if (!facade) return;  // the player hasn't been loaded yet
  // Set the gender first, because AddObserver tells this component at once which gender it has to show.
  facade->TrySetGender();
  facade->CharacterBodyPartBuilder.AddObserver(*this);
  // AddObserver has left out the clothes. They arrive through OnBodyPartChanged as they are
  // loaded, which may be after Init has returned.
  if (UpdateEquipOnStartup) Forget(facade->CharacterEquipBuilder.UpdateAllEquipCustomize());
}

CharacterCustomizeBuilderFacade* CharacterCustomizationObserverMono::GetBuilderFacade(const ClientData& data) const {
  switch (Subject) {
    case CharacterCustomizationSubject::Self:
      return data.SelfCustomizationBuilder;
    case CharacterCustomizationSubject::Enemy:
      return data.EnemyCustomizationBuilder;
    case CharacterCustomizationSubject::Inventory:
      return data.InventoryCustomizationBuilder;
    case CharacterCustomizationSubject::Trophy:
      return data.TrophyCustomizationBuilder;
  }
  // Only reached if Subject holds a number outside the enum, such as 4.
  throw Framework::ArgumentRangeError("_subject");
}

CharacterCustomizationMono& CharacterCustomizationObserverMono::Model(GenderType gender) const {
  const auto index = static_cast<std::size_t>(gender);
  if (index >= Genders.size()) throw Framework::IndexError();
  return *Genders[index];
}

void CharacterCustomizationObserverMono::OnGenderChanged(GenderType gender) {
  // AddObserver reports the gender even if it is the one already shown. Then neither the bodies
  // nor the listeners are touched.
  if (gender == CurrentGender) return;
  // This has to come before CurrentGender changes, otherwise the old body would stay visible.
  Model(CurrentGender).Owner().SetActive(false);
  CurrentGender = gender;
  Model(gender).Owner().SetActive(true);
  GenderChanged.Raise();
}

// `asset` is what the character puts on, such as a jacket.
void CharacterCustomizationObserverMono::OnBodyPartChanged(GenderType gender, BodyPartType part,
                                                           CharacterBodyPartResourcesAsset* asset) {
  const CharacterCustomizationMono& body = Model(gender);
  const bool hasEffect = ChangePartEffect && ChangePartEffect->IsReadyChangeAnimation();
  if (hasEffect) {
    ChangeWithEffect(body, part, asset);
  } else {
    body.BodyPartChanged(part, asset);
  }
}

// Overlapping effects don't add up: with 0.5 seconds left, a new effect of 0.8 gives 0.8, and not
// 1.3.
void CharacterCustomizationObserverMono::ChangeWithEffect(const CharacterCustomizationMono& body, BodyPartType part,
                                                          const CharacterBodyPartResourcesAsset* asset) {
  // Until this time is over, IsAnimationPlaying returns true.
  _remainingAnimationTime = std::max(_remainingAnimationTime, ChangePartEffect->AnimationDuration());

  // Must come before BodyPartChanged, while the renderer still has the old mesh and textures.
  ChangePartEffect->PrepareChangePart(*body.CharacterContainer, part);
  body.BodyPartChanged(part, asset);             // puts the new part on
  PartChanged.Raise(part, /*isAnimated=*/true);  // makes the character look at what it has put on
  ChangePartEffect->AfterChangePart();
}

void CharacterCustomizationObserverMono::Update() {
  // The last step may go below zero, for example from 0.01 to -0.01, and then the countdown stops.
  if (IsAnimationPlaying()) _remainingAnimationTime -= Engine::Time::Delta();
}

}  // namespace Zendrik::Game
