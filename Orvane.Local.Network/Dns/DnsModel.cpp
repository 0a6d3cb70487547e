#include "Orvane.Local.Network/Dns/DnsModel.h"

#include "Orvane.Local.Network/Waits/SessionWaits.h"
#include "Orvane.Tools/Awaiting/FrameworkAwaitModel.h"

namespace Network {
namespace {

constexpr std::int64_t RetryTime = 1000;  // milliseconds

}  // namespace

std::optional<Framework::IpAddress> SelectAddress(const std::vector<Framework::IpAddress>& addresses) {
  for (const Framework::IpAddress& address : addresses) {
    if (address.Family == Framework::AddressFamily::IPv6) return address;
  }
  if (addresses.empty()) return std::nullopt;
  return addresses.back();  // an IPv4 address; any of them will do
}

Framework::Awaiter<Framework::IpAddress> DnsModel::GetAddress(std::string host, Tools::AwaitComponent& waiter) {
  co_return (co_await GetAddress(std::vector{std::move(host)}, waiter)).first;
}

// If none of these hosts has an address, waits a second and begins again.
Framework::Awaiter<std::pair<Framework::IpAddress, std::string>> DnsModel::GetAddress(std::vector<std::string> hosts,
                                                                                      Tools::AwaitComponent& waiter) {
  while (true) {
    for (const std::string& host : hosts) {
      const HostAddresses result = co_await Tools::CreateFromAwaiter(waiter, _dns.GetHostAddresses(host));
      if (result.IsLeft()) {
        _errors.Add(NetworkError::Dns::NoResponse(result.AsLeft()));
      } else if (const auto address = SelectAddress(result.AsRight())) {
        _errors.Remove(NetworkSource::Dns);
        _found[host] = {result.AsRight().begin(), result.AsRight().end()};
        co_return {*address, host};
      } else {
        _errors.Add(NetworkError::Dns::NoAddresses("Found addresses = "));  // there are none
      }
    }
    co_await WaitTime(waiter, _timers, RetryTime);
  }
}

Framework::IpAddress DnsModel::NextAfter(const Framework::IpAddress& address, const std::string& host) const {
  const std::set<Framework::IpAddress>& addresses = _found.at(host);
  const auto next = addresses.upper_bound(address);
  return next == addresses.end() ? *addresses.begin() : *next;
}

}  // namespace Network
