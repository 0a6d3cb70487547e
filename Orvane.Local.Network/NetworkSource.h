#pragma once

#include <string>
#include <string_view>

namespace Network {

// The parts of the session: signing in, looking up addresses, the host, and the connection of the user's peer. It says
// which part an error comes from, and which peer a message goes to. User is the only peer.
enum class NetworkSource { Auth, Dns, Host, User };

std::string_view IdOf(NetworkSource source);
std::string ToString(NetworkSource source);

// Returns whether the game may have to be loaded again when this part fails.
constexpr bool IsCritical(NetworkSource source) {
  return source == NetworkSource::User;
}

}  // namespace Network
