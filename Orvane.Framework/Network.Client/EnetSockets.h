#pragma once

#include <enet/enet.h>

#include <atomic>
#include <functional>
#include <span>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// ENet over IPv4 and IPv6. The library itself knows IPv4 only, but calls its socket functions through the dynamic
// linker, so that the ones defined here take their place.
namespace Framework {

// What ENet takes for the address. An IPv6 address stands behind a number that no IPv4 address has.
ENetAddress ToEnetAddress(const IpAddress& address, std::uint16_t port);

// A host with packet checksums, which reaches both families where the system knows both. With an address it listens
// there, without one it takes any free port; of IPv6 addresses it hears those that this program has named. Throws when
// the system refuses, or doesn't know the family.
ENetHost* CreateEnetHost(AddressFamily family, const ENetAddress* address, std::size_t peerLimit,
                         std::size_t channelLimit);

// Does nothing when ENet refuses.
void SendReliable(ENetPeer& peer, std::uint8_t channel, std::span<const std::uint8_t> bytes);

// Whether nothing is under way, and hasn't been for some milliseconds. Until something is sent or comes, ENet then has
// only pings to think of, twice a second: it needs to be served no more often than every QuietTime milliseconds.
bool IsQuiet(const ENetHost& host);
inline constexpr int QuietTime = 100;

// For a program that plays both ends frame by frame: what ENet takes for the time, in milliseconds, so that it gives up
// no line for a frame that took seconds. 0 stands for the system's clock.
extern std::atomic<std::uint32_t> LineTime;

// For tests: gets every datagram in place of the system, and sends it late, twice or never. Set while no host exists.
struct Datagram {
  ENetSocket Socket;
  ENetAddress Address;
  Bytes Data;

  void Send() const;
};
extern std::function<void(Datagram)> DatagramInterceptor;

}  // namespace Framework
