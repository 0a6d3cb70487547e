#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"

namespace Zendrik::Shared {

// Guards a chat against floods of messages. It keeps the time-outs; whoever counts messages starts them.
class ChatAntiSpam {
 public:
  struct ChatUser {
    std::int32_t MessagesCount = 0;
    std::int64_t FirstMessageTs = 0;
    std::int64_t TimeoutTs = 0;
    bool Timeout = false;
  };

  explicit ChatAntiSpam(const Framework::INow& now) : _now(now) {}

  // Whether the next message is to be dropped.
  bool CheckSpam();

  ChatUser User;

 private:
  const Framework::INow& _now;
};

}  // namespace Zendrik::Shared
