#include "Orvane.Local.Shared/Base/BaseAmounts.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

ChestDamageData& DamageOfChest(IUser& user, const RaidChestDescription* chest) {
  if (!chest) throw Framework::NullArgumentError("A repair amount has no \"chest\"");
  return user.RaidChestsDamage().Chests[*chest];
}

// Returns the building whose upgrades decide what it costs to repair a raided chest. It belongs to the stage that raids
// have damaged: the first building for the chests 0 and 1, the second for chest 2, and the third for chest 3.
const BuildingDescription& BuildingOfChest(IUser& user, int chestIndex) {
  const BuildingDamageData& damage = user.RaidChestsDamage();
  const BuilderDescription* const builder = damage.DamagedBuilder.Value();
  const int stage = damage.LastDamageBuildingGroup.Value();
  if (builder) {
    int buildingsToSkip = std::max(chestIndex - 1, 0);
    for (const std::string& id : builder->Buildings) {
      const BuildingDescription& building = user.Metadata().Buildings.Get(id);
      if (building.Group != stage) continue;
      if (buildingsToSkip == 0) return building;
      --buildingsToSkip;
    }
  }
  throw Framework::IndexError(
      fmt::format("No building found for builder {0} with group {1}", builder ? builder->Id() : "", stage));
}

std::int64_t SupplyPriceOf(IUser& user, std::string_view actionId) {
  const ActionDescription& action = user.Metadata().Actions.Get(actionId);
  const auto isSupply = [](const CounterPrice& price) { return price.Counter == "supply"; };
  const auto* const price = TryGet<CounterPrice>(*action.Price, isSupply);
  return price ? price->Amount->GetLong(user) : 0;
}

}  // namespace

std::int64_t BuildingGradeAmount::GetLong(IUser& user) const {
  return user.GetBuilding(Building).GradeIndex.Value();
}

void BuildingGradeAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetBuilding(Building));
}

void BuildingGradeAmount::DeclareFields(Fields<BuildingGradeAmount> fields) {
  fields("building", &BuildingGradeAmount::Building);
}

std::int64_t BuilderMaxQuantityAmount::GetLong(IUser& user) const {
  return user.Metadata().Builders.Count() - 1;
}

// Raids damage the chests in the player's base. What a repair costs depends on one of the base's buildings: for 2
// points of damage, it is a percentage of what the last two upgrades of that building have cost.
std::int64_t BuilderRepairAmount::GetLong(IUser& user) const {
  const int damage = DamageOfChest(user, Chest).DamageAmount.Value();
  if (damage == 0) return 0;

  const BuildingDescription& building = BuildingOfChest(user, Chest->Index());
  const Nesting nesting(building);  // throws an error if the configuration's amounts refer to each other in a circle

  // With five grades, there are four upgrades, and the last one is number 3.
  const int lastUpgrade = building.TotalGrades() - 2;
  const int firstUpgradeToPay = std::max(lastUpgrade - damage + 1, 0);
  std::int64_t priceOfUpgrades = 0;
  for (int upgrade = lastUpgrade; upgrade >= firstUpgradeToPay; --upgrade) {
    priceOfUpgrades += SupplyPriceOf(user, building.Grades[static_cast<std::size_t>(upgrade)].UpgradeAction);
  }
  return priceOfUpgrades * user.GetCounter("builder_repair_price_percentage").Amount() / 100;
}

void BuilderRepairAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&DamageOfChest(user, Chest));
}

void BuilderRepairAmount::DeclareFields(Fields<BuilderRepairAmount> fields) {
  fields("chest", &BuilderRepairAmount::Chest);
}

}  // namespace Zendrik::Shared
