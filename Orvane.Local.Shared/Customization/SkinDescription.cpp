/*
 * Maps the fields of both kinds of skin to their names in the configuration.
 */
#include "Orvane.Local.Shared/Customization/SkinDescription.h"

namespace Zendrik::Shared {

void SkinDescription::DeclareFields(Fields<SkinDescription> fields) {
  fields("equip_skin_action_id", &SkinDescription::EquipSkinActionId);
  fields("un_equip_skin_action_id", &SkinDescription::UnEquipSkinActionId);
  // Position 0 is Male, so a skin without this field makes its wearer male. Only an explicit -1
  // leaves the choice free.
  fields("prefer_gender_index", &SkinDescription::PreferGenderIndex, 0);
}

void BackpackSkinDescription::DeclareFields(Fields<BackpackSkinDescription> fields) {
  fields("equip_skin_action_id", &BackpackSkinDescription::EquipSkinActionId);
  fields("un_equip_skin_action_id", &BackpackSkinDescription::UnEquipSkinActionId);
}

}  // namespace Zendrik::Shared
