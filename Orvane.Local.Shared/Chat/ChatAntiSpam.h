#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"

namespace Zendrik::Shared {

// Keeps a player from flooding the chat. After three messages within three seconds, they have to wait for three
// seconds. The client asks this before each message:
//
//   if (_antiSpam.CheckSpam()) return;  // too fast: the message isn't sent
//   Send(message);
//   _antiSpam.CountMessage();
class ChatAntiSpam {
 public:
  static constexpr std::int64_t Period = 3000;  // in ms
  // The server accepts twice as many, because a slow connection may deliver the messages of two periods at once.
  static constexpr int MostMessages = 3, MostAtServer = 2 * MostMessages;

  // What the player has sent lately. Times are in ms.
  struct ChatUser {
    std::int32_t MessagesCount = 0;
    std::int64_t FirstMessageTs = 0;
    std::int64_t TimeoutTs = 0;
    bool Timeout = false;
  };

  explicit ChatAntiSpam(const Framework::INow& now) : _now(now) {}

  // Returns whether the player has to wait before the next message.
  bool CheckSpam();
  void CountMessage();

  ChatUser User;

 private:
  const Framework::INow& _now;
};

}  // namespace Zendrik::Shared
