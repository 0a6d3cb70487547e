#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// The layouts in which promotions are presented.
enum class PromotionType : std::uint8_t {
  SmallFreeNotFree,
  BigFreeNotFree,
  SmallHudPack,
  Situational,
  BigHudPack,
  StarterPack
};

struct IPromotionViewDescription {
  Game::PromotionType PromotionType = PromotionType::SmallFreeNotFree;
  SpriteReference Icon;
};

enum class OfferType { Store, Promotion, Hiden };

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

struct EnergyPromotionItemConfig {
  std::string OfferId;
  std::int64_t Rate = 1;  // the bet at which it is offered

  static constexpr Members<&EnergyPromotionItemConfig::OfferId, &EnergyPromotionItemConfig::Rate> DeclareFields{};
};

struct EnergySituationalPromotionConfiguration : DataAsset {
  std::vector<EnergyPromotionItemConfig> ItemsConfig;

  static constexpr Members<&EnergySituationalPromotionConfiguration::ItemsConfig> DeclareFields;
};

struct SupplySituationalPromotionConfiguration : DataAsset {
  std::vector<std::string> ItemsConfig;  // offers, from the smallest up

  static constexpr Members<&SupplySituationalPromotionConfiguration::ItemsConfig> DeclareFields;
};

// The offers for a player who runs short of something; the configuration of the type counts.
struct SituationalPromotionViewDescription : ViewDescription {
  SituationalPromotionType Type = SituationalPromotionType::Energy;
  Ref<EnergySituationalPromotionConfiguration> EnergyConfiguration;
  Ref<SupplySituationalPromotionConfiguration> SupplyConfiguration;
  float ReferalCooldownSec = 60;

  using Self = SituationalPromotionViewDescription;
  static constexpr Members<&Self::Type, &Self::EnergyConfiguration, &Self::SupplyConfiguration,
                           &Self::ReferalCooldownSec>
      DeclareFields;
};

}  // namespace Zendrik::Game
