/*
 * Builds action ids as texts that have to match the ids in the configuration letter for letter.
 */
#include "Orvane.Local.Shared/Actions/ActionNames.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardsHelper.h"

namespace Zendrik::Shared::ActionNameWrapper {

std::string GetActionIdSetTileWeightOneAndOtherZero(std::string_view tileId, std::string_view subTileId) {
  return fmt::format("ACTION_{}_{}_SET_TILE_WEIGHT_ONE_AND_OTHER_ZERO", tileId, subTileId);
}

std::string GetActionIdOverrideChanceCard(std::string_view chanceId) {
  const auto& cards = ChanceCardsHelper::ALL_CARDS;
  const auto found = std::ranges::find(cards, chanceId);
  // Counts from 0, so the first card gives "ACTION_0_OVERRIDE_CHANCE_CARD". An unknown card gives
  // -1 and still a well-formed id, not an error.
  const auto position = found == cards.end() ? -1 : found - cards.begin();
  return fmt::format("ACTION_{0}_OVERRIDE_CHANCE_CARD", position);
}

std::string GetActionIdResetOverrideChanceCard() {
  return "ACTION_RESET_OVERRIDE_CHANCE_CARD";
}

}  // namespace Zendrik::Shared::ActionNameWrapper
