#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Logging/StructuredLogger.h"
#include "Orvane.Local.Shared/Observers/Observer.h"

// What the screens ask about the weapon and the stats of equipment.
//
// The weapon is upgraded in two ways. As equipment it has grades; and each interval of those belongs to a building of
// a builder of its own, whose id stands in the interval in place of a set's. An index outside the weapon's intervals
// throws an IndexError.
namespace Zendrik::Shared {

inline constexpr std::string_view WeaponEquipmentId = "equipment_weapon";
inline constexpr std::string_view WeaponBuilderId = "equips_0";

// The first of the weapon's buildings whose upgrade's requirement is met, or null.
BuildingData* TryGetEquipData(IUser& user);
// Of those requirements, for each building that has an upgrade left.
std::vector<std::unique_ptr<StateObserver>> GetEquipDataObservers(IUser& user);
// Which of the weapon's buildings that of the interval is, from 1 on.
std::optional<int> TryGetBuildingIndex(IUser& user, int intervalIndex);
// The builder that has to get on before the weapon can reach the interval, or null.
const BuilderDescription* TryGetRequirementBuilder(IUser& user, int intervalIndex);

struct ListedBuilding {
  const BuildingDescription* Building;
  bool IsEquip;  // one of the weapon's
};
// The builder's buildings and the weapon's among them, in the order of the configuration, up to the first that is
// neither.
std::vector<ListedBuilding> GetBuildingsAndEquips(IUser& user, const BuilderDescription& builder);

// A stat of the item after that many upgrades. For the weapon's "power" the index is that of an interval.
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 const EquipmentData& equipment,
                                                 const Framework::StructuredLogger& logger);
std::optional<std::int64_t> TryGetItemStatAmount(IUser& user, int gradeIndex, const std::string& statType,
                                                 std::int64_t baseStatValue, const StatsMapDescription& statMap,
                                                 const EquipmentData& equipment);
// What completing the weapon's buildings gives, up to and with that of the interval.
std::optional<std::int64_t> TryGetWeaponPowerStatAmount(IUser& user, int intervalIndex, const std::string& statType,
                                                        const StatsMapDescription& statMap,
                                                        const Framework::StructuredLogger& logger);

}  // namespace Zendrik::Shared
