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

std::atomic<std::uint32_t> EnetTime;
std::function<void(Datagram)> DatagramInterceptor;

namespace {

std::atomic<bool> hasEnetCalled = false;  // whether ENet has called the functions at the end of this file

// ENet has only room for IPv4 addresses. So this table remembers IPv6 addresses, and gives each of them a number that
// ENet can take for an IPv4 address: 0.0.0.1, 0.0.0.2 and so on. No machine has such an address.
class AddressTable {
 public:
  // Returns the number that stands for an IPv6 address, because ENet has only room for IPv4 addresses.
  std::uint32_t Add(const IpAddress& address) {
    const std::lock_guard lock(_mutex);
    if (const std::uint32_t number = Search(address)) return number;
    if (_addresses.size() >= MaxAddresses) throw InvalidOperationError("Too many IPv6 addresses.");
    _addresses.push_back(address);
    return htonl(static_cast<std::uint32_t>(_addresses.size()));  // ENet keeps addresses in this order of bytes
  }
  // Returns 0 if the address has no number yet.
  std::uint32_t Find(const IpAddress& address) {
    const std::lock_guard lock(_mutex);
    return Search(address);
  }
  IpAddress At(std::uint32_t number) {
    const std::lock_guard lock(_mutex);
    return _addresses.at(ntohl(number) - 1);
  }
  // False for a real IPv4 address, and for ENET_HOST_ANY, which stands for any address.
  static bool IsNumberOfTable(std::uint32_t number) { return number != ENET_HOST_ANY && ntohl(number) <= MaxAddresses; }

 private:
  static constexpr std::size_t MaxAddresses = 0xFFFFFF;  // 0.255.255.255 is the last one

  // The caller must have locked the table.
  std::uint32_t Search(const IpAddress& address) const {
    const auto found = std::find(_addresses.begin(), _addresses.end(), address);
    if (found == _addresses.end()) return 0;
    const auto index = static_cast<std::uint32_t>(found - _addresses.begin());
    return htonl(index + 1);
  }

  std::mutex _mutex;
  std::vector<IpAddress> _addresses;
};

AddressTable& Addresses() {
  static AddressTable table;
  return table;
}

// If the system knows IPv6, all sockets are IPv6 sockets, because these reach IPv4 addresses too.
bool HasIPv6() {
  static const bool has = [] {
    const int probe = socket(AF_INET6, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (probe >= 0) close(probe);
    return probe >= 0;
  }();
  return has;
}

// IPv6 sockets write an IPv4 address behind these bytes: 127.0.0.1 becomes ::ffff:127.0.0.1.
constexpr std::array<std::uint8_t, 12> MappedPrefix{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF};

sockaddr_storage ToSocketAddress(const ENetAddress& address) {
  // ENet has no room for an IPv6 address, and uses a number in its place.
  if (AddressTable::IsNumberOfTable(address.host)) return Addresses().At(address.host).ToSocket(address.port);

  IpAddress result;
  auto octets = result.Octets.begin();
  if (HasIPv6()) {
    // An IPv6 socket writes 127.0.0.1 as ::ffff:127.0.0.1.
    result.Family = AddressFamily::IPv6;
    const bool isAny = address.host == ENET_HOST_ANY;  // written as zeros only, in both families
    if (!isAny) octets = std::ranges::copy(MappedPrefix, octets).out;
  }
  std::memcpy(&*octets, &address.host, sizeof address.host);
  return result.ToSocket(address.port);
}

socklen_t SizeOf(const sockaddr_storage& address) {
  return address.ss_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in);
}

// ENet only knows IPv4 addresses. An IPv6 address needs a number from the table Addresses, which looks like an IPv4
// address: 0.0.0.1. Returns false if it has none, or if a real IPv4 address looks like such a number.
bool TryConvertSender(const sockaddr_storage& from, ENetAddress& to) {
  const IpAddress address = IpAddress::FromSocket(from);
  to.port = ntohs(reinterpret_cast<const sockaddr_in&>(from).sin_port);  // at the same place for both families

  // An IPv6 socket writes IPv4 addresses behind a prefix: ::ffff:127.0.0.1.
  const bool isIPv6 = address.Family == AddressFamily::IPv6;
  const std::span prefix = std::span(address.Octets).first(MappedPrefix.size());
  const bool isMapped = isIPv6 && std::ranges::equal(MappedPrefix, prefix);
  if (isIPv6 && !isMapped) {
    to.host = Addresses().Find(address);
    return to.host != 0;
  }

  const std::size_t begin = isMapped ? MappedPrefix.size() : 0;
  std::memcpy(&to.host, address.Octets.data() + begin, sizeof to.host);
  return !AddressTable::IsNumberOfTable(to.host);
}

// As ENet expects it, returns how many bytes were sent, 0 if the system can't take the packet now, or -1 for an error.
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

// Returns the same as ENet's own enet_crc32, but much faster.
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
    result.host = Addresses().Add(address);  // a number, because ENet has no room for an IPv6 address
  } else {
    std::copy_n(address.Octets.begin(), 4, reinterpret_cast<std::uint8_t*>(&result.host));
  }
  return result;
}

ENetHost* CreateEnetHost(AddressFamily family, const ENetAddress* address, std::size_t peerLimit,
                         std::size_t channelLimit) {
  static const bool isInitialized = enet_initialize() == 0;
  const bool isFamilyKnown = family == AddressFamily::IPv4 || HasIPv6();
  constexpr enet_uint32 unlimited = 0;  // bytes a second
  ENetHost* host = nullptr;
  if (isInitialized && isFamilyKnown) {
    host = enet_host_create(address, peerLimit, channelLimit, unlimited, unlimited);
    if (!hasEnetCalled) {
      enet_host_destroy(host);
      throw Error("ENet can't find the functions of EnetSockets.cpp: the linker must not hide them.");
    }
  }
  if (!host) throw InvalidOperationError("Host creation call failed.");
  host->checksum = Checksum;

  // Some tunnels silently lose larger datagrams. Long messages, such as the player's state, would never arrive.
  constexpr enet_uint32 largestDatagram = 1200;
  host->mtu = largestDatagram;
  for (ENetPeer& peer : std::span(host->peers, host->peerCount)) peer.mtu = largestDatagram;

  // The server recognises by this number that the program was started again. ENet itself makes it of the time in
  // seconds and the host's place in memory, which can both be the same as before. The server would then ignore the new
  // program.
  host->randomSeed = std::random_device()();
  return host;
}

void SendReliable(ENetPeer& peer, std::uint8_t channel, std::span<const std::uint8_t> bytes) {
  ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
  const bool isRefused = enet_peer_send(&peer, channel, packet) < 0;
  if (isRefused) enet_packet_destroy(packet);
}

// While this is true, the network thread can sleep for longer, because hardly any packets are to be expected.
bool IsQuiet(const ENetHost& host) {
  constexpr enet_uint32 pause = 10;  // for so many milliseconds after a packet, another one is likely to follow
  const enet_uint32 now = enet_time_get();
  for (const ENetPeer& peer : std::span(host.peers, host.peerCount)) {
    const bool isSending = !enet_list_empty(&peer.outgoingCommands) || !enet_list_empty(&peer.sentReliableCommands);
    const bool hasJustReceived = now - peer.lastReceiveTime <= pause;
    if (isSending || hasJustReceived) return false;
  }
  return true;
}

void Datagram::Send() const {
  iovec buffer{const_cast<std::uint8_t*>(Data.data()), Data.size()};
  Framework::Send(Socket, Address, &buffer, 1);
}

}  // namespace Framework

using namespace Framework;

// ENet calls these functions instead of its own, which know only IPv4. They return what ENet expects: -1 for an error.
extern "C" {

enet_uint32 enet_time_get() {
  if (const std::uint32_t time = EnetTime) return time;  // 0 if the system's clock is to be used
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return static_cast<enet_uint32>(std::chrono::floor<std::chrono::milliseconds>(now).count());
}

// The socket reaches IPv4 and IPv6 addresses, as far as the system can.
ENetSocket enet_socket_create(ENetSocketType type) {
  hasEnetCalled = true;
  const int kind = type == ENET_SOCKET_TYPE_DATAGRAM ? SOCK_DGRAM : SOCK_STREAM;
  const int created = socket(HasIPv6() ? AF_INET6 : AF_INET, kind | SOCK_CLOEXEC, 0);
  const int isOnlyForIPv6 = 0;
  if (HasIPv6()) setsockopt(created, IPPROTO_IPV6, IPV6_V6ONLY, &isOnlyForIPv6, sizeof isOnlyForIPv6);
  return created;
}

// If `address` is null, any address of this machine will do.
int enet_socket_bind(ENetSocket socket, const ENetAddress* address) {
  const sockaddr_storage to = ToSocketAddress(address ? *address : ENetAddress{});
  return bind(socket, reinterpret_cast<const sockaddr*>(&to), SizeOf(to));
}

int enet_socket_get_address(ENetSocket socket, ENetAddress* address) {
  sockaddr_storage from{};
  socklen_t size = sizeof from;
  if (getsockname(socket, reinterpret_cast<sockaddr*>(&from), &size) < 0) return -1;
  return TryConvertSender(from, *address) ? 0 : -1;
}

// In some tests, packets go to the DatagramInterceptor instead of the system.
int enet_socket_send(ENetSocket socket, const ENetAddress* address, const ENetBuffer* buffers, std::size_t count) {
  if (!DatagramInterceptor) {
    static_assert(sizeof(ENetBuffer) == sizeof(iovec) && offsetof(ENetBuffer, dataLength) == offsetof(iovec, iov_len));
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
    if (received < 0) return errno == EWOULDBLOCK ? 0 : -1;  // 0 means that there is nothing more to receive

    // Anybody can send packets to this socket. Those that ENet can't use are skipped: if they were returned as errors,
    // they would stop the host.
    const bool isWhole = received > 0 && !(message.msg_flags & MSG_TRUNC);
    if (isWhole && TryConvertSender(from, *address)) return static_cast<int>(received);
  }
}

}  // extern "C"
