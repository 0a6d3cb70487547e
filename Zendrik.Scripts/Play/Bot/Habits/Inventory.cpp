/*
 * Lets the bot visit the inventory while the counter "supply" is high enough, and tap around there
 * until it leaves. The windows about single items and the screen about a new set are handled
 * before the inventory itself. When the game reports that a set's reward was claimed,
 * AfterGameAction counts "NewSet", and from then on ActOnBoard opens the inventory less often.
 */
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class InventoryHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    const bool canBuyMuch = Counter("supply") >= 300;
    // WantsToTry is always true until the first "NewSet", so OneIn(3) leaves the bot time for
    // other things.
    return canBuyMuch && WantsToTry("NewSet", /*oneIn=*/25) && OneIn(3) && Press(sight, "OpenInventoryButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    for (const std::string window : {"InfoItemPopUpWindow", "InfoClothPopUpWindow", "InfoWeaponPopUpWindow"}) {
      if (!sight.Find(window)) continue;
      CountEvent("ItemInfo");
      return Press(sight, window + "/Close");
    }
    // The NewSetScreen closes by itself after a while. The bot mostly waits for that.
    if (sight.Find("NewSetScreen")) return OneIn(5) && PressAt(sight.Find("NewSetScreen/TapToContinue"));
    return sight.Find("InventoryScreen") && UseInventory(sight);
  }

  bool UseInventory(const BotSight& sight) {
    // This limit is lower than the 300 needed to enter: with 200 left, the bot goes on here, but
    // wouldn't come in again. Below 100, it leaves in half of the calls.
    const bool isPoor = Counter("supply") < 100;
    const bool leaves = WantsToLeave() || OneIn(isPoor ? 2 : 20);
    if (leaves) return Press(sight, "InventoryScreen/CloseButton");
    if (OneIn(12)) return Drag(sight, "CharacterDrag", {static_cast<float>(RandomBetween(-300, 300)), 0});

    // Keep this order, as RandomBelow(5) below picks only from "Hat" to "Backpack".
    static constexpr const char* Items[] = {"Hat", "Torso", "Legs", "Boots", "Backpack", "Weapon", "Radio", "Dog"};
    if (OneIn(6)) return Press(sight, std::string(Items[RandomBelow(std::size(Items))]) + "Slot");

    // Only the first five items can be upgraded here. Holding the card down buys several upgrades.
    const std::string upgraded = Items[RandomBelow(5)];
    const double secondsHeld = OneIn(3) ? RandomBetween(0.5, 1.5) : 0;
    return Press(sight, upgraded + "Card/Body", secondsHeld);
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("InventoryScreen") ? Moment{"RestartInInventory", 100} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id != "claim_equipment_collection_reward") return;
    CountEvent("NewSet");
    ExpectScreen("NewSetScreen");
  }
};

const Learned<InventoryHabit> inventoryHabit(
    {.Feature = "inventory", .Expects = {"ItemInfo", "NewSet", "RestartInInventory", "InventoryState"}});

}  // namespace
}  // namespace Zendrik::Game
