#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace Zendrik::Shared {

bool ChatAntiSpam::CheckSpam() {
  const double now = _now.Get();
  if (now - static_cast<double>(User.FirstMessageTs) > Period) {
    User.FirstMessageTs = 0;
    User.MessagesCount = 0;
  }
  if (!User.Timeout) return false;
  if (now - static_cast<double>(User.TimeoutTs) < Period) return true;
  User = {};
  return false;
}

void ChatAntiSpam::CountMessage() {
  const auto now = static_cast<std::int64_t>(_now.Get());
  if (User.MessagesCount == 0) User.FirstMessageTs = now;
  if (++User.MessagesCount < MostMessages) return;
  User.Timeout = true;
  User.TimeoutTs = now;
}

}  // namespace Zendrik::Shared
