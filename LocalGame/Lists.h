#pragma once

#include <span>
#include <string>

// Lists from Content/Settings/ that the server needs. The build puts them into the program.
namespace Zendrik::LocalGame {

std::span<const std::string> ProfanityRules();
// Players may only have profile pictures from these hosts, because everybody who sees the player loads the picture.
std::span<const std::string> AvatarHosts();

}  // namespace Zendrik::LocalGame
