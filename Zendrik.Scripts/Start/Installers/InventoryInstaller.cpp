// The inventory. The hooks of the state are activated, and deactivated, in this order.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

const StateInstaller<InventoryInstaller, InventoryState> inventoryInstaller({
    {"ItemInfoViewModel", Engine::As::Itself},
    {"ItemInfoViewFactory"},
    {"EquipmentInfoViewModel", Engine::As::Itself},
    {"EquipmentInfoViewFactory"},
    {"WeaponInfoViewModel", Engine::As::Itself},
    {"WeaponInfoViewFactory"},
    {"ItemWindowsController"},
    // It stops celebrating before the screen ends what it waits for.
    {"NewSetScreenController"},
    {"InventoryUIController"},
    {"InventoryAudioController"},
    {"InventoryIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
