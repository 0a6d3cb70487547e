#include <fmt/format.h>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

class BaseHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    const bool wantsToGo = CanBuySomething() ? WantsToTry("BaseUpgrade", /*oneIn=*/4) : OneIn(40);
    return wantsToGo && Press(sight, "ShelterButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    // Holding a button down buys several upgrades.
    const double secondsHeld = OneIn(3) ? RandomBetween(0.5, 2) : 0;
    const bool stays = !HasPlayedEnough() && CanBuySomething();
    if (sight.Find("WeaponScreen")) {
      return stays ? Press(sight, "CraftButton", secondsHeld) : Press(sight, "LeaveWorkshopButton");
    }
    if (!sight.Find("BuilderScreen")) return false;

    if (!HasPlayedEnough() && OneIn(3) && Press(sight, "CollectGiftButton")) return true;
    // Now and then, press things that change nothing.
    if (!IsInHurry() && OneIn(25) && Press(sight, "Resident")) return true;
    if (!IsInHurry() && OneIn(15) && Press(sight, OneIn(2) ? "FloorButton" : "WeaponWidget")) return true;

    // In an old base, which the player can visit from the map, there is nothing to buy.
    const bool isOldBase = Game().Get<GameStateMachineModel>().IsIn<CompletedBuilderState>();
    return stays && !isOldBase ? BuyUpgrade(sight, secondsHeld) : Press(sight, "LeaveBaseButton");
  }

  // There are up to four cards. A press on one buys the next upgrade of its building.
  bool BuyUpgrade(const BotSight& sight, double secondsHeld) {
    const unsigned first = RandomBelow(4);
    for (unsigned i = 0; i < 4; ++i) {
      const unsigned card = (first + i) % 4 + 1;  // from 1 to 4
      if (Press(sight, fmt::format("BuildingCard{}", card), secondsHeld)) return true;
    }
    return false;
  }

  Moment MomentToRestart(const BotSight& sight) override {
    if (sight.Find("WeaponScreen")) return {"RestartInWorkshop", 30};
    return sight.Find("BuilderScreen") ? Moment{"RestartInBase", 100} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id.find("_step_") != id.npos && id.starts_with("base_")) CountEvent("BaseUpgrade");
    if (id.starts_with("weapon_") && id.ends_with("_step_4")) CountEvent("WeaponCrafted");
    if (id == "builder_npc_all_rewards") CountEvent("GiftInBase");
    if (id.starts_with("go_to_base_")) CountEvent("NextBase");
  }

  bool CanMake(std::string_view id) const {
    return !id.empty() && User().Metadata().Actions.Get(id).Check(User()).IsRight();
  }

  // The game offers only one kind of thing at a time: first a new weapon, then repairs, then buildings.
  bool CanBuySomething() const {
    const Shared::BuildingData* const newWeapon = Shared::TryGetEquipData(User());  // weapons are built like buildings
    if (newWeapon) return CanMake(newWeapon->Grade().UpgradeAction);

    // If the base is raided while the player is in it, they can go on building, and must repair it only later.
    const bool isBuilding = Game().Get<GameStateMachineModel>().IsIn<BuilderState>();
    const bool needsRepair = Shared::HasBrokeBuilding(User()) && !isBuilding;
    return needsRepair ? CanRepair() : CanBuild();
  }

  bool CanRepair() const {
    for (const auto& [chest, damage] : User().RaidChestsDamage().Chests) {
      if (damage.IsDamaged() && CanMake(fmt::format("building_repair_{}", chest.Index() + 1))) return true;
    }
    return false;
  }

  bool CanBuild() const {
    Shared::IUser& user = User();
    if (Shared::NextBuilderWaits(user)) return true;  // the player can go on to the next base
    for (const std::string& id : Shared::GetCurrentBuilder(user).Description.Buildings) {
      if (CanMake(user.GetBuilding(id).Grade().UpgradeAction)) return true;
    }
    return false;
  }
};

class RepairHabit : public Habit {
  using Habit::Habit;

  // The bot must have tried out a repair, and also a restart during a repair. Only a raid damages the base, and made-up
  // players raid it every ten hours. So until the bot has done both, it now and then lets 11 hours pass.
  bool ActOnBoard(const BotSight&) override {
    const bool hasDoneBoth = HowOften("Repair") > 0 && HowOften("RestartInRepair") > 0;
    if (hasDoneBoth || !OneIn(6)) return false;
    Game().WaitForServer();
    Game().Play.Pass(std::chrono::hours(11));
    return Wait(1);  // lets one more second pass, and returns true
  }
  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("DamagedBuilderBackground") ? Moment{"RestartInRepair", 20} : Moment{};
  }
  void AfterGameAction(std::string_view id) override {
    if (id.starts_with("building_repair_")) CountEvent("Repair");
  }
};

const Learned<BaseHabit> baseHabit({.Feature = "base",
                                    .Expects = {"BaseUpgrade", "WeaponCrafted", "GiftInBase", "NextBase",
                                                "RestartInBase", "BuilderState", "EquipState",
                                                "CompletedBuilderState"}});
const Learned<RepairHabit> repairHabit({.Feature = "attacks",
                                        .Expects = {"Repair", "RestartInRepair", "FixingBuilderState"},
                                        .Rank = -1});

const TourStep baseSteps[] = {{"build-up-to", &BuildUpTo}, {"damage-chests", &DamageChests}};

}  // namespace
}  // namespace Zendrik::Game
