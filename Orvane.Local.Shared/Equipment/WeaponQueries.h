#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Logging/StructuredLogger.h"
#include "Orvane.Local.Shared/Observers/Observer.h"

// Answers the screens' questions about the player's weapon, and about what upgrades of equipment bring.
//
// The player builds weapons in the workshop, part by part, like the buildings of a base. So the workshop is a builder
// with the id "equips_0", and each weapon is one of its buildings, such as "weapon_crossbow_basic". When such a
// building is finished, the character takes up the weapon: the equipment "equipment_weapon" reaches its next grade. The
// grades of this equipment are divided into intervals, one for each weapon. `weaponIndex` is the index of an interval:
// 0 is the weapon with which everybody begins. If there is no such weapon, the functions throw an IndexError.
namespace Zendrik::Shared {

inline constexpr std::string_view WeaponEquipmentId = "equipment_weapon";
inline constexpr std::string_view WeaponBuilderId = "equips_0";

// Returns the weapon that the player can go on building now.
BuildingData* TryGetEquipData(IUser& user);
// The observers tell when TryGetEquipData may return another weapon. The caller has to activate them.
std::vector<std::unique_ptr<StateObserver>> GetEquipDataObservers(IUser& user);
// Returns 1 for the first weapon that is built in the workshop, and nothing for the one with which everybody begins.
std::optional<int> TryGetBuildingIndex(IUser& user, int weaponIndex);
// Returns the base that the player has to build up before they can build the weapon.
const BuilderDescription* TryGetRequirementBuilder(IUser& user, int weaponIndex);

struct ListedBuilding {
  const BuildingDescription* Building;
  bool IsEquip;  // true for a weapon
};
// The buildings of a base, and the weapons that the player builds in between, in the order in which they are built.
std::vector<ListedBuilding> GetBuildingsAndEquips(IUser& user, const BuilderDescription& builder);

// Returns a stat, such as "power", after `gradeIndex` upgrades, or nothing if this piece doesn't have the stat. For the
// power of the weapon, `gradeIndex` says which weapon is meant: 0 is the one with which everybody begins.
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 const EquipmentData& equipment,
                                                 const Framework::StructuredLogger& logger);
// Returns `baseStatValue`, and what `statMap` adds for each of the first `gradeIndex` upgrades.
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 std::int64_t baseStatValue, const StatsMapDescription& statMap,
                                                 const EquipmentData& equipment);
// Adds up what the weapons from the workshop bring for a stat, up to this weapon: 2 means the first two that can be
// built. `statMap` says what each of them brings. Returns nothing for 0. Also returns nothing if the configuration of a
// weapon is wrong, and logs a warning.
std::optional<std::int64_t> TryGetWeaponPowerStatAmount(IUser& user, int weaponIndex, const std::string& statType,
                                                        const StatsMapDescription& statMap,
                                                        const Framework::StructuredLogger& logger);

}  // namespace Zendrik::Shared
