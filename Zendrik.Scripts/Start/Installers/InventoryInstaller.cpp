// The services of the inventory. They are activated in this order when the player opens it, and deactivated in the same
// order when they leave.

#include "Zendrik.Scripts/Session/States/StateController.h"

namespace Zendrik::Game {
namespace {

// The services that exist while the inventory is open.
const StateInstaller<InventoryInstaller, InventoryState> inventoryInstaller({
    {"ItemInfoViewModel", Engine::As::Itself},
    {"ItemInfoViewFactory"},
    {"EquipmentInfoViewModel", Engine::As::Itself},
    {"EquipmentInfoViewFactory"},
    {"WeaponInfoViewModel", Engine::As::Itself},
    {"WeaponInfoViewFactory"},
    {"ItemWindowsController"},
    // NewSetScreenController must come before InventoryUIController, so that it can stop the celebration of a new set.
    // The celebration waits for the end of animations. InventoryUIController ends these animations, and the celebration
    // would then go on.
    {"NewSetScreenController"},
    {"InventoryUIController"},
    {"InventoryAudioController"},
    {"InventoryIdleTriggerController"},
});

}  // namespace
}  // namespace Zendrik::Game
