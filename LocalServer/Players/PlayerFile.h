#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <string>

// Accounts are called "player1", "player2" and so on, and their public ids follow from that.
namespace LocalServer {

inline constexpr std::int64_t FirstPublicId = 100'000;

inline std::string PlayerFileOf(const std::string& uid) {
  return uid + ".player";
}

inline std::int64_t PublicIdOf(const std::string& uid) {
  return FirstPublicId + std::atoi(uid.c_str() + std::min(uid.size(), uid.find_first_of("0123456789")));
}

inline std::string UidOf(std::int64_t publicId) {
  return "player" + std::to_string(publicId - FirstPublicId);
}

}  // namespace LocalServer
