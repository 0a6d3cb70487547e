#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <string>

// Each player has two ids. Their account is called "player1", "player2" and so on (uid). Other players know them by a
// number (public id), which is FirstPublicId plus the account's number.
namespace LocalServer {

inline constexpr std::int64_t FirstPublicId = 100'000;

inline std::string PlayerFileOf(const std::string& uid) {
  return uid + ".player";
}

inline std::int64_t PublicIdOf(const std::string& uid) {
  const std::size_t numberStart = std::min(uid.size(), uid.find_first_of("0123456789"));
  return FirstPublicId + std::atoi(uid.c_str() + numberStart);
}

inline std::string UidOf(std::int64_t publicId) {
  return "player" + std::to_string(publicId - FirstPublicId);
}

}  // namespace LocalServer
