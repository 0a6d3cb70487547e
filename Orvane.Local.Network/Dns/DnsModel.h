#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Local.Network/Dns/EngineDns.h"
#include "Orvane.Local.Network/Errors/NetworkErrorsModel.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

namespace Network {

// The first IPv6 address, or else the last of all; nothing without addresses.
std::optional<Framework::IpAddress> SelectAddress(const std::vector<Framework::IpAddress>& addresses);

// Tries until a host has an address. What goes wrong meanwhile stands in the errors. Its waits are held by the caller's
// component, which calls the search off with them.
class DnsModel {
 public:
  DnsModel(IDns& dns, Framework::Timers& timers, NetworkErrorsModel& errors)
      : _dns(dns), _timers(timers), _errors(errors) {}

  Framework::Awaiter<Framework::IpAddress> GetAddress(std::string host, Tools::AwaitComponent& waiter);
  // Goes through the hosts in their order, and tells which one it was.
  Framework::Awaiter<std::pair<Framework::IpAddress, std::string>> GetAddress(std::vector<std::string> hosts,
                                                                              Tools::AwaitComponent& waiter);

 private:
  IDns& _dns;
  Framework::Timers& _timers;
  NetworkErrorsModel& _errors;
};

}  // namespace Network
