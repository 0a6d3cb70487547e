#include <fmt/format.h>

#include <algorithm>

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

// Spends the supplies on the base, its weapons and its repairs, and leaves when they are gone.
class BaseHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return (CanWork() ? Fancies("BaseUpgrade", 4) : OneIn(40)) && Press(sight, "ShelterButton");
  }

  bool Answer(const Sight& sight) override {
    const double seconds = OneIn(3) ? Between(0.5, 2) : 0;
    const bool stays = !IsLeaving() && CanWork();
    if (sight.Find("WeaponScreen"))
      return stays ? Press(sight, "CraftButton", seconds) : Press(sight, "LeaveWorkshopButton");
    if (!sight.Find("BuilderScreen")) return false;
    if (!IsLeaving() && OneIn(3) && Press(sight, "CollectGiftButton")) return true;
    if (!IsCalm() && OneIn(25) && Press(sight, "Resident")) return true;
    if (!IsCalm() && OneIn(15) && Press(sight, OneIn(2) ? "FloorButton" : "WeaponWidget")) return true;
    // A finished base that is visited has no cards.
    if (!stays || Game().Get<GameStateMachineModel>().IsIn<CompletedBuilderState>()) {
      return Press(sight, "LeaveBaseButton");
    }
    const unsigned first = Below(4);
    for (unsigned card = 0; card < 4; ++card) {
      if (Press(sight, fmt::format("BuildingCard{}", (first + card) % 4 + 1), seconds)) return true;
    }
    return false;
  }

  Moment MomentToRestart(const Sight& sight) override {
    if (sight.Find("WeaponScreen")) return {"RestartInWorkshop", 30};
    return sight.Find("BuilderScreen") ? Moment{"RestartInBase", 100} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id.find("_step_") != id.npos && id.starts_with("base_")) Met().Add("BaseUpgrade");
    if (id.starts_with("weapon_") && id.ends_with("_step_4")) Met().Add("WeaponCrafted");
    if (id == "builder_npc_all_rewards") Met().Add("GiftInBase");
    if (id.starts_with("go_to_base_")) Met().Add("NextBase");
  }

  bool CanMake(std::string_view id) const {
    return !id.empty() && User().Metadata().Actions.Get(id).Check(User()).IsRight();
  }

  // In the order in which the game offers it.
  bool CanWork() const {
    Shared::IUser& user = User();
    if (const Shared::BuildingData* weapon = Shared::TryGetEquipData(user))
      return CanMake(weapon->Grade().UpgradeAction);
    if (user.RaidChestsDamage().IsDamaged() && !Game().Get<GameStateMachineModel>().IsIn<BuilderState>()) {
      return std::ranges::any_of(std::array{1, 2, 3, 4},
                                 [&](int n) { return CanMake(fmt::format("building_repair_{}", n)); });
    }
    const Shared::BuilderDescription& base = Shared::GetCurrentBuilder(user).Description;
    return Shared::NextBuilderWaits(user) || std::ranges::any_of(base.Buildings, [&](const std::string& id) {
             return CanMake(user.GetBuilding(id).Grade().UpgradeAction);
           });
  }
};

// Waits until a rival has broken something, which the base's habit repairs.
class RepairHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight&) override {
    if ((Met()["Repair"] > 0 && Met()["RestartInRepair"] > 0) || !OneIn(6)) return false;
    Game().WaitForServer();
    Game().Play.Pass(std::chrono::hours(11));
    return Wait(1);
  }
  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("DamagedBuilderBackground") ? Moment{"RestartInRepair", 20} : Moment{};
  }
  void OnAction(std::string_view id) override {
    if (id.starts_with("building_repair_")) Met().Add("Repair");
  }
};

const Learned<BaseHabit> baseHabit({.Feature = "base",
                                    .Expects = {"BaseUpgrade", "WeaponCrafted", "GiftInBase", "NextBase",
                                                "RestartInBase", "RestartInWorkshop", "BuilderState", "EquipState",
                                                "CompletedBuilderState"}});
const Learned<RepairHabit> repairHabit({.Feature = "attacks",
                                        .Expects = {"Repair", "RestartInRepair", "FixingBuilderState"},
                                        .Rank = -1});

const TourStep baseSteps[] = {{"build-up-to", &BuildUpTo}, {"damage-chests", &DamageChests}};

}  // namespace
}  // namespace Zendrik::Game
