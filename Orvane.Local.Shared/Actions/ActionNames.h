#pragma once

#include <string>
#include <string_view>

// The ids of the actions with which lessons control the board, for example so that the next roll leads to a chest.
// Actions that are missing in the configuration can't be used.
namespace Zendrik::Shared::ActionNameWrapper {

// Returns the id of the action after which rolls lead to tiles of the kind tileId if they can. Some kinds of tiles
// turn into another kind when the player gets there. subTileId says into which one; "none" leaves it to chance.
std::string GetActionIdSetTileWeightOneAndOtherZero(std::string_view tileId, std::string_view subTileId);
// Returns the id of the action that makes this chance card the next one that the player draws. The id contains the
// card's number in the list of all chance cards, or -1 if there is no such card.
std::string GetActionIdOverrideChanceCard(std::string_view chanceId);
// Returns the id of the action that lets chance cards come at random again.
std::string GetActionIdResetOverrideChanceCard();

}  // namespace Zendrik::Shared::ActionNameWrapper
