#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Framework/Network.Client/IpAddress.h"

namespace Engine {

// The machine and the port that a URL leads to.
struct UrlHost {
  std::string Name;  // an IPv6 address without its brackets
  std::uint16_t Port;

  // Throws a FormatError if the text is not a URL.
  static UrlHost Of(const std::string& url);
};

// Finds out whether a machine can be reached. A normal ping needs special rights, so this one tries to connect to a TCP
// port instead. Even if the machine refuses the connection, it has answered.
class Ping {
 public:
  Ping(const Framework::IpAddress& address, std::uint16_t port);
  ~Ping();
  Ping(const Ping&) = delete;
  Ping& operator=(const Ping&) = delete;

  // Returns nothing if there is no answer yet. It never waits.
  std::optional<bool> IsAnswered();

 private:
  int _socket;
  int _outcome;  // the error code of the connection; 0 if it was accepted, and EINPROGRESS as long as nothing is known
};

}  // namespace Engine
