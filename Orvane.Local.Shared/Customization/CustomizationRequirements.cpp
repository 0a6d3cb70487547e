/*
 * Tests a player's customization state, or the configuration, without changing either. Each Check
 * returns a default result if the requirement is met, and the shared CheckLeft if it isn't.
 */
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
  const Metadata& metadata = user.Metadata();
  // This asks only whether the configuration has the skin, not whether the player wears it. An
  // unknown id gives false here, whereas equipping it through Get would throw.
  const bool exists = IsBackpack ? metadata.BackpackSkins.Contains(SkinId) : metadata.Skins.Contains(SkinId);
  if (exists) return {};
  return CheckLeft::Instance();
}

void SkinExistRequirement::DeclareFields(Fields<SkinExistRequirement> fields) {
  fields("skin_id", &SkinExistRequirement::SkinId);
  fields("is_backpack", &SkinExistRequirement::IsBackpack, false);
}

RequirementResult SkinIsNotEmptyRequirement::Check(IUser& user) const {
  const CharacterCustomizeData& look = user.Customization();
  // The two slots are independent: a worn costume doesn't meet the requirement for a backpack
  // skin.
  const bool isEmpty = IsBackpack ? look.SelectedBackpackSkin.IsEmpty() : look.SelectedSkin.IsEmpty();
  if (isEmpty) return CheckLeft::Instance();
  return {};
}

void SkinIsNotEmptyRequirement::DeclareFields(Fields<SkinIsNotEmptyRequirement> fields) {
  fields("is_backpack", &SkinIsNotEmptyRequirement::IsBackpack, false);
}

}  // namespace Zendrik::Shared
