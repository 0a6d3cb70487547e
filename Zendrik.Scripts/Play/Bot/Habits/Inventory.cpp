#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class InventoryHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return Counter("supply") >= 300 && Fancies("NewSet", 25) && OneIn(3) && Press(sight, "OpenInventoryButton");
  }

  bool Answer(const Sight& sight) override {
    for (const std::string window : {"InfoItemPopUpWindow", "InfoClothPopUpWindow", "InfoWeaponPopUpWindow"}) {
      if (!sight.Find(window)) continue;
      Met().Add("ItemInfo");
      return Press(sight, window + "/Close");
    }
    // Left alone, it closes by itself.
    if (sight.Find("NewSetScreen")) return OneIn(5) && PressAt(sight.Find("NewSetScreen/TapToContinue"));
    if (!sight.Find("InventoryScreen")) return false;
    if (IsLeaving() || IsCalm() || OneIn(Counter("supply") < 100 ? 2 : 20))
      return Press(sight, "InventoryScreen/CloseButton");
    if (OneIn(12)) return Drag(sight, "CharacterDrag", {static_cast<float>(Between(-300, 300)), 0});

    static constexpr const char* Items[] = {"Hat", "Torso", "Legs", "Boots", "Backpack", "Weapon", "Radio", "Dog"};
    if (OneIn(6)) return Press(sight, std::string(Items[Below(std::size(Items))]) + "Slot");
    return Press(sight, std::string(Items[Below(5)]) + "Card/Body", OneIn(3) ? Between(0.5, 1.5) : 0);
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("InventoryScreen") ? Moment{"RestartInInventory", 100} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id != "claim_equipment_collection_reward") return;
    Met().Add("NewSet");
    MustTell("NewSetScreen");
  }
};

const Learned<InventoryHabit> inventoryHabit(
    {.Feature = "inventory", .Expects = {"ItemInfo", "NewSet", "RestartInInventory", "InventoryState"}});

}  // namespace
}  // namespace Zendrik::Game
