#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Users/GenderType.h"

namespace Zendrik::Shared {

// The skin, a kind of costume, that a character wears. It may wear none.
template <class Skin>
struct SkinData : CompositeData {
  explicit SkinData(const Enum<Skin>& skins) : Description(*this, "description", skins) {}

  ReferenceData<Skin> Description;
  bool IsComingOff = false;  // true while the action that takes the skin off is made

  bool IsEmpty() const { return !Description.Value(); }
};

// The numbers are positions in the client's lists of colours and styles.
struct CharacterCustomizeData : CompositeData {
  explicit CharacterCustomizeData(const Metadata& metadata);

  Child<SkinData<SkinDescription>> SelectedSkin;
  Child<SkinData<BackpackSkinDescription>> SelectedBackpackSkin;
  ByteData SkinColorIndex{*this, "skin_color", 0, 2};
  ByteData HairColorIndex{*this, "hair_color", 0, 5};
  ReferenceMapData<GenderDescription, ByteData> HairStyles{*this, "hair_styles", GenderDescription::Enum(),
                                                           [](const GenderDescription&) { return ByteData(0, 11); }};
  ByteData BeardStyle{*this, "beard_style", 0, 7};
  ReferenceData<GenderDescription> SelectedGender{*this, "selected_gender", GenderDescription::Enum()};

  // Some skins, which are costumes, decide the gender. Otherwise, it is the one that the player has chosen, or male.
  const GenderDescription& Gender() const;
  GenderType GetGender() const { return Gender().Type; }
  // Each gender keeps its own style, so changing the gender back restores it.
  std::uint8_t HairStyleIndex() const { return HairStyles[Gender()].Value(); }
  void SetHairStyleIndex(std::uint8_t index) { HairStyles[Gender()].SetValue(index); }
  // Only men have a beard. For a woman, the index is 0, and setting it does nothing.
  std::uint8_t BeardStyleIndex() const;
  void SetBeardStyleIndex(std::uint8_t index);
};

}  // namespace Zendrik::Shared
