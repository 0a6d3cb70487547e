#pragma once

#include <mutex>
#include <optional>
#include <random>

#include "Orvane.Framework/Network.Client/EnetSockets.h"

namespace LocalServer {

// Makes this process's line bad while the object exists: a third of the datagrams that it sends are lost, and others
// arrive twice or in another order. Make it before the first network host, and destroy it after the last one.
class BadNetwork {
 public:
  explicit BadNetwork(unsigned seed) : _random(seed) {
    Framework::DatagramInterceptor = [this](Framework::Datagram datagram) { Pass(std::move(datagram)); };
  }
  ~BadNetwork() { Framework::DatagramInterceptor = nullptr; }

 private:
  void Pass(Framework::Datagram datagram) {
    const std::lock_guard lock(_mutex);
    const auto fate = _random() % 12;
    if (fate < 4) return;
    if (fate == 4 && !_late) {
      _late = std::move(datagram);
      return;
    }
    datagram.Send();
    if (fate == 5) datagram.Send();
    if (_late && _late->Socket == datagram.Socket) {
      _late->Send();
      _late.reset();
    }
  }

  std::mutex _mutex;
  std::mt19937 _random;
  std::optional<Framework::Datagram> _late;
};

}  // namespace LocalServer
