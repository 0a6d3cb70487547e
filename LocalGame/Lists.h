#pragma once

#include <span>
#include <string>

// The lists of Content/Settings/ that a server needs, compiled in.
namespace Zendrik::LocalGame {

std::span<const std::string> ProfanityRules();
// Where a player's picture may lie: everybody who sees the player fetches it from there.
std::span<const std::string> AvatarHosts();

}  // namespace Zendrik::LocalGame
