#pragma once

#include <string>
#include <string_view>

namespace Network {

// The parts of the session with the game server: signing in, looking up addresses, the host, and the connection of the
// user's peer. Each error names the part that has failed.
enum class NetworkSource { Auth, Dns, Host, User };

std::string_view IdOf(NetworkSource source);
std::string ToString(NetworkSource source);

// Returns whether the game may have to be loaded again when this part fails.
constexpr bool IsCritical(NetworkSource source) {
  return source == NetworkSource::User;
}

}  // namespace Network
