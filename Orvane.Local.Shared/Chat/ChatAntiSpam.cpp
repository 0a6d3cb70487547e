#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace Zendrik::Shared {

bool ChatAntiSpam::CheckSpam() {
  // Messages are only counted within one Period.
  const double now = _now.Get();
  const bool isFirstMessageLongAgo = now - static_cast<double>(User.FirstMessageTs) > Period;
  if (isFirstMessageLongAgo) {
    User.FirstMessageTs = 0;
    User.MessagesCount = 0;
  }

  if (!User.Timeout) return false;  // CountMessage sets this after too many messages
  const bool hasToWait = now - static_cast<double>(User.TimeoutTs) < Period;
  if (!hasToWait) User = {};  // begins to count again
  return hasToWait;
}

void ChatAntiSpam::CountMessage() {
  const auto now = static_cast<std::int64_t>(_now.Get());
  if (User.MessagesCount == 0) User.FirstMessageTs = now;
  ++User.MessagesCount;
  if (User.MessagesCount >= MostMessages) {
    User.Timeout = true;  // CheckSpam then makes the player wait
    User.TimeoutTs = now;
  }
}

}  // namespace Zendrik::Shared
