#pragma once

#include "Engine/Figures/Figure.h"
#include "Orvane.Local.Shared/Customization/BodyParts.h"
#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

using Shared::BodyPartType;
using Shared::GenderType;

// The look of one part of a character, such as a jacket or a beard.
struct CharacterBodyPartResourcesAsset : DataAsset {
  GenderType Gender = GenderType::Male;
  BodyPartType Part = BodyPartType::Head;
  // Null if there is nothing to see. Places with the colour "_SkinColor" or "_HaircutColor" get the colour that the
  // player has chosen for skin or hair.
  Ref<Engine::FigureMesh> PartMesh;
  Ref<Engine::Texture> TextureDiffuse, TextureMask;
  bool DisableHaircut = false, DisableBeard = false;  // true if this part covers the hair, or the beard

  using Self = CharacterBodyPartResourcesAsset;
  static constexpr Members<&Self::Gender, &Self::Part, &Self::PartMesh, &Self::TextureDiffuse, &Self::TextureMask,
                           &Self::DisableHaircut, &Self::DisableBeard>
      DeclareFields{};
};

// How an item, such as a jacket, looks on a character of one gender.
struct BodyPartResourcesData {
  GenderType Gender = GenderType::Male;
  Ref<CharacterBodyPartResourcesAsset> Asset;

  static constexpr Members<&BodyPartResourcesData::Gender, &BodyPartResourcesData::Asset> DeclareFields;
};

// Descriptions have this list unless their JSON files set another one.
inline std::vector<BodyPartResourcesData> NoBodyParts() {
  return {{GenderType::Male, {}}, {GenderType::Female, {}}};
}

}  // namespace Zendrik::Game
