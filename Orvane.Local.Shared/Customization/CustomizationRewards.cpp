#include "Orvane.Local.Shared/Customization/CustomizationRewards.h"

#include <memory>
#include <string_view>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

// A skin is a kind of costume. Each names an action, which has a price and a reward for taking it off.
template <class Skin>
void TakeOff(IUser& user, SkinData<Skin>& worn) {
  const Skin* const skin = worn.Description.Value();
  if (!skin || worn.IsComingOff) return;  // the action may take off the same skin, but is made only once

  // ActionDescription::Make isn't used here, because the client would then send this action to the server. But the
  // server runs this function too, so the player would pay twice.
  const ActionDescription& action = user.Metadata().Actions.Get(skin->UnEquipSkinActionId);
  const bool isAllowed = action.Check(user).IsRight();
  if (isAllowed) {
    const struct Mark {
      bool& IsSet;
      ~Mark() { IsSet = false; }
    } mark{worn.IsComingOff = true};
    action.Price->Pay(user);
    action.Reward->Award(user);
  }
  worn.Description.SetValue(nullptr);  // even if the action isn't allowed: it only adds a price and a reward
}

}  // namespace

void EquipSkin(IUser& user, std::string_view skinId) {
  user.Customization().SelectedSkin.Description.SetValue(&user.Metadata().Skins.Get(skinId));
}

void EquipBackpackSkin(IUser& user, std::string_view skinId) {
  user.Customization().SelectedBackpackSkin.Description.SetValue(&user.Metadata().BackpackSkins.Get(skinId));
}

void UnEquipSkin(IUser& user) {
  TakeOff(user, user.Customization().SelectedSkin);
}

void UnEquipBackpackSkin(IUser& user) {
  TakeOff(user, user.Customization().SelectedBackpackSkin);
}

AwardResult EquipSkinReward::Award(IUser& user) const {
  if (IsBackpack) {
    if (!user.Customization().SelectedBackpackSkin.IsEmpty()) UnEquipBackpackSkin(user);
    EquipBackpackSkin(user, SkinId);
  } else {
    if (!user.Customization().SelectedSkin.IsEmpty()) UnEquipSkin(user);
    EquipSkin(user, SkinId);
  }
  return Result::Instance();
}

void EquipSkinReward::DeclareFields(Fields<EquipSkinReward> fields) {
  fields("skin_id", &EquipSkinReward::SkinId);
  fields("is_backpack", &EquipSkinReward::IsBackpack, false);
}

AwardResult UnEquipSkinReward::Award(IUser& user) const {
  if (IsBackpack) {
    UnEquipBackpackSkin(user);
  } else {
    UnEquipSkin(user);
  }
  return Result::Instance();
}

void UnEquipSkinReward::DeclareFields(Fields<UnEquipSkinReward> fields) {
  fields("is_backpack", &UnEquipSkinReward::IsBackpack, false);
}

AwardResult ChangeGenderReward::Award(IUser& user) const {
  const Genders& genders = GenderDescription::Enum();
  auto& selected = user.Customization().SelectedGender;
  const GenderDescription& current = selected.Value() ? *selected.Value() : genders.Male;
  const GenderDescription& next = genders[(current.Index() + 1) % genders.Count()];
  selected.SetValue(&next);
  return std::make_unique<Result>(next);
}

AwardResult ChangeSkinColorReward::Award(IUser& user) const {
  user.Customization().SkinColorIndex.SetValue(Color);
  return std::make_unique<Result>(Color);
}

void ChangeSkinColorReward::DeclareFields(Fields<ChangeSkinColorReward> fields) {
  fields("skin_color", &ChangeSkinColorReward::Color, 0);
}

AwardResult ChangeHairColorReward::Award(IUser& user) const {
  user.Customization().HairColorIndex.SetValue(Color);
  return std::make_unique<Result>(Color);
}

void ChangeHairColorReward::DeclareFields(Fields<ChangeHairColorReward> fields) {
  fields("color", &ChangeHairColorReward::Color, 0);
}

AwardResult ChangeHairStyleReward::Award(IUser& user) const {
  user.Customization().SetHairStyleIndex(StyleIndex);
  return std::make_unique<Result>(StyleIndex);
}

void ChangeHairStyleReward::DeclareFields(Fields<ChangeHairStyleReward> fields) {
  fields("style", &ChangeHairStyleReward::StyleIndex, 0);
}

AwardResult ChangeBeardStyleReward::Award(IUser& user) const {
  user.Customization().SetBeardStyleIndex(StyleIndex);
  return std::make_unique<Result>(StyleIndex);
}

void ChangeBeardStyleReward::DeclareFields(Fields<ChangeBeardStyleReward> fields) {
  fields("style", &ChangeBeardStyleReward::StyleIndex, 0);
}

}  // namespace Zendrik::Shared
