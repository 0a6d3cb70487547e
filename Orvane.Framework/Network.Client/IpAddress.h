#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>

struct sockaddr_storage;

namespace Framework {

enum class AddressFamily { IPv4, IPv6 };

struct IpAddress {
  AddressFamily Family = AddressFamily::IPv4;
  std::array<std::uint8_t, 16> Octets{};  // an IPv4 address fills the first four
  std::uint32_t Scope = 0;                // for a link-local IPv6 address, which network interface it belongs to

  // Reads "127.0.0.1" or "::1", for example, but no host's name.
  static std::optional<IpAddress> Parse(const std::string& text);
  static IpAddress Loopback(AddressFamily family);
  static IpAddress FromSocket(const sockaddr_storage& address);
  sockaddr_storage ToSocket(std::uint16_t port) const;
  std::string ToString() const;

  auto operator<=>(const IpAddress&) const = default;
};

}  // namespace Framework
