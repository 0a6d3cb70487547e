#pragma once

namespace Network {

// How the client reaches its services. Times are milliseconds.
struct ConnectionParams {
  int MaxConnections = 3;
  int UdpUpdateTime = 1;  // how long the network thread waits for data at a time
  int EnetMinTimeout = 100;
  int EnetMaxTimeout = 2500;
  int HttpDefaultTimeout = 10000;
  int AuthAttempts = 10;
  int DnsResolveTimeout = 2000;
};

// The time-out of what is fetched at start-up.
struct NetworkConfig {
  static inline int HttpTimeout = 10000;
};

}  // namespace Network
