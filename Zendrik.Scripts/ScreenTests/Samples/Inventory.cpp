/*
 * Shows the windows of items, each of which gets its item before it opens. Equipment is looked up
 * on the player by id, and a keepsake comes through a loader.
 */
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Inventory/Info/ItemWindows.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

// Setup is waited for, so the window doesn't open half filled. It is a template because the
// equipment and weapon windows differ in type but are filled alike.
template <class T>
void ShowEquipment(T& window, Stage& stage, const char* id) {
  const Awaiter<> read = window.Setup(stage.Session().Resolve<Shared::IUser>().GetEquipment(id));
  stage.Player().WaitUntil([&] { return read.IsCompleted(); }, "the item");
  window.Open();
}

void ShowKeepsake(ItemInfoViewModel& window, Stage& stage) {
  // A local that lasts to the end of the function, so the loader outlives the load it has started.
  InventoryItemLoader items;
  const Awaiter<InventoryItem> dog = items.LoadKeepsake("equipment_dog", true);
  stage.Player().WaitUntil([&] { return dog.IsCompleted(); }, "the keepsake");
  window.Item = dog.GetResult();
  window.Open();
}

const Sample<ItemInfoViewModel> itemInfo({.Show = ShowKeepsake});
const Sample<EquipmentInfoViewModel> equipmentInfo({.Show = [](auto& window, Stage& stage) {
  ShowEquipment(window, stage, "equipment_hat");
}});
const Sample<WeaponInfoViewModel> weaponInfo({.Show = [](auto& window, Stage& stage) {
  ShowEquipment(window, stage, "equipment_weapon");
}});

}  // namespace
}  // namespace Zendrik::Game
