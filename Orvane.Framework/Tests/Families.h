#pragma once

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Orvane.Framework/Network.Client/IpAddress.h"

namespace Framework {

// Many containers have no IPv6.
inline bool HasLoopback(AddressFamily family) {
  const sockaddr_storage address = IpAddress::Loopback(family).ToSocket(0);
  const int probe = socket(address.ss_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool isThere = probe >= 0 && bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  if (probe >= 0) close(probe);
  return isThere;
}

// For the constructor of a fixture: skips the test where the family is missing, and lets the fixture be made for IPv4.
inline AddressFamily FamilyOrSkip(AddressFamily family) {
  if (HasLoopback(family)) return family;
  [] { GTEST_SKIP() << "This machine has no IPv6."; }();
  return AddressFamily::IPv4;
}

}  // namespace Framework
