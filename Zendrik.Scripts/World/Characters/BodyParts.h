#pragma once

#include "Orvane.Local.Shared/Users/GenderType.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

using Shared::GenderType;

// What one part of a character's body is made of.
struct CharacterBodyPartResourcesAsset : DataAsset {};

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
