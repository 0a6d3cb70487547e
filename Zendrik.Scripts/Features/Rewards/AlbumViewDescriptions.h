#pragma once

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// The albums of cards that players collect.
namespace Zendrik::Game {

using Shared::CollectionItemRarity;

enum class CollectionType { Permanent, Repeatable };

// A page of the album.
struct CollectionViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string Title;
  IntVector2 MinMaxStage;  // the first and the last stage that it is for
  CollectionType Type = CollectionType::Permanent;

  using Self = CollectionViewDescription;
  static constexpr Members<&Self::Icon, &Self::Title, &Self::MinMaxStage, &Self::Type> DeclareFields;
};

// The order in which collections are shown.
inline bool HasEarlierStage(const CollectionViewDescription& a, const CollectionViewDescription& b) {
  return a.MinMaxStage.X < b.MinMaxStage.X;
}

// A card.
struct CollectionItemViewDescription : ViewDescription, IIconViewDescription {
  std::string Name;
  SpriteReference Icon;
  SpriteReference BigIcon;
  SpriteReference SmallIcon;
  CollectionItemRarity Rarity = CollectionItemRarity::Common;
  Color Sky, Ground;  // behind the icon, on the card itself

  using Self = CollectionItemViewDescription;
  static constexpr Members<&Self::Name, &Self::Icon, &Self::BigIcon, &Self::SmallIcon, &Self::Rarity, &Self::Sky,
                           &Self::Ground, &Self::Icons>
      DeclareFields;
};

struct CollectionItemsPackViewDescription : ViewDescription, IIconViewDescription {
  std::vector<SpriteReference> ImageParts;  // one above the other
  std::string CounterDescriptionLocalize;
  std::string RarityDescriptionLocalize;
  CollectionItemRarity Rarity = CollectionItemRarity::Common;

  using Self = CollectionItemsPackViewDescription;
  static constexpr Members<&Self::ImageParts, &Self::Icons, &Self::CounterDescriptionLocalize,
                           &Self::RarityDescriptionLocalize, &Self::Rarity>
      DeclareFields;
};

struct ExchangerGradeDescription {
  SpriteReference Icon;
  Ref<Engine::Sprite> Cover, Body;  // of its lunch box

  using Self = ExchangerGradeDescription;
  static constexpr Members<&Self::Icon, &Self::Cover, &Self::Body> DeclareFields;
};

struct ExchangerViewDescription : ViewDescription {
  std::vector<ExchangerGradeDescription> ExchangerGrades;

  static constexpr Members<&ExchangerViewDescription::ExchangerGrades> DeclareFields;
};

// What one spare card of a rarity brings in an exchange, as shown.
struct ExchangeCardRatesViewDescription : ViewDescription {
  std::string RarityNameKey;
  int Multiplier = 0;

  using Self = ExchangeCardRatesViewDescription;
  static constexpr Members<&Self::RarityNameKey, &Self::Multiplier> DeclareFields;
};

}  // namespace Zendrik::Game
