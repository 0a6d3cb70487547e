#pragma once

#include <span>
#include <string>

// Lists from Content/Settings/ that the server needs. The build puts them into the program.
namespace Zendrik::LocalGame {

// Returns the rules that find bad language in names and messages.
std::span<const std::string> ProfanityRules();
// Returns the hosts from which players may have their profile pictures, such as those of social networks. Other hosts
// are refused, because everybody who sees the player loads the picture from there.
std::span<const std::string> AvatarHosts();

}  // namespace Zendrik::LocalGame
