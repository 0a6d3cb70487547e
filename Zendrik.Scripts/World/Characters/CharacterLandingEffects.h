#pragma once

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// An effect that follows one bone of the character.
struct CharacterBoneEffects {
  std::string HumanBodyBoneType;  // the bone's name
  Ref<Engine::Object> EffectsObject;

  using Self = CharacterBoneEffects;
  static constexpr Members<&Self::HumanBodyBoneType, &Self::EffectsObject> DeclareFields{};
};

// The effects that an area of the board adds to the character, such as sand at its feet.
struct CharacterLandingEffects : DataAsset {
  std::vector<CharacterBoneEffects> CharacterEffectsPairs;

  static constexpr Members<&CharacterLandingEffects::CharacterEffectsPairs> DeclareFields{};
};

}  // namespace Zendrik::Game
