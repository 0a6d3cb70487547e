#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Dns/EngineDns.h"
#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

namespace Network {

// Returns the first IPv6 address or, if there is none, the last IPv4 address.
std::optional<Framework::IpAddress> SelectAddress(const std::vector<Framework::IpAddress>& addresses);

// Finds the IP addresses of hosts. After a failure, which is added to the session's errors, a search tries again. To
// cancel it, destroy the AwaitComponent that was passed to it.
class DnsModel {
 public:
  DnsModel(IDns& dns, Framework::Timers& timers, NetworkErrorsModel& errors)
      : _dns(dns), _timers(timers), _errors(errors) {}

  Framework::Awaiter<Framework::IpAddress> GetAddress(std::string host, Tools::AwaitComponent& waiter);
  // Takes the first of these hosts that has an address, and returns its name too.
  Framework::Awaiter<std::pair<Framework::IpAddress, std::string>> GetAddress(std::vector<std::string> hosts,
                                                                              Tools::AwaitComponent& waiter);
  // Returns another address of a host that GetAddress has found, or the same if it has only one.
  Framework::IpAddress NextAfter(const Framework::IpAddress& address, const std::string& host) const;

 private:
  IDns& _dns;
  Framework::Timers& _timers;
  NetworkErrorsModel& _errors;
  std::map<std::string, std::set<Framework::IpAddress>> _found;  // all addresses of each host
};

}  // namespace Network
