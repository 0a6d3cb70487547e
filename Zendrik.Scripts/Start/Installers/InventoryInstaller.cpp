// The services of the inventory. They are activated in this order when the player opens it, and deactivated in the same
// order when they leave.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the inventory is open: the game creates an object of each class that is named here.
// Other services get such an object by its class or a base class. With As::Itself, they get it only by its own class.
const StateInstaller<InventoryInstaller, InventoryState> inventoryInstaller({
    {"ItemInfoViewModel", Engine::As::Itself},
    {"ItemInfoViewFactory"},
    {"EquipmentInfoViewModel", Engine::As::Itself},
    {"EquipmentInfoViewFactory"},
    {"WeaponInfoViewModel", Engine::As::Itself},
    {"WeaponInfoViewFactory"},
    {"ItemWindowsController"},
    // When the player leaves the inventory, its services are stopped in this order. NewSetScreenController has to be
    // stopped before InventoryUIController. It celebrates a new set step by step, and each step waits for an animation.
    // When InventoryUIController is stopped, it ends these animations, and the celebration would go to its next step.
    {"NewSetScreenController"},
    {"InventoryUIController"},
    {"InventoryAudioController"},
    {"InventoryIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
