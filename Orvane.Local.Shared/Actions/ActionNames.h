#pragma once

#include <string>
#include <string_view>

// The ids of the actions by which story lines steer the board; the configuration has one for each that they name.
namespace Zendrik::Shared::ActionNameWrapper {

std::string GetActionIdSetTileWeightOneAndOtherZero(std::string_view tileId, std::string_view subTileId);
// By the card's position among all cards; -1 stands for an unknown one.
std::string GetActionIdOverrideChanceCard(std::string_view chanceId);
std::string GetActionIdResetOverrideChanceCard();

}  // namespace Zendrik::Shared::ActionNameWrapper
