// The services of the inventory. They are activated in this order when the player opens it, and deactivated in the same
// order when they leave.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The game creates an object of each of these classes while the inventory is open. With As::Itself, other services get
// it only by its own class.
const StateInstaller<InventoryInstaller, InventoryState> inventoryInstaller({
    {"ItemInfoViewModel", Engine::As::Itself},
    {"ItemInfoViewFactory"},
    {"EquipmentInfoViewModel", Engine::As::Itself},
    {"EquipmentInfoViewFactory"},
    {"WeaponInfoViewModel", Engine::As::Itself},
    {"WeaponInfoViewFactory"},
    {"ItemWindowsController"},
    // When the player leaves the inventory, the services are stopped in the order of this list. NewSetScreenController
    // celebrates a new set step by step, and each step waits for an animation. So it has to be stopped before
    // InventoryUIController, which ends these animations.
    {"NewSetScreenController"},
    {"InventoryUIController"},
    {"InventoryAudioController"},
    {"InventoryIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
