/*
 * Picks a chest's repair action from a table, limiting the number to the table's positions first.
 */
#include "Orvane.Local.Shared/Descriptions/Consts.h"

#include <algorithm>

namespace Zendrik::Shared::Consts {

std::string_view Actions::GetRepairAction(int chestNumber) {
  constexpr std::string_view actions[] = {"building_repair_1", "building_repair_2", "building_repair_3",
                                          "building_repair_4"};
  // Four ids give 3, so chest 9 gets "building_repair_4".
  constexpr int lastChest = std::size(actions) - 1;
  return actions[std::clamp(chestNumber, 0, lastChest)];
}

}  // namespace Zendrik::Shared::Consts
