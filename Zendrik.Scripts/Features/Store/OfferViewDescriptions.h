#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// The kind of window in which offers are sold.
enum class PromotionType : std::uint8_t {
  SmallFreeNotFree,  // up to six offers as small cards, of which the player can only take the first
  BigFreeNotFree,    // up to three offers as large cards, of which the player can only take the first
  SmallHudPack,      // a window with a single offer
  Situational,       // a window that opens when the player has run out of energy or supplies
  BigHudPack,        // the same window as for SmallHudPack
  StarterPack        // a window with a single offer, which looks different from the other two
};

struct IPromotionViewDescription {
  Game::PromotionType PromotionType = PromotionType::SmallFreeNotFree;
  SpriteReference Icon;  // on the button that leads to the offer
};

// Where an offer is sold. The store shows banners only for offers of the type Store.
enum class OfferType { Store, Promotion, Hiden };

// How an offer is shown. It has the same id as the offer.
struct OfferViewDescription : ViewDescription, IPromotionViewDescription {
  OfferType Type = OfferType::Store;
  SpriteReference Banner;
  std::string TitleLocale;
  std::string DescriptionLocale;

  using Self = OfferViewDescription;
  static constexpr Members<&Self::Type, &Self::PromotionType, &Self::Icon, &Self::Banner, &Self::TitleLocale,
                           &Self::DescriptionLocale>
      DeclareFields;
};

// While the collection is active, its icon is at the left of the board.
struct OfferCollectionViewDescription : ViewDescription, IPromotionViewDescription {
  std::string TitleLocale;
  std::string DescriptionLocale;
  SpriteReference Banner;

  using Self = OfferCollectionViewDescription;
  static constexpr Members<&Self::TitleLocale, &Self::DescriptionLocale, &Self::Banner, &Self::PromotionType,
                           &Self::Icon>
      DeclareFields;
};

enum class SituationalPromotionType { Energy, Supply };

// The offer of energy for players with a certain bet. A higher bet uses up more energy, so it leads to a larger offer.
struct EnergyPromotionItemConfig {
  std::string OfferId;
  std::int64_t Rate = 1;  // the bet

  static constexpr Members<&EnergyPromotionItemConfig::OfferId, &EnergyPromotionItemConfig::Rate> DeclareFields{};
};

struct EnergySituationalPromotionConfiguration : DataAsset {
  std::vector<EnergyPromotionItemConfig> ItemsConfig;

  static constexpr Members<&EnergySituationalPromotionConfiguration::ItemsConfig> DeclareFields;
};

struct SupplySituationalPromotionConfiguration : DataAsset {
  std::vector<std::string> ItemsConfig;  // the ids of the offers, from the smallest to the largest

  static constexpr Members<&SupplySituationalPromotionConfiguration::ItemsConfig> DeclareFields;
};

// The offers for players who have run out of energy or supplies. Only the configuration for `Type` is set.
struct SituationalPromotionViewDescription : ViewDescription {
  SituationalPromotionType Type = SituationalPromotionType::Energy;
  Ref<EnergySituationalPromotionConfiguration> EnergyConfiguration;
  Ref<SupplySituationalPromotionConfiguration> SupplyConfiguration;
  float ReferalCooldownSec = 60;  // the least time between two popups that ask the player to invite friends

  using Self = SituationalPromotionViewDescription;
  static constexpr Members<&Self::Type, &Self::EnergyConfiguration, &Self::SupplyConfiguration,
                           &Self::ReferalCooldownSec>
      DeclareFields;
};

}  // namespace Zendrik::Game
