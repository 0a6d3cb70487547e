#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Framework/Network.Client/IpAddress.h"

namespace Engine {

struct UrlHost {
  std::string Name;  // an IPv6 address without its brackets
  std::uint16_t Port;

  // Throws a FormatError for what is no URL.
  static UrlHost Of(const std::string& url);
};

// Finds out whether a machine can be reached, without the rights that an echo request needs: it knocks at a TCP port.
// A machine that refuses has answered too.
class Ping {
 public:
  Ping(const Framework::IpAddress& address, std::uint16_t port);
  ~Ping();
  Ping(const Ping&) = delete;
  Ping& operator=(const Ping&) = delete;

  // Nothing while it is not known. It does not wait.
  std::optional<bool> IsAnswered();

 private:
  int _socket;
  int _outcome;  // as errno
};

}  // namespace Engine
