#pragma once

#include <enet/enet.h>

#include <atomic>
#include <functional>
#include <span>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"

// Makes ENet work over IPv6. The library itself knows only IPv4, but all it does with sockets goes through a few
// functions, such as enet_socket_send. EnetSockets.cpp defines functions of the same names, and the dynamic linker
// makes ENet call these instead of its own.
namespace Framework {

// An ENetAddress only has room for an IPv4 address. For an IPv6 address, the result contains a number instead, such as
// 0.0.0.1, and EnetSockets.cpp remembers the address for which it stands.
ENetAddress ToEnetAddress(const IpAddress& address, std::uint16_t port);

// A host is ENet's word for a socket with all its connections. A server passes the `address` at which it wants to be
// reached. A client passes null, and gets any free port. Throws an error if the system doesn't know this address
// family, or refuses the socket.
//
// The host reaches IPv4 and IPv6 addresses, if the system knows both. But it ignores packets from an IPv6 address that
// was never passed to ToEnetAddress, because ENet has no number for this address.
ENetHost* CreateEnetHost(AddressFamily family, const ENetAddress* address, std::size_t peerLimit,
                         std::size_t channelLimit);

// Repeats the packet until the other side has received it. Does nothing if ENet refuses the packet.
void SendReliable(ENetPeer& peer, std::uint8_t channel, std::span<const std::uint8_t> bytes);

// True if nothing is being sent, and nothing has arrived for some milliseconds. Until that changes, ENet only sends a
// ping twice a second, so it is enough to serve the host every QuietTime milliseconds.
bool IsQuiet(const ENetHost& host);
inline constexpr int QuietTime = 100;

// Replaces ENet's clock in a program that runs client and server together, frame by frame. Without this, a frame that
// takes seconds would look like a broken connection. The time is in milliseconds, and 0 means that ENet uses the
// system's clock.
extern std::atomic<std::uint32_t> EnetTime;

// A packet that was given to the DatagramInterceptor instead of the system. Send gives it to the system.
struct Datagram {
  ENetSocket Socket;
  ENetAddress Address;
  Bytes Data;

  void Send() const;
};
// For tests of a bad connection. If this function is set, it gets each packet instead of the system, and may send the
// packet late, twice or never. Set it only while no host exists.
extern std::function<void(Datagram)> DatagramInterceptor;

}  // namespace Framework
