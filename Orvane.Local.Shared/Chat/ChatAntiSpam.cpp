#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace Zendrik::Shared {
namespace {

constexpr double SpamPeriod = 3000;  // ms

}  // namespace

bool ChatAntiSpam::CheckSpam() {
  const double now = _now.Get();
  if (now - static_cast<double>(User.FirstMessageTs) > SpamPeriod) {
    User.FirstMessageTs = 0;
    User.MessagesCount = 0;
  }
  if (!User.Timeout) return false;
  if (now - static_cast<double>(User.TimeoutTs) < SpamPeriod) return true;
  User = {};
  return false;
}

}  // namespace Zendrik::Shared
