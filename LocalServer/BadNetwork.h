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
  // Sends the datagram, perhaps twice or late, or not at all.
  void Pass(Framework::Datagram datagram) {
    const std::lock_guard lock(_mutex);
    const auto drawn = _random() % 12;
    const bool isLost = drawn < 4, isLate = drawn == 4, isDoubled = drawn == 5;
    if (isLost) return;
    if (isLate && !_late) {
      _late = std::move(datagram);
      return;
    }
    datagram.Send();
    if (isDoubled) datagram.Send();

    // The late one follows the next that is sent from the same socket.
    if (_late && _late->Socket == datagram.Socket) {
      _late->Send();
      _late.reset();
    }
  }

  std::mutex _mutex;
  std::mt19937 _random;
  std::optional<Framework::Datagram> _late;  // held back until another one was sent
};

}  // namespace LocalServer
