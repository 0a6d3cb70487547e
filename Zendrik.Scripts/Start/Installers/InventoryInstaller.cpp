// The services of the inventory. They are activated in this order when the player opens it, and deactivated in the same
// order when they leave.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the inventory is open, by the names of their classes.
const StateInstaller<InventoryInstaller, InventoryState> inventoryInstaller({
    {"ItemInfoViewModel", Engine::As::Itself},
    {"ItemInfoViewFactory"},
    {"EquipmentInfoViewModel", Engine::As::Itself},
    {"EquipmentInfoViewFactory"},
    {"WeaponInfoViewModel", Engine::As::Itself},
    {"WeaponInfoViewFactory"},
    {"ItemWindowsController"},
    // When the player leaves the inventory, its services are stopped in this order. NewSetScreenController must come
    // before InventoryUIController, because the celebration of a new set waits for animations that
    // InventoryUIController ends. If the celebration weren't stopped first, it would go on.
    {"NewSetScreenController"},
    {"InventoryUIController"},
    {"InventoryAudioController"},
    {"InventoryIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
