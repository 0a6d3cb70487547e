#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

// The looks that players can choose for their character.
namespace Zendrik::Game {

// A haircut or a beard.
struct StyleData {
  AssetReference<CharacterBodyPartResourcesAsset> StyleReference;
  Ref<Engine::Sprite> Icon;

  static constexpr Members<&StyleData::StyleReference, &StyleData::Icon> DeclareFields;
};

// A player's state only holds the index of each choice in these lists. So the lists must be as long as the
// configuration says.
struct CharacterStyleViewDescription : ViewDescription {
  static constexpr std::string_view ViewDescriptionId = "CharacterStyle";

  std::vector<StyleData> BeardStyleData;
  std::vector<StyleData> MaleHairStyleData;
  std::vector<StyleData> FemaleHairStyleData;
  std::vector<Color> SkinColors;
  std::vector<Color> HaircutColors;
  std::vector<Color> SkinColorsUI;  // the colours of the buttons that choose SkinColors
  std::vector<Color> HaircutColorsUI;
  Ref<CharacterBodyPartResourcesAsset> MaleEmptyPartAsset;
  Ref<CharacterBodyPartResourcesAsset> FemaleEmptyPartAsset;
  std::vector<Ref<CharacterBodyPartResourcesAsset>> NakedAssets;

  // Returns the look of a part that shows nothing, such as the back without a backpack.
  CharacterBodyPartResourcesAsset* EmptyPartAsset(GenderType gender) const;
  void OnLoaded() override;

  using Self = CharacterStyleViewDescription;
  static constexpr Members<&Self::BeardStyleData, &Self::MaleHairStyleData, &Self::FemaleHairStyleData,
                           &Self::SkinColors, &Self::HaircutColors, &Self::SkinColorsUI, &Self::HaircutColorsUI,
                           &Self::MaleEmptyPartAsset, &Self::FemaleEmptyPartAsset, &Self::NakedAssets>
      DeclareFields;
};

// A skin: a costume that is worn instead of the clothes from the player's equipment.
struct SkinViewDescription : ViewDescription {
  SpriteReference Icon;
  std::vector<Ref<CharacterBodyPartResourcesAsset>> Customize;  // the parts of the costume, for both genders
  SpriteReference NullIcon;                                     // for when no skin is chosen; nothing shows it
  std::string LocaleId;                                         // the key of its name in the translations

  using Self = SkinViewDescription;
  static constexpr Members<&Self::Icon, &Self::Customize, &Self::NullIcon, &Self::LocaleId> DeclareFields;
};

// A backpack that is worn instead of the one from the player's equipment.
struct BackpackSkinViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string LocaleId;
  std::vector<BodyPartResourcesData> CustomizeAssets = NoBodyParts();

  using Self = BackpackSkinViewDescription;
  static constexpr Members<&Self::Icon, &Self::LocaleId, &Self::CustomizeAssets> DeclareFields;
};

}  // namespace Zendrik::Game
