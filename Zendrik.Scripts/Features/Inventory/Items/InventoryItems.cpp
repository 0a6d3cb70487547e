#include "Zendrik.Scripts/Features/Inventory/Items/InventoryItems.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Inventory/Items/IntervalCollection.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

namespace Zendrik::Game {
namespace {
const Register<InventoryItemUIComponent> classes;

InventoryItem ItemWithoutIcon(const WeaponViewDescription& look, const std::string& id) {
  InventoryItem item;
  item.EquipmentCollectionId = id;  // a weapon belongs to no set of clothes, so this is the id of its look
  item.Name = look.LocaleId;
  item.Description = look.DescriptionLocaleId;
  item.IsEmpty = false;
  item.IsUpgradedWeapon = id.find(BuildingsConsts::Upgrade) != id.npos;  // the ids of upgraded weapons contain this
  return item;
}

InventoryItem ItemWithoutIcon(const EquipmentView& look, const std::string& setId) {
  InventoryItem item;
  item.EquipmentCollectionId = setId;
  item.Name = look.LocaleId;
  item.Description = look.DescriptionLocaleId;
  item.IsEmpty = look.IsEmpty;  // true if the player doesn't have this piece of clothing yet
  return item;
}
}  // namespace

// After several upgrades, an item gets another look with other texts. `intervalIndex` is the index of the look to load.
Awaiter<InventoryItem> InventoryItemLoader::Load(const Shared::EquipmentData& equipment, int intervalIndex) {
  // For clothes, this is the id of the set to which the look belongs. For a weapon, it is the id of the look itself.
  const std::string id = GradeIntervalModel(intervalIndex, equipment).GradesInterval.EquipmentCollectionId;
  InventoryItem item;
  std::string icon;
  const bool isWeapon = equipment.Description.Id() == WeaponItemType;
  if (isWeapon) {
    const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<WeaponViewDescription>(id);
    item = ItemWithoutIcon(*look, id);
    icon = look->Icon.Key;
    ViewDescriptionManager::Release(look);
  } else {
    // The looks of clothes are not stored one by one, but together for a whole set.
    const auto set = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EquipmentCollectionViewDescription>(id);
    const EquipmentView& look = set->GetView(equipment.Description.Id());
    item = ItemWithoutIcon(look, id);
    icon = look.Icon.Key;
    ViewDescriptionManager::Release(set);
  }
  item.Icon = co_await _sprites.LoadAssetAsync(icon);
  co_return item;
}

// Keepsakes are items such as the radio. Until the player owns them, they have other texts.
Awaiter<InventoryItem> InventoryItemLoader::LoadKeepsake(std::string type, bool isOwned) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<EquipmentViewDescription>(type);
  InventoryItem item;
  item.Name = isOwned ? look->TooltipNameLocalizeKey : look->TooltipNameEmptyLocalizeKey;
  item.Description = isOwned ? look->TooltipDescriptionLocalizeKey : look->TooltipBlockedDescriptionLocalizeKey;
  item.IsEmpty = !isOwned;
  item.IsBanner = look->IsBanner;  // whether the window about the keepsake shows a picture as wide as the window
  const std::string icon = look->TooltipImage.Key;
  ViewDescriptionManager::Release(look);

  item.Icon = co_await _sprites.LoadAssetAsync(icon);
  co_return item;
}

void InventoryItemUIComponent::Show(const InventoryItem& item) const {
  Icon->SetSprite(item.Icon);
  EmptyState->SetState(item.IsEmpty);
  GradeState->SetState(item.IsUpgradedWeapon);
}

void InventoryItemUIComponent::DeclareFields(Framework::Fields<InventoryItemUIComponent> fields) {
  using Self = InventoryItemUIComponent;
  Members<&Self::Icon, &Self::EmptyState, &Self::GradeState>()(fields);
}

}  // namespace Zendrik::Game
