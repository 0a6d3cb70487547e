#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Logging/StructuredLogger.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseRequirements.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

const BuilderDescription& WeaponBuilder(IUser& user) {
  return user.Metadata().Builders.Get(WeaponBuilderId);
}

const BuildingDescription* TryGetIntervalBuilding(IUser& user, int intervalIndex) {
  const std::vector<GradesInterval>& intervals = user.Metadata().Equipment.Get(WeaponEquipmentId).Intervals;
  if (intervalIndex < 0 || intervalIndex >= std::ssize(intervals)) throw Framework::IndexError();
  return user.Metadata().Buildings.TryGet(intervals[static_cast<std::size_t>(intervalIndex)].EquipmentCollectionId);
}

const Requirement& UpgradeRequirement(IUser& user, const Grade& grade) {
  return *user.Metadata().Actions.Get(grade.UpgradeAction).Requirement;
}

}  // namespace

BuildingData* TryGetEquipData(IUser& user) {
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    BuildingData& building = user.GetBuilding(id);
    if (!building.IsFinalGrade() && UpgradeRequirement(user, building.Grade()).IsMet(user)) return &building;
  }
  return nullptr;
}

std::vector<std::unique_ptr<StateObserver>> GetEquipDataObservers(IUser& user) {
  std::vector<std::unique_ptr<StateObserver>> observers;
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    const BuildingData& building = user.GetBuilding(id);
    if (!building.IsFinalGrade()) observers.push_back(UpgradeRequirement(user, building.Grade()).Observe(user));
  }
  return observers;
}

std::optional<int> TryGetBuildingIndex(IUser& user, int intervalIndex) {
  const BuildingDescription* building = TryGetIntervalBuilding(user, intervalIndex);
  if (!building) return std::nullopt;
  const std::vector<std::string>& ids = WeaponBuilder(user).Buildings;
  const auto found = std::ranges::find(ids, building->Id());
  if (found == ids.end()) return std::nullopt;
  return static_cast<int>(found - ids.begin()) + 1;
}

const BuilderDescription* TryGetRequirementBuilder(IUser& user, int intervalIndex) {
  const BuildingDescription* building = TryGetIntervalBuilding(user, intervalIndex);
  if (!building || building->Grades.empty()) return nullptr;
  const auto* required = TryGet<BuildingGradeRequirement>(UpgradeRequirement(user, building->Grades.front()));
  if (!required) return nullptr;

  const BuilderDescription* last = nullptr;
  for (const BuilderDescription& builder : user.Metadata().Builders) {
    if (builder.HasBuilding(required->Building)) last = &builder;
  }
  return last;
}

std::vector<ListedBuilding> GetBuildingsAndEquips(IUser& user, const BuilderDescription& builder) {
  const BuilderDescription& weapon = WeaponBuilder(user);
  if (builder.Buildings.empty())
    throw Framework::IndexError(fmt::format("The builder '{}' has no buildings", builder.Id()));

  std::vector<ListedBuilding> listed;
  for (const BuildingDescription& building : user.Metadata().Buildings) {
    if (listed.empty() && building.Id() != builder.Buildings.front()) continue;
    const bool isEquip = weapon.HasBuilding(building.Id());
    if (!isEquip && !builder.HasBuilding(building.Id())) break;
    listed.push_back({&building, isEquip});
  }
  return listed;
}

std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 const EquipmentData& equipment,
                                                 const Framework::StructuredLogger& logger) {
  const bool isWeapon = equipment.Description.Id() == WeaponEquipmentId;
  const auto& maps = user.Metadata().StatMapDescriptions;
  const StatsMapDescription& map = maps.Get(isWeapon ? "weapon" : "equipment");
  const std::int64_t base = statType == "damage" ? user.GetCounter("base_damage").Amount() : 0;
  if (isWeapon && statType == "power")
    return TryGetWeaponPowerStatAmount(user, gradeIndex, statType, maps.Get("builder"), logger);
  return TryGetItemStatAmount(user, gradeIndex, statType, isWeapon ? base : 0, map, equipment);
}

std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 std::int64_t baseStatValue, const StatsMapDescription& statMap,
                                                 const EquipmentData& equipment) {
  // The last grade has no upgrade that could name the stat.
  if (!equipment.IsFinalGrade() && !statMap.TryGetStat(equipment.Grade().UpgradeAction, statType)) return std::nullopt;

  auto value = static_cast<double>(baseStatValue);
  bool allFound = true;
  for (const GradesInterval& interval : equipment.Description.Intervals) {
    for (const Grade& grade : interval.Grades) {
      if (gradeIndex == 0) return Framework::ToInteger(value);
      // An upgrade that doesn't touch the stat doesn't count.
      if (const StatModifier* modifier = statMap.TryGetStat(grade.UpgradeAction, statType)) {
        value += modifier->Amount->GetDouble(user);
        --gradeIndex;
      } else {
        allFound = false;
      }
    }
  }
  if (!allFound || gradeIndex > 0) return std::nullopt;
  return Framework::ToInteger(value);
}

std::optional<std::int64_t> TryGetWeaponPowerStatAmount(IUser& user, int intervalIndex, const std::string& statType,
                                                        const StatsMapDescription& statMap,
                                                        const Framework::StructuredLogger& logger) {
  const std::optional<int> count = TryGetBuildingIndex(user, intervalIndex);
  if (!count) return std::nullopt;

  double sum = 0;
  int left = *count;
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    const auto refuse = [&](std::string_view why) {
      logger.Write(
          {Framework::LogLevel::Warning, fmt::format("Invalid state building.Grades in {}, {}", id, why), nullptr});
      return std::nullopt;
    };
    const std::vector<Grade>& grades = user.Metadata().Buildings.Get(id).Grades;
    if (grades.size() < 2) return refuse("number of building grades less than 2.");
    if (left-- == 0) break;
    if (grades.back().UpgradeAction != "empty") return refuse("the last upgrade action is not empty.");
    const Grade& completing = grades[grades.size() - 2];
    if (const StatModifier* modifier = statMap.TryGetStat(completing.UpgradeAction, statType)) {
      sum += modifier->Amount->GetDouble(user);
    }
  }
  return Framework::ToInteger(sum);
}

}  // namespace Zendrik::Shared
