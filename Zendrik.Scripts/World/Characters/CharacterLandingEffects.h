#pragma once

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

struct CharacterBoneEffects {
  std::string HumanBodyBoneType;  // the bone's name
  Ref<Engine::Object> EffectsObject;

  using Self = CharacterBoneEffects;
  static constexpr Members<&Self::HumanBodyBoneType, &Self::EffectsObject> DeclareFields{};
};

// What an area hangs on the character, such as dust at its feet.
struct CharacterLandingEffects : DataAsset {
  std::vector<CharacterBoneEffects> CharacterEffectsPairs;

  static constexpr Members<&CharacterLandingEffects::CharacterEffectsPairs> DeclareFields{};
};

}  // namespace Zendrik::Game
