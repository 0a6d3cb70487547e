#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

namespace LocalServer {

class Player;

// Sends the player a mail with a reward that they can collect. Does nothing if their mailbox is full of gifts that they
// haven't collected.
void SendGift(Player& to, const Zendrik::Shared::UserInfoData& from, const Zendrik::Shared::RewardPointer& reward,
              std::int64_t time);

}  // namespace LocalServer
