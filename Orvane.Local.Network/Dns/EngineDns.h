#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Time/Now.h"

namespace Network {

// Right has the addresses, and Left says why there is no answer.
using HostAddresses = Framework::IEither<std::string, std::vector<Framework::IpAddress>>;

class IDns {
 public:
  virtual ~IDns() = default;
  virtual Framework::Awaiter<HostAddresses> GetHostAddresses(std::string host) = 0;
};

// Lets the operating system look up names, in a thread in the background. A coroutine that waits for the result
// continues in the main thread.
class EngineDns final : public IDns {
 public:
  // A lookup fails with "timeout" if it takes longer than this many milliseconds. The system still goes on with it, and
  // if it finds the addresses, the next lookup of the same host returns them.
  EngineDns(int timeout, const Framework::INow& now) : _timeout(timeout), _now(now) {}
  Framework::Awaiter<HostAddresses> GetHostAddresses(std::string host) override;

 private:
  struct Search;

  Framework::Awaiter<HostAddresses> LookUp(std::string host);

  int _timeout;
  const Framework::INow& _now;
  std::map<std::string, std::shared_ptr<Search>> _searches;  // by host, until somebody gets the answer
  Framework::Tasks _lookups;  // when this object is destroyed, these end, and whoever waits for one never goes on
};

}  // namespace Network
