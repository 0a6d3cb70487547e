#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

struct SkinDescription : Description {
  using Description::Description;

  std::string EquipSkinActionId;
  std::string UnEquipSkinActionId;
  std::int32_t PreferGenderIndex = 0;  // -1 for none

  // The character's gender while the skin is worn, whichever the player has chosen; or null.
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
