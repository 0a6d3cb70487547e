#pragma once

#include "Engine/Figures/Figure.h"
#include "Orvane.Local.Shared/Customization/BodyParts.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

using Shared::BodyPartType;
using Shared::GenderType;

// What one part of a character's body is made of.
struct CharacterBodyPartResourcesAsset : DataAsset {
  GenderType Gender = GenderType::Male;
  BodyPartType Part = BodyPartType::Head;
  Ref<Engine::FigureMesh> PartMesh;  // painted "_SkinColor" and "_HaircutColor" where the player chooses; may be absent
  Ref<Engine::Texture> TextureDiffuse, TextureMask;
  bool DisableHaircut = false, DisableBeard = false;  // while it is worn

  using Self = CharacterBodyPartResourcesAsset;
  static constexpr Members<&Self::Gender, &Self::Part, &Self::PartMesh, &Self::TextureDiffuse, &Self::TextureMask,
                           &Self::DisableHaircut, &Self::DisableBeard>
      DeclareFields{};
};

struct BodyPartResourcesData {
  GenderType Gender = GenderType::Male;
  Ref<CharacterBodyPartResourcesAsset> Asset;

  static constexpr Members<&BodyPartResourcesData::Gender, &BodyPartResourcesData::Asset> DeclareFields;
};

// As a new look has them: nothing for either gender.
inline std::vector<BodyPartResourcesData> NoBodyParts() {
  return {{GenderType::Male, {}}, {GenderType::Female, {}}};
}

}  // namespace Zendrik::Game
