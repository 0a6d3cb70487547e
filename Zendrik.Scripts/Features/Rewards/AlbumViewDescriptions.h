#pragma once

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Albums/CollectionItemRarity.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

// How albums and cards look: their pictures, and the keys of the texts that name them.
namespace Zendrik::Game {

using Shared::CollectionItemRarity;

// A Permanent collection is a page of the album. The cards of a Repeatable collection come from chests on the board.
// When the player has claimed the reward of a Repeatable collection, they can collect its cards again.
enum class CollectionType { Permanent, Repeatable };

struct CollectionViewDescription : ViewDescription {
  SpriteReference Icon;
  std::string Title;
  // Where the player finds the cards. For a Repeatable collection, {3, 5} means that its cards are in the chests from
  // boss 3 to boss 5. For a Permanent collection, which is a page of the album, {3, 3} means page 3.
  IntVector2 MinMaxStage;
  CollectionType Type = CollectionType::Permanent;

  using Self = CollectionViewDescription;
  static constexpr Members<&Self::Icon, &Self::Title, &Self::MinMaxStage, &Self::Type> DeclareFields;
};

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

// A pack of cards.
struct CollectionItemsPackViewDescription : ViewDescription, IIconViewDescription {
  std::vector<SpriteReference> ImageParts;  // what is drawn on the closed pack: its emblem and its seal
  std::string CounterDescriptionLocalize;   // in the pack's tooltip: its name
  std::string RarityDescriptionLocalize;    // in the pack's tooltip: its rarity
  CollectionItemRarity Rarity = CollectionItemRarity::Common;

  using Self = CollectionItemsPackViewDescription;
  static constexpr Members<&Self::ImageParts, &Self::Icons, &Self::CounterDescriptionLocalize,
                           &Self::RarityDescriptionLocalize, &Self::Rarity>
      DeclareFields;
};

// One of the lunch boxes. A lunch box contains prizes, and the player gets it for duplicates of cards.
struct ExchangerGradeDescription {
  SpriteReference Icon;
  Ref<Engine::Sprite> Cover, Body;  // the pictures on the two halves of the lunch box

  using Self = ExchangerGradeDescription;
  static constexpr Members<&Self::Icon, &Self::Cover, &Self::Body> DeclareFields;
};

// All lunch boxes.
struct ExchangerViewDescription : ViewDescription {
  std::vector<ExchangerGradeDescription> ExchangerGrades;  // the cheapest first

  static constexpr Members<&ExchangerViewDescription::ExchangerGrades> DeclareFields;
};

// A row in the window that tells how many points a duplicate of each rarity is worth.
struct ExchangeCardRatesViewDescription : ViewDescription {
  std::string RarityNameKey;
  int Multiplier = 0;

  using Self = ExchangeCardRatesViewDescription;
  static constexpr Members<&Self::RarityNameKey, &Self::Multiplier> DeclareFields;
};

}  // namespace Zendrik::Game
