#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

namespace Zendrik::Game {

// The tooltip of an equipment slot.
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

// A piece of equipment as one set has it.
struct EquipmentView {
  std::string EquipmentId;
  SpriteReference Icon;
  std::string LocaleId;
  std::string DescriptionLocaleId;
  bool NewItem = true;
  bool IsEmpty = false;  // stands for an empty slot
  std::vector<BodyPartResourcesData> CustomizeAssets = NoBodyParts();

  // Gives the sprite in any case, and shows it in the image, if there is one, unless that was called off.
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

struct EquipmentCollectionViewDescription : ViewDescription {
  std::string Name;
  std::vector<EquipmentView> Views;

  // The first of that id; throws when there is none.
  const EquipmentView& GetView(std::string_view equipmentId) const;

  using Self = EquipmentCollectionViewDescription;
  static constexpr Members<&Self::Name, &Self::Views> DeclareFields;
};

struct InventoryCraftWindowViewDescription : ViewDescription {
  float BetweenStatsAnimDelay = 0;  // in seconds

  static constexpr Members<&InventoryCraftWindowViewDescription::BetweenStatsAnimDelay> DeclareFields;
};

}  // namespace Zendrik::Game
