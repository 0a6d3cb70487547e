#pragma once

#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Shared {
struct EquipmentData;
}

namespace Zendrik::Game {

// How an item in the inventory looks. It may be a piece of clothing, a weapon or a keepsake. Clothes and weapons look
// different after some upgrades, and each look is an InventoryItem of its own. Name and Description are keys of texts.
struct InventoryItem {
  std::string EquipmentCollectionId;  // the set to which it belongs; for a weapon its own id; empty for a keepsake
  Ref<Engine::Sprite> Icon;
  std::string Name, Description;
  bool IsEmpty = true;  // the player wears nothing there, or hasn't found the keepsake yet
  bool IsUpgradedWeapon = false;
  bool IsBanner = false;  // the window about the item shows the picture as wide as the window itself

  bool operator==(const InventoryItem&) const = default;
};

// The icons are released when the loader is destroyed.
class InventoryItemLoader : public Engine::Service {
 public:
  // Loads a look of a piece of clothing or a weapon. The first has the index 0.
  Awaiter<InventoryItem> Load(const Shared::EquipmentData& equipment, int intervalIndex);
  // Loads a keepsake. Until the player owns the keepsake, it has other texts.
  Awaiter<InventoryItem> LoadKeepsake(std::string type, bool isOwned);

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct InventoryItemUIComponent : ViewComponent {
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> EmptyState;  // 1 if the item's IsEmpty is true
  Ref<DataBinding::StateElementBase> GradeState;  // 1 for an upgraded weapon

  void Show(const InventoryItem& item) const;

  static void DeclareFields(Framework::Fields<InventoryItemUIComponent> fields);
};

}  // namespace Zendrik::Game
