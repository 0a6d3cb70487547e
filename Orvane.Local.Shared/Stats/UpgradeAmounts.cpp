#include "Orvane.Local.Shared/Stats/UpgradeAmounts.h"

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t UpgradeStatAmount::GetLong(IUser& user) const {
  return Framework::ToInteger(GetDouble(user));
}

void UpgradeStatAmount::DeclareFields(Fields<UpgradeStatAmount> fields) {
  fields("stat_map", &UpgradeStatAmount::StatMap);
  fields("stat", &UpgradeStatAmount::Stat);
}

void UpgradeStatAmount::AddUpgrade(double& sum, IUser& user, const StatsMapDescription& upgradeEffects,
                                   const std::string& upgradeAction) const {
  const Nesting nesting(upgradeEffects);  // throws an error if these amounts refer to each other in a circle
  const StatModifier* const modifier = upgradeEffects.TryGetStat(upgradeAction, Stat);
  if (modifier) sum += modifier->Amount->GetDouble(user);
}

// Returns how much the upgrades of all buildings together have added to `Stat`, which is "health", for example. StatMap
// is the id of the list that says what each upgrade adds.
double BuilderStatAmount::GetDouble(IUser& user) const {
  const StatsMapDescription& upgradeEffects = user.Metadata().StatMapDescriptions.Get(StatMap);
  double sum = 0;
  for (const BuilderDescription& builder : user.Metadata().Builders) {
    for (const std::string& id : builder.Buildings) {
      const BuildingData& building = user.GetBuilding(id);
      const int gradesReached = building.GradeIndex.Value();
      if (gradesReached > building.Description.TotalGrades()) throw Framework::IndexError();
      for (int grade = 0; grade < gradesReached; ++grade) {
        AddUpgrade(sum, user, upgradeEffects,
                   building.Description.Grades[static_cast<std::size_t>(grade)].UpgradeAction);
      }
    }
  }
  return sum;
}

void BuilderStatAmount::CollectInfluences(IUser& user, Influences& influences) const {
  for (const BuilderDescription& builder : user.Metadata().Builders) {
    for (const std::string& id : builder.Buildings) influences.push_back(&user.GetBuilding(id));
  }
}

// Returns how much the upgrades of all equipment together have added to `Stat`, which is "health", for example. StatMap
// is the id of the list that says what each upgrade adds.
double EquipmentStatAmount::GetDouble(IUser& user) const {
  const StatsMapDescription& upgradeEffects = user.Metadata().StatMapDescriptions.Get(StatMap);
  double sum = 0;
  for (const auto& [description, equipment] : user.Equipment()) {
    const int gradesReached = equipment.GradeIndex.Value();
    for (int grade = 0; grade < gradesReached; ++grade) {
      AddUpgrade(sum, user, upgradeEffects, description.GetGrade(grade).UpgradeAction);
    }
  }
  return sum;
}

void EquipmentStatAmount::CollectInfluences(IUser& user, Influences& influences) const {
  for (const auto& [description, equipment] : user.Equipment()) influences.push_back(&equipment);
}

}  // namespace Zendrik::Shared
