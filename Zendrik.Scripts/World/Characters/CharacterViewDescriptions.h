#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

// What players choose for their character.
namespace Zendrik::Game {

struct StyleData {
  AssetReference<CharacterBodyPartResourcesAsset> StyleReference;
  Ref<Engine::Sprite> Icon;

  static constexpr Members<&StyleData::StyleReference, &StyleData::Icon> DeclareFields;
};

// The choices of the customization screen. The player's state names them by their places in these lists, whose lengths
// follow from the configuration.
struct CharacterStyleViewDescription : ViewDescription {
  static constexpr std::string_view ViewDescriptionId = "CharacterStyle";

  std::vector<StyleData> BeardStyleData;
  std::vector<StyleData> MaleHairStyleData;
  std::vector<StyleData> FemaleHairStyleData;
  std::vector<Color> SkinColors;
  std::vector<Color> HaircutColors;
  std::vector<Color> SkinColorsUI;  // the same, as the screen shows them
  std::vector<Color> HaircutColorsUI;
  Ref<CharacterBodyPartResourcesAsset> MaleEmptyPartAsset;
  Ref<CharacterBodyPartResourcesAsset> FemaleEmptyPartAsset;
  std::vector<Ref<CharacterBodyPartResourcesAsset>> NakedAssets;

  CharacterBodyPartResourcesAsset* EmptyPartAsset(GenderType gender) const;
  // Logs each list of another length than the configuration has.
  void OnLoaded() override;

  using Self = CharacterStyleViewDescription;
  static constexpr Members<&Self::BeardStyleData, &Self::MaleHairStyleData, &Self::FemaleHairStyleData,
                           &Self::SkinColors, &Self::HaircutColors, &Self::SkinColorsUI, &Self::HaircutColorsUI,
                           &Self::MaleEmptyPartAsset, &Self::FemaleEmptyPartAsset, &Self::NakedAssets>
      DeclareFields;
};

struct SkinViewDescription : ViewDescription {
  SpriteReference Icon;
  std::vector<Ref<CharacterBodyPartResourcesAsset>> Customize;
  SpriteReference NullIcon;  // while no skin is chosen
  std::string LocaleId;

  using Self = SkinViewDescription;
  static constexpr Members<&Self::Icon, &Self::Customize, &Self::NullIcon, &Self::LocaleId> DeclareFields;
};

struct BackpackSkinViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string LocaleId;
  std::vector<BodyPartResourcesData> CustomizeAssets = NoBodyParts();

  using Self = BackpackSkinViewDescription;
  static constexpr Members<&Self::Icon, &Self::LocaleId, &Self::CustomizeAssets> DeclareFields;
};

}  // namespace Zendrik::Game
