#pragma once

namespace Network {

// All times are in milliseconds.
struct ConnectionParams {
  int MaxConnections = 3;
  int UdpUpdateTime = 1;  // the network thread never waits longer while the connection is busy
  int EnetMinTimeout = 100;
  int EnetMaxTimeout = 2500;
  int HttpDefaultTimeout = 10000;
  int AuthAttempts = 10;  // how often signing in as a guest is tried
  int DnsResolveTimeout = 2000;
};

// How many milliseconds a request may take that is made while the game starts. For a large download, this limits only
// the pauses.
struct NetworkConfig {
  static inline int HttpTimeout = 10000;
};

}  // namespace Network
