#include "Orvane.Local.Shared/Base/BaseAmounts.h"

#include <fmt/format.h>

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

// Chests 0 and 1 both stand for the first building of the damaged group.
const BuildingDescription& BuildingOfChest(IUser& user, int chest) {
  const BuildingDamageData& damage = user.RaidChestsDamage();
  const BuilderDescription* builder = damage.DamagedBuilder.Value();
  const int group = damage.LastDamageBuildingGroup.Value();
  if (builder) {
    for (const std::string& id : builder->Buildings) {
      const BuildingDescription& building = user.Metadata().Buildings.Get(id);
      if (building.Group == group && --chest < 1) return building;
    }
  }
  throw Framework::IndexError(
      fmt::format("No building found for builder {0} with group {1}", builder ? builder->Id() : "", group));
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

std::int64_t BuilderRepairAmount::GetLong(IUser& user) const {
  int damage = DamageOfChest(user, Chest).DamageAmount.Value();
  if (damage == 0) return 0;
  const BuildingDescription& building = BuildingOfChest(user, Chest->Index());
  const Nesting nesting(building);
  std::int64_t sum = 0;
  for (int grade = building.TotalGrades() - 2; grade >= 0 && damage > 0; --grade, --damage) {
    const ActionDescription& upgrade =
        user.Metadata().Actions.Get(building.Grades[static_cast<std::size_t>(grade)].UpgradeAction);
    const auto* supply =
        TryGet<CounterPrice>(*upgrade.Price, [](const CounterPrice& price) { return price.Counter == "supply"; });
    if (supply) sum += supply->Amount->GetLong(user);
  }
  return sum * user.GetCounter("builder_repair_price_percentage").Amount() / 100;
}

void BuilderRepairAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&DamageOfChest(user, Chest));
}

void BuilderRepairAmount::DeclareFields(Fields<BuilderRepairAmount> fields) {
  fields("chest", &BuilderRepairAmount::Chest);
}

}  // namespace Zendrik::Shared
