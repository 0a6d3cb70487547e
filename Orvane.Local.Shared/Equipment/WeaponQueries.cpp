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

// Returns the workshop, whose buildings are the player's weapons.
const BuilderDescription& WeaponBuilder(IUser& user) {
  return user.Metadata().Builders.Get(WeaponBuilderId);
}

// Returns the building in the workshop that becomes this weapon. Weapon 0 is the one with which everybody begins. It
// isn't built, so the result is null.
const BuildingDescription* TryGetWeaponBuilding(IUser& user, int weaponIndex) {
  const std::vector<GradesInterval>& intervals = user.Metadata().Equipment.Get(WeaponEquipmentId).Intervals;
  if (weaponIndex < 0 || weaponIndex >= std::ssize(intervals)) throw Framework::IndexError();
  return user.Metadata().Buildings.TryGet(intervals[static_cast<std::size_t>(weaponIndex)].EquipmentCollectionId);
}

const Requirement& UpgradeRequirement(IUser& user, const Grade& grade) {
  return *user.Metadata().Actions.Get(grade.UpgradeAction).Requirement;
}

}  // namespace

// Returns the weapon that the player can go on building now. Weapons are built in the workshop, like buildings.
BuildingData* TryGetEquipData(IUser& user) {
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    BuildingData& weapon = user.GetBuilding(id);
    const bool canBeUpgraded = !weapon.IsFinalGrade() && UpgradeRequirement(user, weapon.Grade()).IsMet(user);
    if (canBeUpgraded) return &weapon;
  }
  return nullptr;
}

// Weapons are built in the workshop, like buildings. Each observer tells when the player can go on building its weapon.
std::vector<std::unique_ptr<StateObserver>> GetEquipDataObservers(IUser& user) {
  std::vector<std::unique_ptr<StateObserver>> observers;
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    const BuildingData& weapon = user.GetBuilding(id);
    if (!weapon.IsFinalGrade()) observers.push_back(UpgradeRequirement(user, weapon.Grade()).Observe(user));
  }
  return observers;
}

// The player builds each weapon in the workshop, except for the one with which everybody begins. Returns 1 for the
// first that is built there.
std::optional<int> TryGetBuildingIndex(IUser& user, int weaponIndex) {
  const BuildingDescription* const weapon = TryGetWeaponBuilding(user, weaponIndex);
  if (!weapon) return std::nullopt;  // everybody begins with this weapon, so it isn't built

  const std::vector<std::string>& weaponIds = WeaponBuilder(user).Buildings;
  const auto found = std::ranges::find(weaponIds, weapon->Id());
  if (found == weaponIds.end()) return std::nullopt;
  return static_cast<int>(found - weaponIds.begin()) + 1;
}

// Returns the base that the player has to build up before they can build the weapon. In code, a base is a builder.
const BuilderDescription* TryGetRequirementBuilder(IUser& user, int weaponIndex) {
  const BuildingDescription* const weapon = TryGetWeaponBuilding(user, weaponIndex);
  if (!weapon || weapon->Grades.empty()) return nullptr;

  // A weapon is built like a building of a base. Its first upgrade requires a certain grade of such a building.
  const auto* const required = TryGet<BuildingGradeRequirement>(UpgradeRequirement(user, weapon->Grades.front()));
  if (!required) return nullptr;
  const BuilderDescription* lastBase = nullptr;  // if several bases have the building, the last one counts
  for (const BuilderDescription& base : user.Metadata().Builders) {
    if (base.HasBuilding(required->Building)) lastBase = &base;
  }
  return lastBase;
}

// `builder` is a base. The list also has the weapons that the player builds between its buildings.
std::vector<ListedBuilding> GetBuildingsAndEquips(IUser& user, const BuilderDescription& builder) {
  const BuilderDescription& workshop = WeaponBuilder(user);
  if (builder.Buildings.empty()) {
    throw Framework::IndexError(fmt::format("The builder '{}' has no buildings", builder.Id()));
  }

  // The configuration lists all buildings of the game in the order in which they are built. Those of this base begin
  // with its first building, and end where something comes that is neither a part of it nor a weapon.
  std::vector<ListedBuilding> listed;
  for (const BuildingDescription& building : user.Metadata().Buildings) {
    const bool hasBegun = !listed.empty() || building.Id() == builder.Buildings.front();
    if (!hasBegun) continue;
    const bool isEquip = workshop.HasBuilding(building.Id());  // a weapon
    if (!isEquip && !builder.HasBuilding(building.Id())) break;
    listed.push_back({.Building = &building, .IsEquip = isEquip});
  }
  return listed;
}

// Returns a stat of this piece of equipment after `gradeIndex` upgrades. Only for the weapon's power, `gradeIndex` says
// which weapon is meant: 0 is the one with which everybody begins.
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 const EquipmentData& equipment,
                                                 const Framework::StructuredLogger& logger) {
  const bool isWeapon = equipment.Description.Id() == WeaponEquipmentId;
  // Three tables say what each upgrade adds to the stats: "weapon", "equipment" for clothes, and "builder" for
  // buildings.
  const auto& upgradeEffects = user.Metadata().StatMapDescriptions;
  const StatsMapDescription& ownUpgrades = upgradeEffects.Get(isWeapon ? "weapon" : "equipment");

  // Weapons are built like buildings, so what they add to the power stands in the table for buildings.
  if (isWeapon && statType == "power") {
    return TryGetWeaponPowerStatAmount(user, gradeIndex, statType, upgradeEffects.Get("builder"), logger);
  }

  // Players do some damage even without any upgrade. The screens show it as a part of the weapon's damage.
  const std::int64_t baseDamage = statType == "damage" ? user.GetCounter("base_damage").Amount() : 0;
  return TryGetItemStatAmount(user, gradeIndex, statType, isWeapon ? baseDamage : 0, ownUpgrades, equipment);
}

// Adds what the first `gradeIndex` upgrades bring to `baseStatValue`. Only upgrades that change this stat are counted.
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 std::int64_t baseStatValue, const StatsMapDescription& statMap,
                                                 const EquipmentData& equipment) {
  // If the next upgrade of a piece doesn't change the stat, the piece doesn't have this stat. A piece with its last
  // grade has no next upgrade, so this isn't checked.
  const bool hasStat = equipment.IsFinalGrade() || statMap.TryGetStat(equipment.Grade().UpgradeAction, statType);
  if (!hasStat) return std::nullopt;

  auto value = static_cast<double>(baseStatValue);
  int upgradesLeft = gradeIndex;
  bool doAllChangeStat = true;
  for (const GradesInterval& interval : equipment.Description.Intervals) {
    for (const Grade& grade : interval.Grades) {
      if (upgradesLeft == 0) return Framework::ToInteger(value);
      if (const StatModifier* const modifier = statMap.TryGetStat(grade.UpgradeAction, statType)) {
        value += modifier->Amount->GetDouble(user);
        --upgradesLeft;
      } else {
        doAllChangeStat = false;  // this upgrade doesn't count as one
      }
    }
  }

  // The last grade usually has no upgrade. So the loop has returned there at the latest, and only comes to its end if
  // `gradeIndex` is too high. It is different if every grade has an upgrade: then this is the value after the last one.
  if (!doAllChangeStat || upgradesLeft > 0) return std::nullopt;
  return Framework::ToInteger(value);
}

// Adds up what this weapon, and those built in the workshop before it, bring for the stat. Weapon 0 is the one with
// which everybody begins.
std::optional<std::int64_t> TryGetWeaponPowerStatAmount(IUser& user, int weaponIndex, const std::string& statType,
                                                        const StatsMapDescription& statMap,
                                                        const Framework::StructuredLogger& logger) {
  // The weapon's place in the workshop, counted from 1, is also the number of weapons that have to be added up.
  const std::optional<int> weaponCount = TryGetBuildingIndex(user, weaponIndex);
  if (!weaponCount) return std::nullopt;  // everybody begins with this weapon, so it isn't built
  const auto refuse = [&](std::string_view id, std::string_view why) {
    logger.Write(
        {Framework::LogLevel::Warning, fmt::format("Invalid state building.Grades in {}, {}", id, why), nullptr});
    return std::nullopt;
  };

  double sum = 0;
  int weaponsLeft = *weaponCount;
  for (const std::string& id : WeaponBuilder(user).Buildings) {
    const std::vector<Grade>& grades = user.Metadata().Buildings.Get(id).Grades;
    if (grades.size() < 2) return refuse(id, "number of building grades less than 2.");
    if (weaponsLeft == 0) break;  // only now, so a mistake in the next weapon is refused, too
    --weaponsLeft;

    // Only the last upgrade, which finishes the weapon, adds to the stat. It is the action of the last grade but one,
    // from which it leads to the last. That one can't be upgraded, so its action is "empty".
    if (grades.back().UpgradeAction != "empty") return refuse(id, "the last upgrade action is not empty.");
    const Grade& lastButOne = grades[grades.size() - 2];
    if (const StatModifier* const modifier = statMap.TryGetStat(lastButOne.UpgradeAction, statType)) {
      sum += modifier->Amount->GetDouble(user);
    }
  }
  return Framework::ToInteger(sum);
}

}  // namespace Zendrik::Shared
