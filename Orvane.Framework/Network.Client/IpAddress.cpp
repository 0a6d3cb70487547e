/*
 * Converts IP addresses between text, the system's socket structures and IpAddress, whose octets
 * stay in network byte order throughout, so they are copied without swapping.
 */
#include "Orvane.Framework/Network.Client/IpAddress.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cstring>

namespace Framework {

std::optional<IpAddress> IpAddress::Parse(const std::string& text) {
  IpAddress address;
  const bool isIPv4 = inet_pton(AF_INET, text.c_str(), address.Octets.data()) == 1;
  if (isIPv4) return address;

  // IPv6 text always contains a colon, so the attempt above can't have taken it for IPv4. Scope
  // stays 0, because inet_pton refuses a suffix such as "%eth0".
  address.Family = AddressFamily::IPv6;
  const bool isIPv6 = inet_pton(AF_INET6, text.c_str(), address.Octets.data()) == 1;
  if (isIPv6) return address;
  return std::nullopt;
}

IpAddress IpAddress::Loopback(AddressFamily family) {
  if (family == AddressFamily::IPv4) return {family, {127, 0, 0, 1}};
  IpAddress address{family};
  address.Octets.back() = 1;
  return address;
}

IpAddress IpAddress::FromSocket(const sockaddr_storage& address) {
  IpAddress result;
  if (address.ss_family == AF_INET6) {
    const auto& v6 = reinterpret_cast<const sockaddr_in6&>(address);
    result.Family = AddressFamily::IPv6;
    result.Scope = v6.sin6_scope_id;
    std::memcpy(result.Octets.data(), &v6.sin6_addr, 16);
  } else {
    // The other twelve octets stay zero. The comparison of two addresses covers all sixteen, so
    // leftovers there would make equal IPv4 addresses differ.
    std::memcpy(result.Octets.data(), &reinterpret_cast<const sockaddr_in&>(address).sin_addr, 4);
  }
  return result;
}

sockaddr_storage IpAddress::ToSocket(std::uint16_t port) const {
  sockaddr_storage result{};
  if (Family == AddressFamily::IPv6) {
    auto& v6 = reinterpret_cast<sockaddr_in6&>(result);
    v6.sin6_family = AF_INET6;
    // Unlike the octets, the port comes in the machine's own byte order.
    v6.sin6_port = htons(port);
    v6.sin6_scope_id = Scope;
    std::memcpy(&v6.sin6_addr, Octets.data(), 16);
  } else {
    auto& v4 = reinterpret_cast<sockaddr_in&>(result);
    v4.sin_family = AF_INET;
    v4.sin_port = htons(port);
    std::memcpy(&v4.sin_addr, Octets.data(), 4);
  }
  return result;
}

std::string IpAddress::ToString() const {
  // Has room for the longest text of either family and its final zero. Scope isn't written, so
  // addresses that differ only in it look alike.
  char text[INET6_ADDRSTRLEN];
  return inet_ntop(Family == AddressFamily::IPv6 ? AF_INET6 : AF_INET, Octets.data(), text, sizeof text);
}

}  // namespace Framework
