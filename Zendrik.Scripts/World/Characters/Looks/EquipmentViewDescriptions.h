#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

namespace Zendrik::Game {

// The picture and the texts of a keepsake, such as the radio.
struct EquipmentViewDescription : ViewDescription {
  SpriteReference TooltipImage;
  std::string TooltipNameLocalizeKey;
  std::string TooltipNameEmptyLocalizeKey;
  std::string TooltipDescriptionLocalizeKey;
  std::string TooltipBlockedDescriptionLocalizeKey;
  bool IsBanner = false;

  using Self = EquipmentViewDescription;
  static constexpr Members<&Self::TooltipImage, &Self::TooltipNameLocalizeKey, &Self::TooltipNameEmptyLocalizeKey,
                           &Self::TooltipDescriptionLocalizeKey, &Self::TooltipBlockedDescriptionLocalizeKey,
                           &Self::IsBanner>
      DeclareFields;
};

// How one item looks in one set of equipment.
struct EquipmentView {
  std::string EquipmentId;
  SpriteReference Icon;
  std::string LocaleId;
  std::string DescriptionLocaleId;
  bool NewItem = true;
  bool IsEmpty = false;  // true if the player doesn't have such an item yet
  std::vector<BodyPartResourcesData> CustomizeAssets = NoBodyParts();

  // The image isn't changed if it is null, or if the call has been cancelled.
  Framework::Awaiter<Engine::Sprite*> SetupIcon(Ref<Engine::Image> image,
                                                Framework::CancellationToken token = {}) const;
  void PreloadIcon() const { Framework::Forget(_sprites->PreloadAssetAsync(Icon)); }

  using Self = EquipmentView;
  static constexpr Members<&Self::EquipmentId, &Self::Icon, &Self::LocaleId, &Self::DescriptionLocaleId, &Self::NewItem,
                           &Self::IsEmpty, &Self::CustomizeAssets>
      DeclareFields;

 private:
  using SpriteLoader = AssetManagement::AssetLoader<Engine::Sprite>;
  std::unique_ptr<SpriteLoader> _sprites = std::make_unique<SpriteLoader>();
};

// A set of equipment: the looks of all its items.
struct EquipmentCollectionViewDescription : ViewDescription {
  std::string Name;
  std::vector<EquipmentView> Views;

  // If the set has no look for this item, returns one without any pictures and texts.
  const EquipmentView& GetView(std::string_view equipmentId) const;

  using Self = EquipmentCollectionViewDescription;
  static constexpr Members<&Self::Name, &Self::Views> DeclareFields;
};

// Settings for the window in which equipment is upgraded. No code reads them.
struct InventoryCraftWindowViewDescription : ViewDescription {
  float BetweenStatsAnimDelay = 0;  // the seconds between the animations of two numbers that change

  static constexpr Members<&InventoryCraftWindowViewDescription::BetweenStatsAnimDelay> DeclareFields;
};

}  // namespace Zendrik::Game
