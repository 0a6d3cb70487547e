#pragma once

#include <mutex>
#include <optional>
#include <random>

#include "Orvane.Framework/Network.Client/EnetSockets.h"

namespace LocalServer {

// Makes the network connection of this process bad while the object exists: of the datagrams that the process sends, a
// third are lost, and others arrive twice or in another order. Create the object before the first network host, and
// destroy it after the last one.
class BadNetwork {
 public:
  explicit BadNetwork(unsigned seed) : _random(seed) {
    Framework::DatagramInterceptor = [this](Framework::Datagram datagram) { Pass(std::move(datagram)); };
  }
  ~BadNetwork() { Framework::DatagramInterceptor = nullptr; }

 private:
  // Called in place of sending a datagram.
  void Pass(Framework::Datagram datagram) {
    const std::lock_guard lock(_mutex);
    const auto drawn = _random() % 12;
    const bool isLost = drawn < 4, isLate = drawn == 4, isSentTwice = drawn == 5;
    if (isLost) return;
    if (isLate && !_late) {
      _late = std::move(datagram);
      return;
    }
    datagram.Send();
    if (isSentTwice) datagram.Send();

    // The late datagram follows the next one from the same socket, and so arrives in the wrong order.
    if (_late && _late->Socket == datagram.Socket) {
      _late->Send();
      _late.reset();
    }
  }

  std::mutex _mutex;
  std::mt19937 _random;
  std::optional<Framework::Datagram> _late;  // a datagram that is held back until another one was sent
};

}  // namespace LocalServer
