#include "Orvane.Local.Network/Dns/EngineDns.h"

#include <netdb.h>
#include <sys/socket.h>

#include <cstring>
#include <mutex>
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

}  // namespace

// The lookups of one host. The system can't be told to give up a lookup. So each has a thread of its own, which goes on
// even if nobody waits for the result any more.
struct EngineDns::Search {
  std::mutex Mutex;
  int Running = 0;
  HostAddresses Result = Framework::Left(std::string());  // stays as it is once a lookup has found addresses

  static void Begin(const std::shared_ptr<Search>& search, const std::string& host) {
    constexpr int most = 4;  // so that there aren't more and more threads where the system never answers
    const std::lock_guard lock(search->Mutex);
    const bool isNeeded = search->Result.IsLeft() && search->Running < most;
    if (!isNeeded) return;
    std::thread([search, host] {
      HostAddresses result = Resolve(host, AI_ADDRCONFIG);
      const std::lock_guard lock(search->Mutex);
      --search->Running;
      if (search->Result.IsLeft()) search->Result = std::move(result);
    }).detach();
    ++search->Running;
  }

  // Returns nothing as long as a lookup may still find addresses.
  std::optional<HostAddresses> Answer() {
    const std::lock_guard lock(Mutex);
    const bool isOver = Result.IsRight() || Running == 0;
    return isOver ? std::optional(Result) : std::nullopt;
  }
};

Framework::Awaiter<HostAddresses> EngineDns::GetHostAddresses(std::string host) {
  return _lookups.Own(LookUp(std::move(host)));
}

Framework::Awaiter<HostAddresses> EngineDns::LookUp(std::string host) {
  // If `host` is an address already, such as "127.0.0.1", no lookup is needed.
  HostAddresses written = Resolve(host, AI_NUMERICHOST);
  if (written.IsRight()) co_return written;

  // Over a slow line, the answer may come only after the time is up. So the answer to an earlier lookup counts as well.
  std::shared_ptr<Search>& known = _searches[host];
  if (!known) known = std::make_shared<Search>();
  const std::shared_ptr<Search> search = known;
  Search::Begin(search, host);

  const double deadline = _now.Get() + _timeout;
  while (true) {
    std::optional<HostAddresses> answer = search->Answer();
    if (answer) {
      _searches.erase(host);
      co_return std::move(*answer);
    }
    if (_now.Get() >= deadline) co_return Framework::Left(std::string("timeout"));
    co_await Engine::NextFrame();
  }
}

}  // namespace Network
