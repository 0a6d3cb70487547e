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

// How something of the inventory looks at one stage. Its name and its description are terms.
struct InventoryItem {
  std::string EquipmentCollectionId;  // a weapon's own id; none for a keepsake
  Ref<Engine::Sprite> Icon;
  std::string Name, Description;
  bool IsEmpty = true;  // the set has nothing for this place, or the keepsake is not found yet
  bool IsUpgradedWeapon = false;
  bool IsBanner = false;  // its window shows the picture over its whole width

  bool operator==(const InventoryItem&) const = default;
};

// The icons last for as long as it does.
class InventoryItemLoader : public Engine::Service {
 public:
  Awaiter<InventoryItem> Load(const Shared::EquipmentData& equipment, int intervalIndex);
  Awaiter<InventoryItem> LoadKeepsake(std::string type, bool isOwned);

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct InventoryItemUIComponent : ViewComponent {
  Ref<Engine::Image> Icon;
  Ref<DataBinding::StateElementBase> EmptyState;  // 1 for an empty one
  Ref<DataBinding::StateElementBase> GradeState;  // 1 for an upgraded weapon

  void Show(const InventoryItem& item) const;

  static void DeclareFields(Framework::Fields<InventoryItemUIComponent> fields);
};

}  // namespace Zendrik::Game
