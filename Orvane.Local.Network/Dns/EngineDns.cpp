#include "Orvane.Local.Network/Dns/EngineDns.h"

#include <netdb.h>
#include <sys/socket.h>

#include <cstring>
#include <memory>

#include "Engine/Frames/Waits.h"

namespace Network {
namespace {

// A lookup of the system's own threads, which can't be stopped: it has to stay until it has finished.
class Lookup {
 public:
  explicit Lookup(std::string host) : _host(std::move(host)) {
    _hints.ai_socktype = SOCK_DGRAM;
    _hints.ai_flags = AI_ADDRCONFIG;
    _request.ar_name = _host.c_str();
    _request.ar_request = &_hints;
    gaicb* requests[] = {&_request};
    _error = getaddrinfo_a(GAI_NOWAIT, requests, 1, nullptr);
  }
  Lookup(const Lookup&) = delete;
  Lookup& operator=(const Lookup&) = delete;
  ~Lookup() {
    if (_request.ar_result) freeaddrinfo(_request.ar_result);
  }

  bool IsFinished() const { return _error != 0 || gai_error(&_request) != EAI_INPROGRESS; }
  HostAddresses Result() const {
    if (const int error = _error != 0 ? _error : gai_error(&_request)) {
      return Framework::Left(std::string(gai_strerror(error)));
    }
    std::vector<Framework::IpAddress> addresses;
    for (const addrinfo* found = _request.ar_result; found; found = found->ai_next) {
      sockaddr_storage address{};
      std::memcpy(&address, found->ai_addr, found->ai_addrlen);
      addresses.push_back(Framework::IpAddress::FromSocket(address));
    }
    return Framework::Right(std::move(addresses));
  }

 private:
  std::string _host;
  addrinfo _hints{};
  mutable gaicb _request{};
  int _error;
};

// Gives up a lookup: what still runs is freed by one of the next.
struct Release {
  void operator()(Lookup* lookup) const {
    static auto& running = *new std::vector<std::unique_ptr<Lookup>>;
    running.emplace_back(lookup);
    std::erase_if(running, [](const auto& left) { return left->IsFinished(); });
  }
};

}  // namespace

Framework::Awaiter<HostAddresses> EngineDns::GetHostAddresses(std::string host) {
  const std::unique_ptr<Lookup, Release> lookup(new Lookup(std::move(host)));
  const double deadline = _now.Get() + _timeout;
  while (!lookup->IsFinished()) {
    if (_now.Get() >= deadline) co_return Framework::Left(std::string("timeout"));
    co_await Engine::NextFrame();
  }
  co_return lookup->Result();
}

}  // namespace Network
