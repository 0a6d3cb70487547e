#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Zendrik.Scripts/Features/Inventory/Info/ItemWindows.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

namespace Zendrik::Game {

// Opens a window about an item when the player taps it in the inventory.
class ItemWindowsController : public IStateActivatable<InventoryState> {
 public:
  ItemWindowsController(InventoryViewModel& inventory, ItemInfoViewFactory& itemFactory, ItemInfoViewModel& item,
                        EquipmentInfoViewFactory& equipmentFactory, EquipmentInfoViewModel& equipment,
                        WeaponInfoViewFactory& weaponFactory, WeaponInfoViewModel& weapon)
      : _inventory(inventory),
        _item(itemFactory, item),
        _equipment(equipmentFactory, equipment),
        _weapon(weaponFactory, weapon) {}

  // The slots are the places around the character, each with an item.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _onScreen.Listen(_inventory.OnSlotClicked, [this](ItemSlotViewModel* const& slot) {
      _opening.Stop();  // the window of another slot may still be loading
      _opening.Start(Open(*slot));
    });
    co_return;
  }

  void StateDeactivate() override {
    _onScreen.ClearBindings();
    _opening.Stop();
    for (PopUpLifeCycle* window : std::array<PopUpLifeCycle*, 3>{&_item, &_equipment, &_weapon}) window->RemovePopUp();
  }

 private:
  // There is one kind of window for keepsakes such as the radio, one for the weapon, and one for clothes.
  Awaiter<> Open(const ItemSlotViewModel& slot) {
    const auto* const equipment = dynamic_cast<const EquipmentSlotViewModel*>(&slot);
    const bool isKeepsake = !equipment;
    const bool isWeapon = slot.Type == WeaponItemType;

    // Fill the window. For a keepsake, it shows the same picture and texts as the slot.
    ItemInfoViewModel* window = nullptr;
    if (isKeepsake) {
      window = co_await _item.CreatePopUp();
      window->Item = slot.ShowingItem.Value();
    } else if (isWeapon) {
      window = co_await SetUp(_weapon, equipment->Data);
    } else {
      const bool wearsNothing = slot.ShowingItem.Value().IsEmpty;
      if (wearsNothing) co_return;
      window = co_await SetUp(_equipment, equipment->Data);
    }

    // Meanwhile, the celebration of a new set may have begun, and a window would cover it.
    if (_inventory.IsInputEnabled.Value()) window->Open();
  }

  // Creates the window if it doesn't exist yet, and fills it.
  template <class TFacade>
  static Awaiter<ItemInfoViewModel*> SetUp(TFacade& facade, const Shared::EquipmentData& data) {
    auto* const window = co_await facade.CreatePopUp();
    co_await window->Setup(data);
    co_return window;
  }

  InventoryViewModel& _inventory;
  SingletonPopUpNViewModelLifeCycleFacade<ItemInfoViewFactory> _item;
  SingletonPopUpNViewModelLifeCycleFacade<EquipmentInfoViewFactory> _equipment;
  SingletonPopUpNViewModelLifeCycleFacade<WeaponInfoViewFactory> _weapon;
  Bindings _onScreen;
  Framework::Tasks _opening;
};

namespace {
const Services<ItemWindowsController> services;
}  // namespace

}  // namespace Zendrik::Game
