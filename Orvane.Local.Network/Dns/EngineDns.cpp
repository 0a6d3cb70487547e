#include "Orvane.Local.Network/Dns/EngineDns.h"

#include <netdb.h>
#include <sys/socket.h>

#include <atomic>
#include <cstring>
#include <memory>
#include <optional>
#include <thread>
#include <utility>

#include "Engine/Frames/Waits.h"

namespace Network {
namespace {

HostAddresses Resolve(const std::string& host, int flags) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_DGRAM;
  hints.ai_flags = flags;
  addrinfo* first = nullptr;
  const int error = getaddrinfo(host.c_str(), nullptr, &hints, &first);
  if (error) return Framework::Left(std::string(gai_strerror(error)));
  const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> found(first, &freeaddrinfo);
  std::vector<Framework::IpAddress> addresses;
  for (const addrinfo* next = first; next; next = next->ai_next) {
    sockaddr_storage address{};
    std::memcpy(&address, next->ai_addr, next->ai_addrlen);
    addresses.push_back(Framework::IpAddress::FromSocket(address));
  }
  return Framework::Right(std::move(addresses));
}

// The system can't be told to give up a lookup, so each has a thread of its own that nobody has to wait for.
struct Lookup {
  std::atomic<bool> IsFinished = false;
  std::optional<HostAddresses> Result;
};

}  // namespace

Framework::Awaiter<HostAddresses> EngineDns::GetHostAddresses(std::string host) {
  return _lookups.Own(LookUp(std::move(host)));
}

Framework::Awaiter<HostAddresses> EngineDns::LookUp(std::string host) {
  // A number stands for itself, also that of the loopback on a machine with no other address of its family.
  if (HostAddresses own = Resolve(host, AI_NUMERICHOST); own.IsRight()) co_return own;
  const auto lookup = std::make_shared<Lookup>();
  std::thread([lookup, host = std::move(host)] {
    lookup->Result = Resolve(host, AI_ADDRCONFIG);
    lookup->IsFinished = true;
  }).detach();
  const double deadline = _now.Get() + _timeout;
  while (!lookup->IsFinished) {
    if (_now.Get() >= deadline) co_return Framework::Left(std::string("timeout"));
    co_await Engine::NextFrame();
  }
  co_return std::move(*lookup->Result);
}

}  // namespace Network
