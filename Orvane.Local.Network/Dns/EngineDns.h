#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Network.Client/IpAddress.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Time/Now.h"

namespace Network {

// Left is why there is no answer.
using HostAddresses = Framework::IEither<std::string, std::vector<Framework::IpAddress>>;

class IDns {
 public:
  virtual ~IDns() = default;
  virtual Framework::Awaiter<HostAddresses> GetHostAddresses(std::string host) = 0;
};

// Looks names up by the system's resolver, in the background. Answers on the frame loop.
class EngineDns final : public IDns {
 public:
  // A lookup that takes longer than the timeout, in milliseconds, answers "timeout".
  EngineDns(int timeout, const Framework::INow& now) : _timeout(timeout), _now(now) {}
  Framework::Awaiter<HostAddresses> GetHostAddresses(std::string host) override;

 private:
  Framework::Awaiter<HostAddresses> LookUp(std::string host);

  int _timeout;
  const Framework::INow& _now;
  Framework::Tasks _lookups;  // who waits for one never resumes once this object has gone
};

}  // namespace Network
