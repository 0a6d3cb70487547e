#pragma once

#include <fmt/format.h>

#include <string_view>

#include "Engine/Log/Log.h"

// Logs errors together with the part of the client that they come from. ClientDebug::Network.LogError("Lost") logs
// "[network_error] Lost".
namespace Engine {

class CustomDebug {
 public:
  explicit constexpr CustomDebug(std::string_view id) : _id(id) {}

  void LogError(std::string_view message) const { Log::Error(fmt::format("[{}_error] {}", _id, message)); }

 private:
  std::string_view _id;
};

namespace ClientDebug {

inline constexpr CustomDebug Client("client");
inline constexpr CustomDebug Server("server");
inline constexpr CustomDebug Test("test");
inline constexpr CustomDebug Sr("sr");
inline constexpr CustomDebug Network("network");
inline constexpr CustomDebug Loading("loading");
inline constexpr CustomDebug Timeline("timeline");
inline constexpr CustomDebug Entity("entity");
inline constexpr CustomDebug EntityPing("entity_ping");
inline constexpr CustomDebug Analytics("analytics");

}  // namespace ClientDebug

}  // namespace Engine
