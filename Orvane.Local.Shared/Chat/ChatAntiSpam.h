#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"

namespace Zendrik::Shared {

// Guards a chat against floods: after some messages in a row the next have to wait. The server refuses more than a
// client with this guard can send, also where some were held up on their way.
class ChatAntiSpam {
 public:
  static constexpr std::int64_t Period = 3000;  // ms
  static constexpr int MostMessages = 3, MostAtServer = 2 * MostMessages;

  struct ChatUser {
    std::int32_t MessagesCount = 0;
    std::int64_t FirstMessageTs = 0;
    std::int64_t TimeoutTs = 0;
    bool Timeout = false;
  };

  explicit ChatAntiSpam(const Framework::INow& now) : _now(now) {}

  // Whether the next message has to wait.
  bool CheckSpam();
  void CountMessage();

  ChatUser User;

 private:
  const Framework::INow& _now;
};

}  // namespace Zendrik::Shared
