#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// A skin is a costume. While the character wears one, its equipment can't be seen. The configuration has no skins yet.
struct SkinDescription : Description {
  using Description::Description;

  std::string EquipSkinActionId;
  std::string UnEquipSkinActionId;
  std::int32_t PreferGenderIndex = 0;  // the position in GenderDescription::Enum(), or -1 if any gender will do

  // Returns the gender that the character has while it wears this skin, or null if the player may choose it.
  const GenderDescription* PreferGender() const { return GenderDescription::Enum().TryFromIndex(PreferGenderIndex); }

  static void DeclareFields(Fields<SkinDescription> fields);
};

struct BackpackSkinDescription : Description {
  using Description::Description;

  std::string EquipSkinActionId;
  std::string UnEquipSkinActionId;

  static void DeclareFields(Fields<BackpackSkinDescription> fields);
};

}  // namespace Zendrik::Shared
