#include "Orvane.Framework/Network.Client/EnetSockets.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <mutex>
#include <random>
#include <span>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework {

std::atomic<std::uint32_t> LineTime;
std::function<void(Datagram)> DatagramInterceptor;

namespace {

// The IPv6 addresses that the program has named. Their numbers lie in the network 0.0.0.0/8, which no host is part of.
class AddressTable {
 public:
  std::uint32_t Add(const IpAddress& address) {
    const std::lock_guard lock(_mutex);
    if (const std::uint32_t number = Search(address)) return number;
    if (_addresses.size() >= MaxAddresses) throw InvalidOperationError("Too many IPv6 addresses.");
    _addresses.push_back(address);
    return htonl(static_cast<std::uint32_t>(_addresses.size()));
  }
  // 0 for an address that nobody named.
  std::uint32_t Find(const IpAddress& address) {
    const std::lock_guard lock(_mutex);
    return Search(address);
  }
  IpAddress At(std::uint32_t number) {
    const std::lock_guard lock(_mutex);
    return _addresses.at(ntohl(number) - 1);
  }
  static bool Holds(std::uint32_t number) { return number != ENET_HOST_ANY && ntohl(number) <= MaxAddresses; }

 private:
  static constexpr std::size_t MaxAddresses = 0xFFFFFF;

  std::uint32_t Search(const IpAddress& address) const {
    const auto found = std::find(_addresses.begin(), _addresses.end(), address);
    return found == _addresses.end() ? 0 : htonl(static_cast<std::uint32_t>(found - _addresses.begin()) + 1);
  }

  std::mutex _mutex;
  std::vector<IpAddress> _addresses;
};

AddressTable& Addresses() {
  static AddressTable table;
  return table;
}

// Where the system knows IPv6, every socket is one of IPv6 that reaches both families.
bool HasIPv6() {
  static const bool has = [] {
    const int probe = socket(AF_INET6, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (probe >= 0) close(probe);
    return probe >= 0;
  }();
  return has;
}

// IPv4 addresses as IPv6 sockets see them.
constexpr std::array<std::uint8_t, 12> MappedPrefix{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF};

sockaddr_storage ToSocketAddress(const ENetAddress& address) {
  if (AddressTable::Holds(address.host)) return Addresses().At(address.host).ToSocket(address.port);
  IpAddress result;
  auto octets = result.Octets.begin();
  if (HasIPv6()) {
    result.Family = AddressFamily::IPv6;
    // The address of any host is the same for both.
    if (address.host != ENET_HOST_ANY) octets = std::ranges::copy(MappedPrefix, octets).out;
  }
  std::memcpy(&*octets, &address.host, 4);
  return result.ToSocket(address.port);
}

socklen_t SizeOf(const sockaddr_storage& address) {
  return address.ss_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in);
}

// False for an address that no peer has: an IPv6 address that nobody named, or one that can't be a sender's.
bool ToEnet(const sockaddr_storage& from, ENetAddress& to) {
  const IpAddress address = IpAddress::FromSocket(from);
  // The port lies at the same place in both.
  to.port = ntohs(reinterpret_cast<const sockaddr_in&>(from).sin_port);
  const bool isMapped = address.Family == AddressFamily::IPv6 &&
                        std::ranges::equal(MappedPrefix, std::span(address.Octets).first(MappedPrefix.size()));
  if (address.Family == AddressFamily::IPv6 && !isMapped) {
    to.host = Addresses().Find(address);
    return to.host != 0;
  }
  std::memcpy(&to.host, address.Octets.data() + (isMapped ? MappedPrefix.size() : 0), 4);
  return !AddressTable::Holds(to.host);
}

int Send(ENetSocket socket, const ENetAddress& address, iovec* buffers, std::size_t count) {
  sockaddr_storage to = ToSocketAddress(address);
  msghdr message{};
  message.msg_name = &to;
  message.msg_namelen = SizeOf(to);
  message.msg_iov = buffers;
  message.msg_iovlen = count;
  const auto sent = sendmsg(socket, &message, MSG_NOSIGNAL);
  if (sent < 0) return errno == EWOULDBLOCK ? 0 : -1;
  return static_cast<int>(sent);
}

// What enet_crc32 gives, in a fraction of the time.
enet_uint32 Checksum(const ENetBuffer* buffers, std::size_t count) {
  uLong crc = 0;
  for (const ENetBuffer& buffer : std::span(buffers, count)) {
    crc = crc32_z(crc, static_cast<const Bytef*>(buffer.data), buffer.dataLength);
  }
  return htonl(static_cast<std::uint32_t>(crc));
}

}  // namespace

ENetAddress ToEnetAddress(const IpAddress& address, std::uint16_t port) {
  ENetAddress result{};
  result.port = port;
  if (address.Family == AddressFamily::IPv6) {
    result.host = Addresses().Add(address);
  } else {
    std::copy_n(address.Octets.begin(), 4, reinterpret_cast<std::uint8_t*>(&result.host));
  }
  return result;
}

ENetHost* CreateEnetHost(AddressFamily family, const ENetAddress* address, std::size_t peerLimit,
                         std::size_t channelLimit) {
  static const bool initialized = enet_initialize() == 0;
  const bool canStart = initialized && (family == AddressFamily::IPv4 || HasIPv6());
  ENetHost* host = canStart ? enet_host_create(address, peerLimit, channelLimit, 0, 0) : nullptr;
  if (!host) throw InvalidOperationError("Host creation call failed.");
  host->checksum = Checksum;
  // ENet takes the second and the host's place in memory, so that a program started again at once could pass for the
  // one before it, to which the server no longer listens.
  host->randomSeed = std::random_device()();
  return host;
}

void SendReliable(ENetPeer& peer, std::uint8_t channel, std::span<const std::uint8_t> bytes) {
  ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
  if (enet_peer_send(&peer, channel, packet) < 0) enet_packet_destroy(packet);
}

bool IsQuiet(const ENetHost& host) {
  constexpr enet_uint32 pause = 10;  // in a shorter one, more is likely to follow
  const enet_uint32 now = enet_time_get();
  return std::ranges::all_of(std::span(host.peers, host.peerCount), [now](const ENetPeer& peer) {
    return enet_list_empty(&peer.outgoingCommands) && enet_list_empty(&peer.sentReliableCommands) &&
           now - peer.lastReceiveTime > pause;
  });
}

void Datagram::Send() const {
  iovec buffer{const_cast<std::uint8_t*>(Data.data()), Data.size()};
  Framework::Send(Socket, Address, &buffer, 1);
}

}  // namespace Framework

using namespace Framework;

extern "C" {

enet_uint32 enet_time_get() {
  if (const std::uint32_t time = LineTime) return time;
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return static_cast<enet_uint32>(std::chrono::floor<std::chrono::milliseconds>(now).count());
}

ENetSocket enet_socket_create(ENetSocketType type) {
  const int kind = type == ENET_SOCKET_TYPE_DATAGRAM ? SOCK_DGRAM : SOCK_STREAM;
  const int created = socket(HasIPv6() ? AF_INET6 : AF_INET, kind | SOCK_CLOEXEC, 0);
  const int no = 0;
  if (HasIPv6()) setsockopt(created, IPPROTO_IPV6, IPV6_V6ONLY, &no, sizeof no);
  return created;
}

int enet_socket_bind(ENetSocket socket, const ENetAddress* address) {
  const sockaddr_storage to = ToSocketAddress(address ? *address : ENetAddress{});
  return bind(socket, reinterpret_cast<const sockaddr*>(&to), SizeOf(to));
}

int enet_socket_get_address(ENetSocket socket, ENetAddress* address) {
  sockaddr_storage from{};
  socklen_t size = sizeof from;
  if (getsockname(socket, reinterpret_cast<sockaddr*>(&from), &size) < 0) return -1;
  return ToEnet(from, *address) ? 0 : -1;
}

int enet_socket_send(ENetSocket socket, const ENetAddress* address, const ENetBuffer* buffers, std::size_t count) {
  static_assert(sizeof(ENetBuffer) == sizeof(iovec) && offsetof(ENetBuffer, dataLength) == offsetof(iovec, iov_len));
  if (!DatagramInterceptor) {
    return Send(socket, *address, reinterpret_cast<iovec*>(const_cast<ENetBuffer*>(buffers)), count);
  }
  Datagram datagram{socket, *address, {}};
  for (std::size_t i = 0; i < count; ++i) {
    const auto* data = static_cast<const std::uint8_t*>(buffers[i].data);
    datagram.Data.insert(datagram.Data.end(), data, data + buffers[i].dataLength);
  }
  const auto size = static_cast<int>(datagram.Data.size());
  DatagramInterceptor(std::move(datagram));
  return size;
}

int enet_socket_receive(ENetSocket socket, ENetAddress* address, ENetBuffer* buffers, std::size_t count) {
  while (true) {
    sockaddr_storage from{};
    msghdr message{};
    message.msg_name = &from;
    message.msg_namelen = sizeof from;
    message.msg_iov = reinterpret_cast<iovec*>(buffers);
    message.msg_iovlen = count;
    const auto received = recvmsg(socket, &message, MSG_NOSIGNAL);
    if (received < 0) return errno == EWOULDBLOCK ? 0 : -1;
    // No one outside may stop the host with a datagram that it can't use.
    if (received > 0 && !(message.msg_flags & MSG_TRUNC) && ToEnet(from, *address)) return static_cast<int>(received);
  }
}

}  // extern "C"
