#pragma once

#include <string>
#include <string_view>

namespace Network {

// Where something comes from or goes to: a part of the session that fails, or the peer of a message.
enum class NetworkSource { Auth, Dns, Host, User };

std::string_view IdOf(NetworkSource source);
std::string ToString(NetworkSource source);

// Its failures may stop the game.
constexpr bool IsCritical(NetworkSource source) {
  return source == NetworkSource::User;
}

}  // namespace Network
