/*
 * Works out what a character shows from its stored choices and its worn skin. The gender is
 * derived on each call, and both beard methods depend on it.
 */
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"

#include <cstdint>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"

namespace Zendrik::Shared {

CharacterCustomizeData::CharacterCustomizeData(const Metadata& metadata)
    : SelectedSkin(*this, "selected_skin", metadata.Skins.Enum()),
      SelectedBackpackSkin(*this, "selected_backpack_skin", metadata.BackpackSkins.Enum()) {}

// Only SelectedSkin is asked, since a backpack skin has no preferred gender.
const GenderDescription& CharacterCustomizeData::Gender() const {
  const SkinDescription* skin = SelectedSkin.Description.Value();
  if (skin && skin->PreferGender()) return *skin->PreferGender();
  return SelectedGender.Value() ? *SelectedGender.Value() : GenderDescription::Enum().Male;
}

std::uint8_t CharacterCustomizeData::BeardStyleIndex() const {
  // The stored style is kept: with BeardStyle 5, a female costume gives 0, and taking it off gives
  // 5 again.
  return GetGender() == GenderType::Male ? BeardStyle.Value() : 0;
}

void CharacterCustomizeData::SetBeardStyleIndex(std::uint8_t index) {
  if (GetGender() == GenderType::Male) BeardStyle.SetValue(index);
}

}  // namespace Zendrik::Shared
