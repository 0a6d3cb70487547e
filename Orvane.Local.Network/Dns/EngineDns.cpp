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

// This waits for the operating system's answer.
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

// The data that a lookup's thread shares with the main thread. The system can't be told to give up a lookup. So each
// lookup has a thread of its own, which goes on even if nobody waits for the result any more.
struct Lookup {
  std::atomic<bool> IsFinished = false;
  std::optional<HostAddresses> Result;
};

}  // namespace

Framework::Awaiter<HostAddresses> EngineDns::GetHostAddresses(std::string host) {
  return _lookups.Own(LookUp(std::move(host)));
}

Framework::Awaiter<HostAddresses> EngineDns::LookUp(std::string host) {
  // If `host` is an address already, such as "127.0.0.1", no lookup is needed.
  HostAddresses written = Resolve(host, AI_NUMERICHOST);
  if (written.IsRight()) co_return written;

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
