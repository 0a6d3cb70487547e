#include "Orvane.Local.Shared/Customization/CustomizationRequirements.h"

#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult IsMaleRequirement::Check(IUser& user) const {
  if (user.Customization().SelectedGender.Value() == &GenderDescription::Enum().Male) return {};
  return CheckLeft::Instance();
}

RequirementResult SkinExistRequirement::Check(IUser& user) const {
  if (IsBackpack ? user.Metadata().BackpackSkins.Contains(SkinId) : user.Metadata().Skins.Contains(SkinId)) return {};
  return CheckLeft::Instance();
}

void SkinExistRequirement::DeclareFields(Fields<SkinExistRequirement> fields) {
  fields("skin_id", &SkinExistRequirement::SkinId);
  fields("is_backpack", &SkinExistRequirement::IsBackpack, false);
}

RequirementResult SkinIsNotEmptyRequirement::Check(IUser& user) const {
  const CharacterCustomizeData& look = user.Customization();
  if (IsBackpack ? look.SelectedBackpackSkin.IsEmpty() : look.SelectedSkin.IsEmpty()) return CheckLeft::Instance();
  return {};
}

void SkinIsNotEmptyRequirement::DeclareFields(Fields<SkinIsNotEmptyRequirement> fields) {
  fields("is_backpack", &SkinIsNotEmptyRequirement::IsBackpack, false);
}

}  // namespace Zendrik::Shared
