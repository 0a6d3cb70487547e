#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Customization/SkinDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Users/GenderType.h"

namespace Zendrik::Shared {

template <class Skin>
struct SkinData : CompositeData {
  explicit SkinData(const Enum<Skin>& skins) : Description(*this, "description", skins) {}

  ReferenceData<Skin> Description;

  bool IsEmpty() const { return !Description.Value(); }
};

// How a character looks.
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

  // The one that the skin prefers, else the one chosen, else male.
  const GenderDescription& Gender() const;
  GenderType GetGender() const { return Gender().Type; }
  // Each gender keeps its own.
  std::uint8_t HairStyleIndex() const { return HairStyles[Gender()].Value(); }
  void SetHairStyleIndex(std::uint8_t index) { HairStyles[Gender()].SetValue(index); }
  // For others than men it is 0 and cannot be set.
  std::uint8_t BeardStyleIndex() const;
  void SetBeardStyleIndex(std::uint8_t index);
};

}  // namespace Zendrik::Shared
